"""A lane light."""
from ships import HullModel

MODEL = "Beacon"
LENGTH = 92.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
