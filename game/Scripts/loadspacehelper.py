"""Builds ships."""


def CreateShip(sClass, kSet, sName, sPlacement, iWarpIn, bDecloak):
    """There are no ships yet: missions place plain models."""
    return None


def AdjustShipForDifficulty(kPlayer, sHardpoints):
    pass
