"""The panel around the radar's scope."""
import App
from Tactical.Interface import Artwork, RadarScope


def Create(kRadar):
    Artwork.Add(kRadar, App.RadarScope_Create(0.0, 0.0))


def ResizeUI(kRadar):
    if kScope := kRadar.GetNthChild(App.RadarDisplay.RADAR_SCOPE):
        RadarScope.Arrange(kScope)


def RepositionUI(kRadar):
    if kScope := kRadar.GetNthChild(App.RadarDisplay.RADAR_SCOPE):
        Artwork.Center(kScope)
