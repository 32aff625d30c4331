"""The great light of Quenchwater, while it burns."""
from ships import HullModel

MODEL = "GreatLight"
LENGTH = 1110.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
