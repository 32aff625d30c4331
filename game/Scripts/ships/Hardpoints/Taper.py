"""The hardpoints of the Trimmers' boat. Positions are in world units: bow +y, up +z, starboard +x."""
import App

Taper = App.ShipProperty_Create("Taper")

Taper.SetGenus(1)
Taper.SetSpecies(102)
Taper.SetMass(10.000000)
Taper.SetRotationalInertia(0.650000)
Taper.SetShipName("Taper")
Taper.SetModelFilename("data/Models/Ships/Taper/Taper.NIF")
Taper.SetDamageResolution(15.000000)
Taper.SetAffiliation(1)
Taper.SetStationary(0)
Taper.SetAIString("")
Taper.SetDeathExplosionSound("")

Hull = App.HullProperty_Create("Hull")

Hull.SetMaxCondition(600.000000)
Hull.SetCritical(1)
Hull.SetTargetable(1)
Hull.SetPrimary(1)
Hull.SetPosition(0.000000, 0.000000, 0.000000)
Hull.SetPosition2D(80.000000, 80.000000)
Hull.SetRepairComplexity(3.000000)
Hull.SetDisabledPercentage(0.000000)
Hull.SetRadius(0.180000)

PowerPlant = App.PowerProperty_Create("Power Plant")

PowerPlant.SetMaxCondition(300.000000)
PowerPlant.SetCritical(1)
PowerPlant.SetTargetable(1)
PowerPlant.SetPrimary(1)
PowerPlant.SetPosition(0.000000, -0.090000, 0.000000)
PowerPlant.SetPosition2D(80.000000, 113.750000)
PowerPlant.SetRepairComplexity(2.000000)
PowerPlant.SetDisabledPercentage(0.250000)
PowerPlant.SetRadius(0.030000)
PowerPlant.SetMainBatteryLimit(6000.000000)
PowerPlant.SetBackupBatteryLimit(1500.000000)
PowerPlant.SetMainConduitCapacity(90.000000)
PowerPlant.SetBackupConduitCapacity(18.000000)
PowerPlant.SetPowerOutput(60.000000)

Shields = App.ShieldProperty_Create("Shields")

Shields.SetMaxCondition(200.000000)
Shields.SetCritical(0)
Shields.SetTargetable(1)
Shields.SetPrimary(1)
Shields.SetPosition(0.000000, 0.000000, 0.000000)
Shields.SetPosition2D(80.000000, 53.000000)
Shields.SetRepairComplexity(1.000000)
Shields.SetDisabledPercentage(0.500000)
Shields.SetRadius(0.030000)
Shields.SetNormalPowerPerSecond(20.000000)
ShieldsShieldGlowColor = App.RKColorA()
ShieldsShieldGlowColor.SetRGBA(0.800000, 0.950000, 0.930000, 1.000000)
Shields.SetShieldGlowColor(ShieldsShieldGlowColor)
Shields.SetShieldGlowDecay(1.000000)
Shields.SetMaxShields(Shields.FRONT_SHIELDS, 120.000000)
Shields.SetMaxShields(Shields.REAR_SHIELDS, 120.000000)
Shields.SetMaxShields(Shields.TOP_SHIELDS, 120.000000)
Shields.SetMaxShields(Shields.BOTTOM_SHIELDS, 120.000000)
Shields.SetMaxShields(Shields.LEFT_SHIELDS, 120.000000)
Shields.SetMaxShields(Shields.RIGHT_SHIELDS, 120.000000)
Shields.SetShieldChargePerSecond(Shields.FRONT_SHIELDS, 2.000000)
Shields.SetShieldChargePerSecond(Shields.REAR_SHIELDS, 2.000000)
Shields.SetShieldChargePerSecond(Shields.TOP_SHIELDS, 2.000000)
Shields.SetShieldChargePerSecond(Shields.BOTTOM_SHIELDS, 2.000000)
Shields.SetShieldChargePerSecond(Shields.LEFT_SHIELDS, 2.000000)
Shields.SetShieldChargePerSecond(Shields.RIGHT_SHIELDS, 2.000000)

Sensors = App.SensorProperty_Create("Sensors")

Sensors.SetMaxCondition(150.000000)
Sensors.SetCritical(0)
Sensors.SetTargetable(1)
Sensors.SetPrimary(1)
Sensors.SetPosition(0.000000, 0.130000, 0.000000)
Sensors.SetPosition2D(80.000000, 26.000000)
Sensors.SetRepairComplexity(1.000000)
Sensors.SetDisabledPercentage(0.500000)
Sensors.SetRadius(0.020000)
Sensors.SetNormalPowerPerSecond(10.000000)
Sensors.SetBaseSensorRange(600.000000)
Sensors.SetMaxProbes(10)

ImpulseSystem = App.ImpulseEngineProperty_Create("Impulse System")

ImpulseSystem.SetMaxCondition(200.000000)
ImpulseSystem.SetCritical(0)
ImpulseSystem.SetTargetable(0)
ImpulseSystem.SetPrimary(1)
ImpulseSystem.SetPosition(0.000000, 0.000000, 0.000000)
ImpulseSystem.SetPosition2D(80.000000, 80.000000)
ImpulseSystem.SetRepairComplexity(1.000000)
ImpulseSystem.SetDisabledPercentage(0.500000)
ImpulseSystem.SetRadius(0.100000)
ImpulseSystem.SetNormalPowerPerSecond(20.000000)
ImpulseSystem.SetMaxAccel(2.500000)
ImpulseSystem.SetMaxAngularAccel(0.500000)
ImpulseSystem.SetMaxAngularVelocity(0.700000)
ImpulseSystem.SetMaxSpeed(5.000000)
ImpulseSystem.SetEngineSound("Taper Engine")

PortImpulseEngine = App.EngineProperty_Create("Port Impulse Engine")

PortImpulseEngine.SetMaxCondition(150.000000)
PortImpulseEngine.SetCritical(0)
PortImpulseEngine.SetTargetable(1)
PortImpulseEngine.SetPrimary(1)
PortImpulseEngine.SetPosition(-0.070000, -0.100000, -0.024000)
PortImpulseEngine.SetPosition2D(53.750000, 117.500000)
PortImpulseEngine.SetRepairComplexity(1.000000)
PortImpulseEngine.SetDisabledPercentage(0.500000)
PortImpulseEngine.SetRadius(0.020000)
PortImpulseEngine.SetEngineType(PortImpulseEngine.EP_IMPULSE)

StarboardImpulseEngine = App.EngineProperty_Create("Starboard Impulse Engine")

StarboardImpulseEngine.SetMaxCondition(150.000000)
StarboardImpulseEngine.SetCritical(0)
StarboardImpulseEngine.SetTargetable(1)
StarboardImpulseEngine.SetPrimary(1)
StarboardImpulseEngine.SetPosition(0.070000, -0.100000, -0.024000)
StarboardImpulseEngine.SetPosition2D(106.250000, 117.500000)
StarboardImpulseEngine.SetRepairComplexity(1.000000)
StarboardImpulseEngine.SetDisabledPercentage(0.500000)
StarboardImpulseEngine.SetRadius(0.020000)
StarboardImpulseEngine.SetEngineType(StarboardImpulseEngine.EP_IMPULSE)

# In building order, which must be the same on all machines of a multiplayer game.
Properties = [
    Taper,
    Hull,
    PowerPlant,
    Shields,
    Sensors,
    ImpulseSystem,
    PortImpulseEngine,
    StarboardImpulseEngine,
]
