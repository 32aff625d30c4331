"""The cruiser of the Trimmers."""
from ships import HullModel

MODEL = "Lampwright"
LENGTH = 240.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
