"""The hardpoints of the great light while it burns: a halo hangs round the lens."""
from ships.Hardpoints import DarkGreatLight
from ships.Hardpoints.LaneLight import CreateLamp

Properties = DarkGreatLight.Properties + [
    CreateLamp("Glare", (0.0, 0.0, 0.0), (1.0, 0.88, 0.62), 9.0, 5.3),
]
