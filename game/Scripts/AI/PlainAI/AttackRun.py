"""Flies at the target with the bow weapons bearing, veers off when it is near or the guns are empty, and comes back for the next
run.

A target that hunts the ship would never let her get away. So she turns on it, keeps her guns bearing and slips sideways."""
import App
from AI.PlainAI import BaseAI

BREAK_OFF_DISTANCE = 20.0
LEAST_DISTANCE = 10.0       # where it veers off even if it has hardly fired
RETURN_DISTANCE = 45.0
ON_TARGET = 0.92            # the cosine of the angle within which the bow weapons bear
LEAST_AIM, MOST_AIM = 3.0, 8.0  # seconds with the bow on the target that make a run, and that empty the guns
RECHARGE_TIME = 14.0        # seconds for which it then goes on beside a target that flies away
RUN_SPEED = 4.0

HUNTING = 0.8               # the cosine of the angle within which the bow of a hunter points at the ship
HUNTED_TIME = 2.0           # seconds until she turns on it
NEAREST, FARTHEST = 16.0, 30.0  # from a hunter
SLIP_SPEED = 5.0


class AttackRun(BaseAI.TargetedAI):
    # In seconds. Older saved games lack some of these.
    fAimed = 0.0    # for how long the bow has pointed at the target in this run
    fRecharge = 0.0     # how much longer it stays away
    fHunted = 0.0   # for how long the target has hunted the ship

    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.bLeaving = False

    def FlyAt(self, kShip, kTarget):
        kCourse, fDistance = BaseAI.GetBearing(kShip, kTarget)
        bHunting = fDistance < RETURN_DISTANCE and kTarget.GetWorldForwardRK().Dot(kCourse) < -HUNTING
        self.fHunted = self.fHunted + self.fUpdateInterval if bHunting else 0.0
        if self.fHunted >= HUNTED_TIME:
            self.bLeaving, self.fAimed = False, 0.0
            Slip(kShip, kCourse, fDistance)
            return BaseAI.US_ACTIVE

        self.PlanRun(kShip.GetWorldForwardRK().Dot(kCourse) > ON_TARGET, fDistance)
        if self.bLeaving:
            kAside = BaseAI.GetTangent(kShip, kCourse)
            if fDistance < RETURN_DISTANCE:
                kAside.Subtract(kCourse)
            else:       # or it would lose a target that flies away
                kAside.Add(kCourse)
            kAside.Unitize()
            BaseAI.Veer(kShip, kAside, kCourse)
            return BaseAI.US_ACTIVE
        fSpeed = max(RUN_SPEED, BaseAI.GetApproachSpeed(kShip, fDistance - RETURN_DISTANCE))
        if not BaseAI.IsComing(kTarget, kCourse):   # otherwise the bow would never come round to it before they meet
            kCourse = BaseAI.GetPassingCourse(kShip, kTarget, kCourse)
        BaseAI.Approach(kShip, kCourse, fSpeed)
        return BaseAI.US_ACTIVE

    def PlanRun(self, bOnTarget, fDistance):
        """Decides whether the ship is leaving."""
        self.fAimed += self.fUpdateInterval * bOnTarget
        self.fRecharge -= self.fUpdateInterval
        bEmpty = self.fAimed >= MOST_AIM
        if self.bLeaving:
            self.bLeaving = fDistance < RETURN_DISTANCE or self.fRecharge > 0.0
        elif bEmpty or fDistance < (BREAK_OFF_DISTANCE if self.fAimed >= LEAST_AIM else LEAST_DISTANCE):
            self.bLeaving, self.fAimed = True, 0.0
            self.fRecharge = RECHARGE_TIME if fDistance > RETURN_DISTANCE else 0.0


def Slip(kShip, kCourse, fDistance):
    """Keeps the bow on the target and moves across it."""
    kShip.TurnTowardDirection(kCourse)
    kWay = App.RKPoint3()
    kWay.SetXYZ(0.7, (fDistance > FARTHEST) - (fDistance < NEAREST), 0.0)
    kWay.Unitize()
    kShip.SetSpeed(SLIP_SPEED, kWay, App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
