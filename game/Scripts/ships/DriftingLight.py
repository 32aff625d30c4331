"""A lane light that has broken loose and drags a piece of its chain along."""
from ships import HullModel

MODEL = "DriftingLight"
LENGTH = 180.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
