"""The Trimmers' usual torpedo: slow, but it follows its target well."""
from Tactical.Projectiles import Looks


def Create(kTorpedo):
    Looks.MakeFlare(kTorpedo, (1.0, 0.8, 0.52), 0.2, 0.5)
    kTorpedo.SetDamage(400.0)
    kTorpedo.SetDamageRadiusFactor(0.13)
    kTorpedo.SetLifetime(GetLifetime())
    kTorpedo.SetGuidanceLifetime(6.0)
    kTorpedo.SetMaxAngularAccel(0.5)
    return 0


def GetName():
    return "Ember"


def GetLaunchSpeed():
    return 20.0


def GetLaunchSound():
    return "Ember"


def GetLifetime():
    return 20.0


def GetPowerCost():
    return 20.0
