"""The ship of the Snuffers' leader."""
from ships import HullModel

MODEL = "ColdWick"
LENGTH = 134.0


def LoadModel():
    HullModel.Load(MODEL, LENGTH)


def PreLoadModel():
    HullModel.PreLoad(MODEL, LENGTH)
