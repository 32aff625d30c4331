"""Cloaks, and slips astern of the target for as long as it is there."""
from AI.PlainAI import BaseAI

DISTANCE_ASTERN = 30.0


class Ambush(BaseAI.TargetedAI):
    # A leaf below a condition stays active when that turns false, but has no longer the focus.
    def GotFocus(self):
        BaseAI.SetCloak(self.pCodeAI.GetShip(), True)

    def LostFocus(self):
        BaseAI.SetCloak(self.pCodeAI.GetShip(), False)

    def FlyAt(self, kShip, kTarget):
        kCourse = kTarget.GetWorldForwardRK()
        kCourse.Scale(-DISTANCE_ASTERN)
        kCourse.Add(kTarget.GetWorldLocation())
        kCourse.Subtract(kShip.GetWorldLocation())
        kCourse.Unitize()
        BaseAI.Approach(kShip, kCourse, BaseAI.GetTopSpeed(kShip))
        return BaseAI.US_ACTIVE
