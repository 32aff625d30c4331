"""Nothing lies behind this menu, so that no models are loaded but those of the scenario."""


def Show():
    pass


def Drift():
    return False
