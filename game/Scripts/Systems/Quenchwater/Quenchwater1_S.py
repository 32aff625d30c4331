"""What always lies in Quenchwater1: a cloud, and before it a lane light, well off the line on which ships arrive."""
import Scenery
from Missions.Places import PlaceShip

CLOUD_COLOR = (0.2, 0.34, 0.36)
# The same while the great light is out, and how much is then left of the region's lights.
DARK_CLOUD_COLOR = (0.05, 0.085, 0.1)
DARKNESS = {"Ambient": 0.75, "Key": 0.45}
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


def Darken(kSet):
    """The great light is out. All the region lives by it, and the cloud shines by nothing else."""
    SetLight(kSet, DARK_CLOUD_COLOR, DARKNESS)


def Brighten(kSet):
    """It burns again."""
    SetLight(kSet, CLOUD_COLOR, {sLight: 1.0 / fShare for sLight, fShare in DARKNESS.items()})


def SetLight(kSet, tCloudColor, dFactors):
    kSet.DeleteObjectFromSet("Cloud")
    Scenery.AddNebula(kSet, "Cloud", tCloudColor, CLOUD_SPHERES)
    for sLight, fFactor in dFactors.items():
        kLight = kSet.GetLight(sLight + "Light")
        kLight.SetIntensity(kLight.GetIntensity() * fFactor)
