"""A torpedo of 100 points without a model."""


def Create(torpedo):
    torpedo.SetDamage(100)


def GetLaunchSpeed():
    return 20.0
