"""Cloaks, runs from the ship's last target, and takes the ship out of the game once it has been unseen for a while."""
import App
from AI.PlainAI import BaseAI

UNSEEN_TIME = 15.0  # seconds


class Escape(BaseAI.BaseAI):
    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.fLastSeen = 0.0

    # AvoidObstacles can keep this leaf from being updated, but not from being activated.
    def Activate(self):
        self.fLastSeen = App.g_kVeldanModule.GetGameTime()
        if kCloak := self.GetCloak():
            kCloak.StartCloaking()

    def Deactivate(self):
        if kCloak := self.GetCloak():
            kCloak.StopCloaking()

    def GetCloak(self):
        kShip = self.pCodeAI.GetShip()
        return kShip and kShip.GetCloakingSubsystem()

    def GetStatusInfo(self):
        return "Escape"

    def Fly(self, kShip):
        fNow = App.g_kVeldanModule.GetGameTime()
        if not kShip.IsCloaked():
            self.fLastSeen = fNow
        elif fNow - self.fLastSeen > UNSEEN_TIME:
            kShip.SetDeleteMe(1)

        kPursuer = kShip.GetTarget()
        kAway = BaseAI.GetBearing(kPursuer, kShip)[0] if kPursuer else kShip.GetWorldForwardRK()
        BaseAI.Approach(kShip, kAway, BaseAI.GetTopSpeed(kShip))
        return BaseAI.US_ACTIVE
