"""Keeps the bow and its weapons on the target, from a distance at which slow torpedoes still find it."""
import App
from AI.PlainAI import BaseAI

NEAREST, FARTHEST = 22.0, 32.0
SLOWEST = 1.0           # while it closes in
FALLING_BACK = 1.5      # the speed astern


class StandOff(BaseAI.TargetedAI):
    def FlyAt(self, kShip, kTarget):
        kCourse, fDistance = BaseAI.GetBearing(kShip, kTarget)
        if fDistance > FARTHEST:
            fSpeed = BaseAI.GetApproachSpeed(kShip, fDistance - FARTHEST) - BaseAI.GetComingSpeed(kTarget, kCourse)
            BaseAI.Approach(kShip, BaseAI.GetPassingCourse(kShip, kTarget, kCourse), max(fSpeed, SLOWEST))
        else:
            kShip.TurnTowardDirection(kCourse)
            fSpeed = FALLING_BACK if fDistance < NEAREST else 0.0
            kShip.SetSpeed(fSpeed, App.RKPoint3_GetModelBackward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
        return BaseAI.US_ACTIVE
