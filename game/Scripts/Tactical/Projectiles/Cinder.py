"""The Snuffers' bolt: a glowing coal that flies straight."""
from Tactical.Projectiles import Looks


def Create(kTorpedo):
    kTorpedo.CreateDisruptorModel(Looks.Color((0.46, 0.06, 0.02)), Looks.Color((1.0, 0.4, 0.17)), 0.8, 0.11, 12, 0.45)
    kTorpedo.SetDamage(200.0)
    kTorpedo.SetDamageRadiusFactor(0.08)
    kTorpedo.SetLifetime(GetLifetime())
    kTorpedo.SetGuidanceLifetime(0.0)
    kTorpedo.SetMaxAngularAccel(0.0)
    return 0


def GetName():
    return "Cinder"


def GetLaunchSpeed():
    return 40.0


def GetLaunchSound():
    return "Cinder"


def GetLifetime():
    return 6.0


def GetPowerCost():
    return 10.0
