"""Leaves for the trees under test. They live in a game module so that they can be saved."""
import App
from AI.PlainAI import BaseAI

told = []


class Listen(BaseAI.TargetedAI):
    def SetTarget(self, name):
        told.append(name)

    def Fly(self, ship):
        return BaseAI.US_ACTIVE


class FlyBlindly(BaseAI.TargetedAI):
    """Full impulse toward the target, whatever is in the way."""

    def FlyAt(self, ship, target):
        BaseAI.Steer(ship, BaseAI.GetBearing(ship, target)[0])
        return BaseAI.US_ACTIVE


def Leaf(ship, scriptClass):
    leaf = App.PlainAI_Create(ship, scriptClass.__name__)
    leaf.SetScriptInstance(scriptClass(leaf))
    return leaf
