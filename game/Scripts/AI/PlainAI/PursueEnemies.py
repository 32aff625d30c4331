"""For the player's ship: pursues an enemy, and the next one as her target when that is beaten.

She never lies still before an enemy's guns, and flies past one that comes near."""
import Targeting
from AI import Fighter
from AI.PlainAI import BaseAI
from AI.PlainAI.Pursue import LOOKOUT, PASSING, FindObstacle, GetDetour, Pursue

SLOWEST = 0.3   # of her top speed


class PursueEnemies(Pursue):
    def Fly(self, kShip):
        if Fighter.IsBeaten(self.sTarget) and Targeting.AttackNextEnemy(kShip):
            self.SetTarget(kShip.GetTarget().GetName())
        return super().Fly(kShip)

    def FlyAt(self, kShip, kTarget):
        eStatus = super().FlyAt(kShip, kTarget)
        bTooSlow = not kShip.IsDoingInSystemWarp() and kShip.GetImpulse() < SLOWEST
        if bTooSlow and not FindObstacle(kShip, kTarget, kShip.GetWorldForwardRK(), LOOKOUT):
            fPassing = kTarget.GetRadius() + 2.0 * PASSING * kShip.GetRadius()
            BaseAI.Steer(kShip, GetDetour(kShip, kTarget, fPassing), SLOWEST * BaseAI.GetTopSpeed(kShip))
        return eStatus
