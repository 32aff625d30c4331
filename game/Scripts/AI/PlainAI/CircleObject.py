"""Flies to the target and then around it, for as long as it is there."""
import math

from AI.PlainAI import BaseAI

# How hard the ship steers back to the circle: off it by this share of the radius, it heads back at 45 degrees.
CORRECTION_SHARE = 0.5
# The share of the engines' acceleration that holding the curve may take.
CURVE_SHARE = 0.3


class CircleObject(BaseAI.TargetedAI):
    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.fRadius = 60.0

    def SetRadius(self, fRadius):
        """Keep it well above the target's radius plus four times the ship's, within which ships avoid a hull."""
        self.fRadius = fRadius

    def FlyAt(self, kShip, kTarget):
        kInward, fDistance = BaseAI.GetBearing(kShip, kTarget)
        fOutside = fDistance - self.fRadius

        # The ship keeps the plane and the sense of rotation that it happens to have.
        kCourse = BaseAI.GetTangent(kShip, kInward)
        kInward.Scale(fOutside / (CORRECTION_SHARE * self.fRadius))
        kCourse.Add(kInward)
        kCourse.Unitize()

        fCurveSpeed = math.sqrt(CURVE_SHARE * BaseAI.GetAcceleration(kShip) * self.fRadius)
        BaseAI.Approach(kShip, kCourse, max(fCurveSpeed, BaseAI.GetApproachSpeed(kShip, fOutside)))
        return BaseAI.US_ACTIVE
