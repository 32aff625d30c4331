"""The hardpoints of the Snuffers' leader: those of other raiders, but without a lamp."""
from ships.Hardpoints import Snuffer

Properties = [kProperty for kProperty in Snuffer.Properties if kProperty is not Snuffer.EmberLight]
