"""True while a ship has a weapon that works, and the sensors to aim it."""
import App
from Conditions.TimedCondition import CHECK_INTERVAL, TimedCondition


class ConditionArmed(TimedCondition):
    def __init__(self, pCodeCondition, sShip, eSystem=App.CT_WEAPON_SYSTEM):
        """Only weapon systems of that class type count."""
        super().__init__(pCodeCondition)
        self.sShip = sShip
        self.eSystem = eSystem

    def Check(self):
        self.CheckAfter(CHECK_INTERVAL)
        kShip = App.ShipClass_GetObject(None, self.sShip)
        kSensors = kShip and kShip.GetSensorSubsystem()
        self.pCodeCondition.SetStatus(bool(kSensors and not kSensors.IsDisabled() and any(map(IsUsable, self.GetSystems(kShip)))))

    def GetSystems(self, kShip):
        tAll = kShip.GetPhaserSystem(), kShip.GetPulseWeaponSystem(), kShip.GetTorpedoSystem()
        return [kSystem for kSystem in tAll if kSystem and kSystem.IsTypeOf(self.eSystem)]


def IsUsable(kSystem):
    kTorpedoes = App.TorpedoSystem_Cast(kSystem)
    if kTorpedoes and not any(map(kTorpedoes.GetNumAvailableTorpsToType, range(kTorpedoes.GetNumAmmoTypes()))):
        return False
    return not kSystem.IsDisabled() and any(not kWeapon.IsDisabled() for kWeapon in kSystem.GetChildSubsystems())
