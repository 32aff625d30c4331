"""The hardpoints of the great light, without a lamp. Positions are in world units: bow +y, up +z, starboard +x."""
import App

GreatLight = App.ShipProperty_Create("Great Light")
GreatLight.SetGenus(2)
GreatLight.SetSpecies(401)     # a lighthouse, as the panels show it
GreatLight.SetMass(20000.0)
GreatLight.SetRotationalInertia(360000.0)
GreatLight.SetShipName("Great Light")
GreatLight.SetModelFilename("data/Models/Ships/GreatLight/GreatLight.NIF")
GreatLight.SetDamageResolution(15.0)
GreatLight.SetAffiliation(1)
GreatLight.SetStationary(0)
GreatLight.SetAIString("")
GreatLight.SetDeathExplosionSound("")

Hull = App.HullProperty_Create("Hull")
Hull.SetMaxCondition(40000.0)
Hull.SetCritical(1)
Hull.SetTargetable(1)
Hull.SetPrimary(1)
Hull.SetPosition(0.0, 0.0, 0.0)
Hull.SetPosition2D(80.0, 80.0)
Hull.SetRepairComplexity(3.0)
Hull.SetDisabledPercentage(0.0)
Hull.SetRadius(3.0)

# In building order, which must be the same on all machines of a multiplayer game.
Properties = [
    GreatLight,
    Hull,
]
