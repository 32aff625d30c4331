"""A fast and heavy torpedo. It turns half as well as an Ember, so the bow has to point closer to the target."""
from Tactical.Projectiles import Looks


def Create(kTorpedo):
    Looks.MakeFlare(kTorpedo, (0.7, 0.85, 1.0), 0.16, 0.4)
    kTorpedo.SetDamage(GetDamage())
    kTorpedo.SetDamageRadiusFactor(0.1)
    kTorpedo.SetLifetime(GetLifetime())
    kTorpedo.SetGuidanceLifetime(GetGuidanceLifetime())
    kTorpedo.SetMaxAngularAccel(GetMaxAngularAccel())
    return 0


def GetName():
    return "Flint"


def GetLaunchSpeed():
    return 34.0


def GetLaunchSound():
    return "Flint"


def GetLifetime():
    return 12.0


def GetPowerCost():
    return 35.0


def GetDamage():
    return 650.0


def GetGuidanceLifetime():
    return 3.0


def GetMaxAngularAccel():
    return 0.5
