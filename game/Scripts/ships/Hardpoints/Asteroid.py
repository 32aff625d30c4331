"""The hardpoints of a rock. Positions are in world units: bow +y, up +z, starboard +x."""
import App

Asteroid = App.ShipProperty_Create("Asteroid")

Asteroid.SetGenus(3)
Asteroid.SetSpecies(0)
Asteroid.SetMass(4000.000000)
Asteroid.SetRotationalInertia(4000.000000)
Asteroid.SetShipName("Asteroid")
Asteroid.SetModelFilename("data/Models/Misc/Asteroids/asteroid.NIF")
Asteroid.SetDamageResolution(15.000000)
Asteroid.SetAffiliation(0)
Asteroid.SetStationary(1)
Asteroid.SetAIString("")
Asteroid.SetDeathExplosionSound("")

Hull = App.HullProperty_Create("Hull")

Hull.SetMaxCondition(20000.000000)
Hull.SetCritical(1)
Hull.SetTargetable(1)
Hull.SetPrimary(1)
Hull.SetPosition(0.000000, 0.000000, 0.000000)
Hull.SetPosition2D(64.000000, 64.000000)
Hull.SetRepairComplexity(3.000000)
Hull.SetDisabledPercentage(0.000000)
Hull.SetRadius(0.750000)

# In building order, which must be the same on all machines of a multiplayer game.
Properties = [
    Asteroid,
    Hull,
]
