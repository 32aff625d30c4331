"""Cloaks, runs from the ship's last target, dodges its torpedoes, and takes the ship out of the game after a while."""
import App
from AI.PlainAI import BaseAI, Dodge

# Seconds until it leaves. Its cloak may fail for lack of power, and it must not lead the player on for ever.
CLOAKED_TIME, UNCLOAKED_TIME = 20.0, 60.0


class Escape(BaseAI.BaseAI):
    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.fStart = 0.0

    # This leaf may also be active without the focus, and then the cloak is another leaf's business.
    def GotFocus(self):
        self.fStart = App.g_kVeldanModule.GetGameTime()
        BaseAI.SetCloak(self.pCodeAI.GetShip(), True)

    def LostFocus(self):
        BaseAI.SetCloak(self.pCodeAI.GetShip(), False)

    def GetStatusInfo(self):
        return "Escape"

    def Fly(self, kShip):
        if App.g_kVeldanModule.GetGameTime() - self.fStart > (CLOAKED_TIME if kShip.IsCloaked() else UNCLOAKED_TIME):
            if kMatch := App.MultiplayerGame_Cast(App.Game_GetCurrentGame()):
                kMatch.DeleteObjectFromGame(kShip)
            else:
                kShip.SetDeleteMe(1)
            return BaseAI.US_ACTIVE

        kPursuer = kShip.GetTarget()
        kBack = BaseAI.GetBearing(kShip, kPursuer)[0] if kPursuer else kShip.GetWorldBackwardRK()
        if kTorpedoCourse := Dodge.GetTorpedoCourse(kShip):
            kAway = BaseAI.GetTangent(kShip, kTorpedoCourse)
        else:
            kAway = BaseAI.GetBearing(kPursuer, kShip)[0] if kPursuer else kShip.GetWorldForwardRK()
        BaseAI.Veer(kShip, kAway, kBack)
        return BaseAI.US_ACTIVE
