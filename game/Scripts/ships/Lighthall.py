"""The station of the Trimmers."""
from ships import HullModel

MODEL = "Lighthall"
LENGTH = 600.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
