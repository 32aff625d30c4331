"""The freighter."""
from ships import HullModel

MODEL = "Chandler"
LENGTH = 170.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
