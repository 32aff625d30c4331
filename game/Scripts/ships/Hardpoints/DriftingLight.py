"""The hardpoints of a light that has broken loose: those of any dead one."""
from ships.Hardpoints.Beacon import Properties
