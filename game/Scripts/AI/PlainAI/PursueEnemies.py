"""For the player's ship: pursues an enemy, and the next one as her target when that is beaten."""
import Targeting
from AI import Fighter
from AI.PlainAI.Pursue import Pursue


class PursueEnemies(Pursue):
    def Fly(self, kShip):
        if Fighter.IsBeaten(self.sTarget) and Targeting.AttackNextEnemy(kShip):
            self.SetTarget(kShip.GetTarget().GetName())
        return super().Fly(kShip)
