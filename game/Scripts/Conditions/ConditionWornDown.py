"""True for some seconds after a ship's hull has first fallen below each of some shares, unless that destroys her."""
import App
from Conditions.TimedCondition import CHECK_INTERVAL, TimedCondition


class ConditionWornDown(TimedCondition):
    def __init__(self, pCodeCondition, sShip, tHullShares, fSeconds):
        super().__init__(pCodeCondition)
        self.sShip = sShip
        self.lSharesLeft = list(tHullShares)
        self.fSeconds = fSeconds
        self.fEnd = 0.0     # game time

    def Check(self):
        self.CheckAfter(CHECK_INTERVAL)
        fNow = App.g_kVeldanModule.GetGameTime()
        kShip = App.ShipClass_GetObject(None, self.sShip)
        fHull = kShip.GetHull().GetConditionPercentage() if kShip and kShip.GetHull() else 1.0
        lPassed = [fShare for fShare in self.lSharesLeft if 0.0 < fHull < fShare]
        if lPassed:     # a heavy hit can pass several at once
            self.lSharesLeft = [fShare for fShare in self.lSharesLeft if fShare not in lPassed]
            self.fEnd = fNow + self.fSeconds
        self.pCodeCondition.SetStatus(fNow < self.fEnd)
