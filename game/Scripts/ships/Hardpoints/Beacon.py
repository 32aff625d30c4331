"""The hardpoints of the lane light. Positions are in world units: bow +y, up +z, starboard +x."""
import App

Beacon = App.ShipProperty_Create("Beacon")

Beacon.SetGenus(2)
Beacon.SetSpecies(402)
Beacon.SetMass(0.050000)
Beacon.SetRotationalInertia(1.100000)
Beacon.SetShipName("Beacon")
Beacon.SetModelFilename("data/Models/Ships/Beacon/Beacon.NIF")
Beacon.SetDamageResolution(15.000000)
Beacon.SetAffiliation(1)
Beacon.SetStationary(0)
Beacon.SetAIString("")
Beacon.SetDeathExplosionSound("")

Hull = App.HullProperty_Create("Hull")

Hull.SetMaxCondition(1500.000000)
Hull.SetCritical(1)
Hull.SetTargetable(1)
Hull.SetPrimary(1)
Hull.SetPosition(0.000000, 0.000000, 0.000000)
Hull.SetPosition2D(80.000000, 65.000000)
Hull.SetRepairComplexity(3.000000)
Hull.SetDisabledPercentage(0.000000)
Hull.SetRadius(0.520000)

PowerPlant = App.PowerProperty_Create("Power Plant")

PowerPlant.SetMaxCondition(600.000000)
PowerPlant.SetCritical(1)
PowerPlant.SetTargetable(1)
PowerPlant.SetPrimary(1)
PowerPlant.SetPosition(0.000000, 0.000000, -0.040000)
PowerPlant.SetPosition2D(80.000000, 92.000000)
PowerPlant.SetRepairComplexity(2.000000)
PowerPlant.SetDisabledPercentage(0.250000)
PowerPlant.SetRadius(0.140000)
PowerPlant.SetMainBatteryLimit(2000.000000)
PowerPlant.SetBackupBatteryLimit(500.000000)
PowerPlant.SetMainConduitCapacity(30.000000)
PowerPlant.SetBackupConduitCapacity(6.000000)
PowerPlant.SetPowerOutput(20.000000)

WarningLight = App.BlinkingLightProperty_Create("Warning Light")

WarningLightForward = App.RKPoint3()
WarningLightForward.SetXYZ(0.000000, 1.000000, 0.000000)
WarningLightUp = App.RKPoint3()
WarningLightUp.SetXYZ(0.000000, 0.000000, 1.000000)
WarningLightRight = App.RKPoint3()
WarningLightRight.SetXYZ(1.000000, 0.000000, 0.000000)
WarningLight.SetOrientation(WarningLightForward, WarningLightUp, WarningLightRight)
WarningLightPosition = App.RKPoint3()
WarningLightPosition.SetXYZ(0.000000, 0.000000, 0.530000)
WarningLight.SetPosition(WarningLightPosition)
WarningLightLightColor = App.RKColorA()
WarningLightLightColor.SetRGBA(1.000000, 0.200000, 0.100000, 1.000000)
WarningLight.SetColor(WarningLightLightColor)
WarningLight.SetRadius(0.600000)
WarningLight.SetPeriod(1.000000)
WarningLight.SetDuration(2.000000)
WarningLight.SetTextureName("data/Textures/Effects/RunningLight.tga")

# In building order, which must be the same on all machines of a multiplayer game.
Properties = [
    Beacon,
    Hull,
    PowerPlant,
    WarningLight,
]
