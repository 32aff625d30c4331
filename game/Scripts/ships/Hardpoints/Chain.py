"""The hardpoints of a chain: a rock's, since nothing moves it either."""
from ships.Hardpoints.Asteroid import Properties
