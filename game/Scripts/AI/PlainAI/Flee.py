"""Runs from the target at full impulse, for as long as it is there."""
from AI.PlainAI import BaseAI


class Flee(BaseAI.TargetedAI):
    def FlyAt(self, kShip, kTarget):
        kAway, _ = BaseAI.GetBearing(kTarget, kShip)
        BaseAI.Steer(kShip, kAway)
        return BaseAI.US_ACTIVE
