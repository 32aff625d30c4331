"""The Trimmers' usual torpedo: slow, but it follows its target well."""
from Tactical.Projectiles import Looks


def Create(kTorpedo):
    Looks.MakeFlare(kTorpedo, (1.0, 0.8, 0.52), 0.2, 0.5)
    kTorpedo.SetDamage(GetDamage())
    kTorpedo.SetDamageRadiusFactor(0.13)
    kTorpedo.SetLifetime(GetLifetime())
    kTorpedo.SetGuidanceLifetime(GetGuidanceLifetime())
    kTorpedo.SetMaxAngularAccel(GetMaxAngularAccel())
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


def GetDamage():
    return 400.0


def GetGuidanceLifetime():
    return 6.0


def GetMaxAngularAccel():
    return 1.0
