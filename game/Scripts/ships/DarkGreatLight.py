"""The great light of Quenchwater as the raiders left it."""
from ships import HullModel

MODEL = "DarkGreatLight"
LENGTH = 1110.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
