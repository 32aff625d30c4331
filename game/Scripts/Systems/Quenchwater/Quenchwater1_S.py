"""What always lies in Quenchwater1: a lane light, well off the line on which ships arrive."""
import MissionLib


def Initialize(kSet):
    MissionLib.PlaceShip(kSet, "Beacon", "Beacon", (22.0, 5.0, 0.0))
