"""What is left out on some graphics cards. All that the program knows can do everything."""


def ResChanged(sDevice):
    """No setting depends on the card."""


def GetMaxRez(sDevice):
    return 1600


def ForceZBuffering(sDevice, bDeepColor):
    return 0


def CanDoEnhancedGlows(sDevice, bDeepColor):
    return 1
