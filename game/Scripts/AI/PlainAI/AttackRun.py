"""Flies at the target with the bow weapons bearing, veers off when it is close, and comes back for the next run."""
from AI.PlainAI import BaseAI

BREAK_OFF_DISTANCE = 20.0
RETURN_DISTANCE = 45.0
# The tangent of the angle by which the bow points past the target. On a collision course AvoidObstacles would take the helm.
AIM_OFF = 0.2
RUN_SPEED = 4.0


class AttackRun(BaseAI.TargetedAI):
    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.bLeaving = False

    def FlyAt(self, kShip, kTarget):
        kCourse, fDistance = BaseAI.GetBearing(kShip, kTarget)
        self.bLeaving = fDistance < (RETURN_DISTANCE if self.bLeaving else BREAK_OFF_DISTANCE)

        kAside = BaseAI.GetTangent(kShip, kCourse)
        if self.bLeaving:
            kCourse.Scale(-1.0)
        else:
            kAside.Scale(AIM_OFF)
        kCourse.Add(kAside)
        kCourse.Unitize()
        BaseAI.Approach(kShip, kCourse, max(RUN_SPEED, BaseAI.GetApproachSpeed(kShip, fDistance - RETURN_DISTANCE)))
        return BaseAI.US_ACTIVE
