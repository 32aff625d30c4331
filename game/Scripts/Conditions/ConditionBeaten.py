"""True while a ship has reason and means to escape: its hull or its power plant has once been too weak, and its cloak works."""
import App
from Conditions.TimedCondition import CHECK_INTERVAL, TimedCondition


class ConditionBeaten(TimedCondition):
    def __init__(self, pCodeCondition, sShip, fHullShare):
        super().__init__(pCodeCondition)
        self.sShip = sShip
        self.fHullShare = fHullShare
        self.bDiscouraged = False   # repairs do not change its mind

    def Check(self):
        self.CheckAfter(CHECK_INTERVAL)
        kShip = App.ShipClass_GetObject(None, self.sShip)
        kCloak = kShip and kShip.GetCloakingSubsystem()
        lVital = [kVital for kVital in (kShip.GetHull(), kShip.GetPowerSubsystem()) if kVital] if kShip else []
        if any(kVital.GetConditionPercentage() < self.fHullShare for kVital in lVital):
            self.bDiscouraged = True
        self.pCodeCondition.SetStatus(bool(self.bDiscouraged and kCloak and not kCloak.IsDisabled()))
