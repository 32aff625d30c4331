"""A bolt that does not home: it hits only if its weapon has led the target."""


def Create(torpedo):
    torpedo.SetDamage(2)
    torpedo.SetGuidanceLifetime(0)


def GetLaunchSpeed():
    return 40.0
