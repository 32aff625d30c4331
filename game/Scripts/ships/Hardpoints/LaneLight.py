"""The hardpoints of a beacon whose lamp burns: those of a dead one, with shining panes and a slowly
pulsing halo in place of the red light that warns of it."""
import math

import App
from ships.Hardpoints import Beacon

LANTERN_HEIGHT, LANTERN_RADIUS = 0.27, 0.1
PANES = (2.3, 3.7, 5.3, 2.9, 4.3, 5.9)  # how long each shines before it fades for a moment: never all at once


def CreateLamp(sName, tPosition, tColor, fRadius, fDuration):
    kPosition, kColor = App.RKPoint3(), App.RKColorA()
    kPosition.SetXYZ(*tPosition)
    kColor.SetRGBA(*tColor, 1.0)
    kLamp = App.BlinkingLightProperty_Create(sName)
    kLamp.SetPosition(kPosition)
    kLamp.SetColor(kColor)
    kLamp.SetRadius(fRadius)
    kLamp.SetPeriod(1.0)
    kLamp.SetDuration(fDuration)
    kLamp.SetTextureName("data/Textures/Effects/RunningLight.tga")
    return kLamp


def CreatePane(iPane):
    """The glass is painted dark and would hide a lamp within, so each pane has one before it."""
    fAngle = 2.0 * math.pi * iPane / len(PANES)
    tPosition = (LANTERN_RADIUS * math.cos(fAngle), LANTERN_RADIUS * math.sin(fAngle), LANTERN_HEIGHT)
    return CreateLamp("Pane %d" % (iPane + 1), tPosition, (1.0, 0.9, 0.68), 0.45, PANES[iPane])


Properties = [kProperty for kProperty in Beacon.Properties if kProperty is not Beacon.WarningLight]
Properties += [CreatePane(iPane) for iPane in range(len(PANES))]
Properties += [CreateLamp("Halo", (0.0, 0.0, LANTERN_HEIGHT), (0.6, 0.48, 0.28), 4.0, 4.0)]
