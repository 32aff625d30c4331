"""Turns hard across the path of the next torpedo that is going to hit the ship."""
import App
from AI.PlainAI import BaseAI

LOOKOUT = 6.0       # seconds until the hit


class Dodge(BaseAI.BaseAI):
    fUpdateInterval = 0.25

    def Fly(self, kShip):
        if kBack := GetTorpedoCourse(kShip):
            BaseAI.Veer(kShip, BaseAI.GetTangent(kShip, kBack), kBack)
        return BaseAI.US_ACTIVE


def GetTorpedoCourse(kShip):
    """Returns the unit direction from which the torpedo comes that hits the ship first, or None."""
    kTorpedo, _ = FindTorpedo(kShip)
    if not kTorpedo:
        return None
    kBack = kTorpedo.GetVelocityRK()
    kBack.Scale(-1.0)
    kBack.Unitize()
    return kBack


def FindTorpedo(kShip):
    """Returns the torpedo that hits the ship first and the seconds until then, or None and 0. A blind ship sees none."""
    kSet, kSensors = kShip.GetContainingSet(), kShip.GetSensorSubsystem()
    if not kSet or not kSensors or kSensors.IsDisabled():
        return None, 0.0
    lComing = []
    for iTorpedo in App.AIScriptAssist_GetIncomingTorpIDsInSet(kShip, kSet, LOOKOUT, App.NULL_ID, 0):
        kTorpedo = App.Torpedo_Cast(App.RKObject_GetRKObjectPtr(iTorpedo))
        if kTorpedo.GetGuidanceLifeTime() > 0.0:    # bolts are too fast
            lComing.append((BaseAI.GetBearing(kShip, kTorpedo)[1] / kTorpedo.GetVelocityRK().Length(), iTorpedo, kTorpedo))
    if not lComing:
        return None, 0.0
    fSeconds, _, kTorpedo = min(lComing)
    return kTorpedo, fSeconds
