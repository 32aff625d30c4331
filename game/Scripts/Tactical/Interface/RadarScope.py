"""The artwork of the radar's scope. The program adds the blips, and the brackets around attackers."""
import App
from Tactical.Interface import Artwork

SHIP_SHARE = 1 / 8      # of the scope. Blips begin at the edge of the ship's icon.


def Create(kScope):
    """The rings belong behind the blips, so they are in the background and the child RADAR_RING stays empty."""
    Artwork.Add(kScope, kScope.CreateShipIcon())
    Artwork.Add(kScope, App.RKPane_Create())
    Artwork.Add(kScope, App.RKPane_Create())
    kBracket = Artwork.Add(kScope, App.RadarBlip_Create(Artwork.GROUP, Artwork.TARGET_BRACKET))
    kBracket.SetNotVisible(0)
    kScope.SetTargetBracket(kBracket)
    Artwork.Add(kScope, App.RKPane_Create())
    Artwork.Add(kScope, App.RKPane_Create())
    Artwork.AddIcon(kScope, Artwork.RADAR_RING)
    Arrange(kScope)
    kScope.Layout()


def Arrange(kScope):
    """The scope is as large as its rings."""
    lPieces = Artwork.Children(kScope)
    if len(lPieces) <= App.RadarScope.BACKGROUND_PANE:
        return
    kRings, kShip = App.RKIcon_Cast(lPieces[App.RadarScope.BACKGROUND_PANE]), App.RKIcon_Cast(lPieces[App.RadarScope.SHIP_ICON])
    kRings.SizeToArtwork(0)
    Artwork.Fill(kScope, kRings.GetWidth(), kRings.GetHeight())
    kShip.SizeToArtwork(0)
    Artwork.Center(kShip, fScale=SHIP_SHARE * kRings.GetWidth() / (kShip.GetWidth() or 1.0))
