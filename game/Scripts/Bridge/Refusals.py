"""Why the player's ship cannot obey an order just then, and the officer who tells the captain."""
import App
from Bridge import Officers

EXPLAINING_TIME = 10.0  # seconds before the same is said again, however often he presses the key

BROKEN, SWITCHED_OFF, NO_POWER = ("Engineer", "WorksBroken"), ("Engineer", "WorksOff"), ("Engineer", "WorksEmpty")
BLIND, NOTHING_SEEN, NO_TARGET = ("Science", "GlassBroken"), ("Science", "GlassClear"), ("Tactical", "GunsNoTarget")

g_dExplained = {}       # by officer and line: when it was last said, in game time


def Find(kSystem):
    """Returns the officer and the line, or None if the system works. What the alert level has switched off comes on with the order.
    While the power plant works, engines and sensors have some power in each second, even with empty batteries."""
    if not kSystem:
        return None
    kWeapons, kPlant = App.WeaponSystem_Cast(kSystem), kSystem.GetParentShip().GetPowerSubsystem()
    if kSystem.IsDisabled() or kWeapons and not GetWorking(kWeapons):
        return BLIND if App.SensorSubsystem_Cast(kSystem) else BROKEN
    if not kSystem.GetPowerPercentageWanted():
        return SWITCHED_OFF
    if not kSystem.IsOn() or kSystem.GetPowerPercentage() or kWeapons and kWeapons.CanFire():
        return None
    if not kPlant or kPlant.IsDisabled():
        return BROKEN
    return NO_POWER if kWeapons else None


def GetWorking(kWeapons):
    """Damage to a weapon system weakens each of its weapons."""
    return [kWeapon for kWeapon in kWeapons.GetChildSubsystems()
            if kWeapon.GetOverallConditionPercentage() >= kWeapon.GetDisabledPercentage()]


def Explain(tReason):
    fNow = App.g_kVeldanModule.GetGameTime()
    if tReason and not 0.0 <= fNow - g_dExplained.get(tReason, -EXPLAINING_TIME) < EXPLAINING_TIME:
        g_dExplained[tReason] = fNow
        Officers.Say(*tReason)
