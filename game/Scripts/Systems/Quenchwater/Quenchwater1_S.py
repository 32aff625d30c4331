"""What always lies in Quenchwater1: a cloud, and before it a lane light, well off the line on which ships arrive."""
import MissionLib
import Scenery

CLOUD_COLOR = (0.2, 0.34, 0.36)
# x, y, z and radius. The cloud begins 160 units ahead of "Player Start".
CLOUD_SPHERES = (
    (760.0, 0.0, 0.0, 600.0),
    (620.0, 520.0, 90.0, 400.0),
    (700.0, -560.0, -110.0, 450.0),
    (1150.0, 260.0, 330.0, 500.0),
    (900.0, -1050.0, 60.0, 320.0),
    (760.0, 980.0, -80.0, 300.0),
)


def Initialize(kSet):
    Scenery.AddNebula(kSet, "Cloud", CLOUD_COLOR, CLOUD_SPHERES)
    MissionLib.PlaceShip(kSet, "Beacon", "Beacon", (22.0, 5.0, 0.0))
