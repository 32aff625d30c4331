"""The boat of the Trimmers."""
from ships import HullModel

MODEL = "Taper"
LENGTH = 36.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
