"""The chain between a lane light and its anchor stone."""
from ships import HullModel

MODEL = "Chain"
LENGTH = 280.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
