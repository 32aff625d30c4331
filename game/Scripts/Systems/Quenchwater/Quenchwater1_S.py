"""What always lies in Quenchwater1: a cloud, and before it a lane light, well off the line on which ships arrive."""
import Scenery
from Missions.Places import PlaceShip

CLOUD_COLOR = (0.2, 0.34, 0.36)
# x, y, z and radius. The cloud begins 400 units ahead of "Player Start": a ship that is less than 250 away from it has only
# interference on its map.
CLOUD_SPHERES = (
    (1000.0, 0.0, 0.0, 600.0),
    (860.0, 520.0, 90.0, 400.0),
    (940.0, -560.0, -110.0, 450.0),
    (1390.0, 260.0, 330.0, 500.0),
    (1140.0, -1050.0, 60.0, 320.0),
    (1000.0, 980.0, -80.0, 300.0),
)


def Initialize(kSet):
    Scenery.AddNebula(kSet, "Cloud", CLOUD_COLOR, CLOUD_SPHERES)
    PlaceShip(kSet, "Beacon", "Beacon", (22.0, 5.0, 0.0))
