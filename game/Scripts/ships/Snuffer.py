"""The raider of the Snuffers."""
from ships import HullModel

MODEL = "Snuffer"
LENGTH = 110.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
