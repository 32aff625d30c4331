"""Builds the bridge."""


def ConfigureForShip(kBridge, kPlayer):
    pass


def Terminate():
    pass
