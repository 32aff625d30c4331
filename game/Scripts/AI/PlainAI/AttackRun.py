"""Flies at the target with the bow weapons bearing, veers off when it is close, and comes back for the next run.

A target that follows would never let it get away, so after a while it turns back all the same."""
from AI.PlainAI import BaseAI

BREAK_OFF_DISTANCE = 20.0
LEAST_DISTANCE = 10.0   # where it veers off even if it has hardly fired
LEAST_AIM = 3.0         # seconds with the bow on the target that make a run
RETURN_DISTANCE = 45.0
ON_TARGET = 0.92        # the cosine of the angle within which the bow weapons bear
RUN_SPEED = 4.0
LONGEST_CHASE = 6.0     # seconds


class AttackRun(BaseAI.TargetedAI):
    # Older saved games lack these.
    fChased = 0.0   # the seconds that the target has followed since the bow last pointed at it
    fAimed = 0.0    # the seconds for which the bow has pointed at it in this run

    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.bLeaving = False

    def FlyAt(self, kShip, kTarget):
        kCourse, fDistance = BaseAI.GetBearing(kShip, kTarget)
        if kShip.GetWorldForwardRK().Dot(kCourse) > ON_TARGET:
            self.fChased = 0.0
            self.fAimed += self.fUpdateInterval
        elif self.bLeaving and BaseAI.IsComing(kTarget, kCourse):
            self.fChased += self.fUpdateInterval
        if self.bLeaving:
            self.bLeaving = self.fChased < LONGEST_CHASE and fDistance < RETURN_DISTANCE
        elif fDistance < (BREAK_OFF_DISTANCE if self.fAimed >= LEAST_AIM else LEAST_DISTANCE):
            self.bLeaving = True
            self.fAimed = self.fChased = 0.0

        if self.bLeaving:
            kAway = BaseAI.GetTangent(kShip, kCourse)
            kAway.Subtract(kCourse)
            kAway.Unitize()
            BaseAI.Veer(kShip, kAway, kCourse)
            return BaseAI.US_ACTIVE
        fSpeed = max(RUN_SPEED, BaseAI.GetApproachSpeed(kShip, fDistance - RETURN_DISTANCE))
        if not BaseAI.IsComing(kTarget, kCourse):   # otherwise the bow would never come round to it before they meet
            kCourse = BaseAI.GetPassingCourse(kShip, kTarget, kCourse)
        BaseAI.Approach(kShip, kCourse, fSpeed)
        return BaseAI.US_ACTIVE
