"""The net types of projectiles. A player who joins is sent those that are in flight."""
import importlib

MODULES = ("Tactical.Projectiles.Ember", "Tactical.Projectiles.Flint", "Tactical.Projectiles.Cinder")  # from net type 1 on


def GetNetType(sModule):
    return MODULES.index(sModule) + 1 if sModule in MODULES else 0


def InitObject(kTorpedo, iNetType):
    """Builds the copy of another machine's projectile. -1 refuses it."""
    if not 1 <= iNetType <= len(MODULES):
        return -1
    importlib.import_module(MODULES[iNetType - 1]).Create(kTorpedo)
    return 0
