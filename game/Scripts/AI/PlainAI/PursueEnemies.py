"""For the player's ship: pursues the enemy that is her target, and the next one when that is beaten.

From near by she keeps her bow and its weapons on the enemy, and closes in and falls back by turns. She must neither lie still
before its guns nor circle it: a bow weapon bears on nothing that stays abeam. Once the bow lance is lost for good, she turns the side on
which another one is left to the enemy, but for the moments in which she can fire a torpedo."""
import math

import App
import Targeting
from AI import Fighter
from AI.PlainAI import BaseAI
from AI.PlainAI.Pursue import LOOKOUT, FindObstacle, IsOfPlayer, Pursue

NEAREST, FARTHEST = 15.0, 30.0      # where she falls back, and where she closes in again
SPEED = 0.6                         # of her top speed
TURNING_SPEED = 0.5                 # the least, while the bow turns to an enemy who is farther off
AHEAD = 0.5                         # the cosine of the angle to the bow within which a lance bears on what lies ahead
BROADSIDE = math.radians(50.0)      # how far off the bow the lances of the sides bear well


class PursueEnemies(Pursue):
    bFallingBack = False

    def Fly(self, kShip):
        if Targeting.HasThreat(kShip) or Fighter.IsBeaten(self.sTarget) and Targeting.AttackNextEnemy(kShip):
            self.SetTarget(kShip.GetTarget().GetName())
        return super().Fly(kShip)

    def FlyAt(self, kShip, kTarget):
        kDirection, fDistance = BaseAI.GetBearing(kShip, kTarget)
        fRoom = fDistance - GetBrakingDistance(kShip, kTarget, kDirection)
        kEnemy = App.ShipClass_Cast(kTarget)
        if kShip.IsDoingInSystemWarp():
            return super().FlyAt(kShip, kTarget)
        if kEnemy and kEnemy.IsCloaked():
            kDirection = kShip.GetWorldForwardRK()      # nobody on board knows where it is
            self.bFallingBack = False
        elif fRoom > FARTHEST or FindObstacle(kShip, kTarget, kDirection, fDistance):
            self.bFallingBack = False
            eStatus = super().FlyAt(kShip, kTarget)
            if kEnemy and kShip.GetImpulse() < TURNING_SPEED and not FindObstacle(kShip, kTarget, kShip.GetWorldForwardRK(), LOOKOUT):
                kShip.SetImpulse(TURNING_SPEED, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
            return eStatus
        else:
            self.bFallingBack = self.bFallingBack or fRoom < NEAREST
            kDirection = self.GetCourse(kShip, kEnemy) if kEnemy else kDirection
            kDirection = BringToBear(kShip, kDirection)
        CloseOrFallBack(kShip, kTarget, kDirection, self.bFallingBack)
        return BaseAI.US_ACTIVE


def GetBrakingDistance(kShip, kTarget, kDirection):
    """How much nearer another player comes until she has stopped that, since his helm may close in as hers does. Raiders keep clear
    of her by themselves, and she would lose to them if she backed away from each attack."""
    fSpeed = kShip.GetVelocityRK().Dot(kDirection) + BaseAI.GetComingSpeed(kTarget, kDirection)
    fAcceleration = BaseAI.GetAcceleration(kShip)
    if not IsOfPlayer(kTarget) or fSpeed <= 0.0 or fAcceleration <= 0.0:
        return 0.0
    return fSpeed ** 2 / (2.0 * fAcceleration)


def BringToBear(kShip, kCourse):
    """Returns where the bow has to point so that a lance which is being fired bears on what lies on that course."""
    kBeams, kTubes = kShip.GetPhaserSystem(), kShip.GetTorpedoSystem()
    if not kBeams or not kBeams.IsTryingToFire() or kTubes and kTubes.IsTryingToFire() and kTubes.CanFire():
        return kCourse
    kBow = kShip.GetWorldForwardRK()
    lLances = [kLance.CalculateRoughDirection() for kLance in kBeams.GetChildSubsystems() if kLance.GetCondition() > 0.0]
    lSides = [kLance for kLance in lLances if abs(kBow.Dot(kLance)) < AHEAD]
    if not lSides or any(kBow.Dot(kLance) >= AHEAD for kLance in lLances):
        return kCourse
    kAway = max(lSides, key=kCourse.Dot).GetPerpendicularComponent(kCourse)
    kAway.Unitize()
    kAway.Scale(-math.tan(BROADSIDE))
    kAway.Add(kCourse)
    kAway.Unitize()
    return kAway


def CloseOrFallBack(kShip, kTarget, kDirection, bAstern):
    """Turns the bow in that direction and flies ahead or astern, but into nothing that lies there."""
    kShip.TurnTowardDirection(kDirection)
    kCourse = kShip.GetWorldForwardRK()
    kCourse.Scale(-1.0 if bAstern else 1.0)
    fImpulse = 0.0 if FindObstacle(kShip, kTarget, kCourse, LOOKOUT) else SPEED
    kWay = App.RKPoint3_GetModelBackward() if bAstern else App.RKPoint3_GetModelForward()
    # Not by SetSpeed: with empty batteries that orders a stop whenever the engines have no power at the moment.
    kShip.SetImpulse(fImpulse, kWay, App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
