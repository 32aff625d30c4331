"""What the science officer sends ahead to see with."""
from ships import HullModel

MODEL = "Probe"
LENGTH = 14.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
