"""What always lies in Oriswell2: the sun, and the rocks of The Gravel, whose field is a placement of the region."""
import Scenery
from ships import Asteroid


def Initialize(kSet):
    Scenery.AddSun(kSet, (-7400.0, -3600.0, 3900.0))
    Asteroid.PreLoadModel()     # or the field would load plain ones of its own in mid-flight
