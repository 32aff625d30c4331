"""Turns the ship to a heading on which nothing lies in the way, and then plays a warp sequence. Done from then on."""
import math

import App
from AI.PlainAI import BaseAI

RUN = 1400.0                # how far the ship flies before it leaves the set
ON_COURSE = math.cos(math.radians(3.0))
PATIENCE = 20.0             # seconds, after which a ship that cannot turn warps as it lies
# The headings that are tried, nearest first: how far off the bow, and at which eighths of a turn around it.
OFFSETS = [(0.0, 0.0)] + [(math.radians(iOff), i * math.pi / 4) for iOff in (20, 45, 90, 135) for i in range(8)]


class WarpOut(BaseAI.BaseAI):
    fUpdateInterval = 0.25

    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.iSequence = App.NULL_ID
        self.kHeading = None
        self.fDeadline = App.g_kVeldanModule.GetGameTime() + PATIENCE

    def SetSequence(self, kSequence):
        self.iSequence = kSequence.GetObjID()

    def Fly(self, kShip):
        kSequence = App.WarpSequence_Cast(App.RKObject_GetRKObjectPtr(self.iSequence))
        if not kSequence or not kShip.GetContainingSet():
            return BaseAI.US_DONE
        if (kEngines := kShip.GetWarpEngineSubsystem()) and kEngines.IsDisabled():
            return BaseAI.US_DONE   # A sequence that the ship refuses would drop the actions that a mission has put into it.
        if not self.kHeading or not IsClear(kShip, self.kHeading):
            self.kHeading = FindHeading(kShip)
        if kShip.GetWorldForwardRK().Dot(self.kHeading) < ON_COURSE and App.g_kVeldanModule.GetGameTime() < self.fDeadline:
            BaseAI.Steer(kShip, self.kHeading, 0.0)
            return BaseAI.US_ACTIVE
        kShip.SetTargetAngularVelocityDirect(App.NiPoint3(0.0, 0.0, 0.0))
        kSequence.Play()
        return BaseAI.US_DONE


def FindHeading(kShip):
    """Straight ahead if no heading is clear."""
    for fOff, fAround in OFFSETS:
        kHeading = App.RKPoint3()
        kHeading.SetXYZ(math.sin(fOff) * math.sin(fAround), math.cos(fOff), math.sin(fOff) * math.cos(fAround))
        kHeading.MultMatrixLeft(kShip.GetWorldRotation())
        if IsClear(kShip, kHeading):
            return kHeading
    return kShip.GetWorldForwardRK()


def IsClear(kShip, kHeading):
    kSet = kShip.GetContainingSet()
    for kObject in kSet.GetClassObjectList(App.CT_DAMAGEABLE_OBJECT) + kSet.GetClassObjectList(App.CT_PLANET):
        kDirection, fDistance = BaseAI.GetBearing(kShip, kObject)
        fAhead, fReach = fDistance * kDirection.Dot(kHeading), kObject.GetRadius() + 2.0 * kShip.GetRadius()
        if 0.0 < fAhead < RUN + fReach and fDistance ** 2 - fAhead ** 2 < fReach ** 2:
            return False
    return True
