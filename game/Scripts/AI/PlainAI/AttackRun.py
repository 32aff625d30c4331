"""Flies at the target with the bow weapons bearing, veers off when it is close, and comes back for the next run.

A target that follows would never let it get away, so after a while it turns back all the same."""
import App
from AI.PlainAI import BaseAI

BREAK_OFF_DISTANCE = 20.0
RETURN_DISTANCE = 45.0
# The tangent of the angle by which the bow points past the target. On a collision course AvoidObstacles would take the helm.
AIM_OFF = 0.2
ON_TARGET = 0.95        # the cosine of the angle within which the bow weapons bear
RUN_SPEED = 4.0
FOLLOWING_SPEED = 1.5   # a target that flies toward the ship faster than that follows it
LONGEST_CHASE = 6.0     # seconds


class AttackRun(BaseAI.TargetedAI):
    fChased = 0.0   # the seconds that the target has followed since the bow last pointed at it; older saved games lack them

    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.bLeaving = False

    def FlyAt(self, kShip, kTarget):
        kCourse, fDistance = BaseAI.GetBearing(kShip, kTarget)
        if kShip.GetWorldForwardRK().Dot(kCourse) > ON_TARGET:
            self.fChased = 0.0
        elif self.bLeaving and IsFollowing(kTarget, kCourse):
            self.fChased += self.fUpdateInterval
        self.bLeaving = self.fChased < LONGEST_CHASE and fDistance < (RETURN_DISTANCE if self.bLeaving else BREAK_OFF_DISTANCE)

        kAside = BaseAI.GetTangent(kShip, kCourse)
        if self.bLeaving:
            kCourse.Scale(-1.0)
        else:
            kAside.Scale(AIM_OFF)
        kCourse.Add(kAside)
        kCourse.Unitize()
        BaseAI.Approach(kShip, kCourse, max(RUN_SPEED, BaseAI.GetApproachSpeed(kShip, fDistance - RETURN_DISTANCE)))
        return BaseAI.US_ACTIVE


def IsFollowing(kTarget, kCourse):
    """The course leads to the target."""
    kMoving = App.PhysicsObjectClass_Cast(kTarget)
    return bool(kMoving) and kMoving.GetVelocityRK().Dot(kCourse) < -FOLLOWING_SPEED
