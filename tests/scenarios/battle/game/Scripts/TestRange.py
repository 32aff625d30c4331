"""Ships with round numbers on the Lampwright's hull."""
import App
import loadspacehelper
import MissionLib
import ships.Lampwright


def Part(kind, name, **settings):
    part = getattr(App, kind + 'Property_Create')(name)
    part.SetTargetable(kind == 'Hull')
    for setting, value in settings.items():
        getattr(part, 'Set' + setting)(*value if isinstance(value, tuple) else (value,))
    return part


def Parts():
    shields = Part('Shield', 'Shields')
    for facing in range(App.ShieldClass.NUM_SHIELDS):
        shields.SetShieldChargePerSecond(facing, 0)
    arcs = {'ArcWidthAngles': (-1.2, 1.2), 'ArcHeightAngles': (-1.2, 1.2)}
    kinds = App.WeaponSystemProperty
    return [Part('Hull', 'Hull', MaxCondition=1000, Critical=1, DisabledPercentage=0),
            Part('Power', 'Power', PowerOutput=1e4, MainConduitCapacity=1e4),
            Part('Sensor', 'Sensors', BaseSensorRange=1000),
            shields,
            Part('WeaponSystem', 'Beams', WeaponSystemType=kinds.WST_PHASER),
            Part('Phaser', 'Bank', MaxDamage=100, MaxDamageDistance=100, MaxCharge=5, RechargeRate=0, Width=0.1, Length=0.1,
                 **arcs),
            Part('TorpedoSystem', 'Torpedoes', TorpedoScript=(0, 'TestTorpedo')),
            Part('TorpedoTube', 'Tube', MaxReady=10),
            Part('WeaponSystem', 'Bolts', WeaponSystemType=kinds.WST_PULSE),
            Part('PulseWeapon', 'Gun', ModuleName='TestBolt', MaxCharge=10, MinFiringCharge=1, RechargeRate=0, **arcs)]


def AddShip(region, name, y, heading):
    ships.Lampwright.LoadModel()
    ship = App.ShipClass_Create('Lampwright')
    for part in Parts():
        ship.GetPropertySet().AddToSet(loadspacehelper.HARDPOINT, part)
        App.delete_RKModelProperty(part)
    ship.SetupProperties()
    ship.SetMass(1e6)   # so that torpedoes neither push nor turn it
    ship.SetRotationalInertia(1e9)
    region.AddObjectToSet(ship, name)
    MissionLib.Place(ship, (0, y, 0), (0, heading, 0))
    ship.UpdateNodeOnly()
    return ship
