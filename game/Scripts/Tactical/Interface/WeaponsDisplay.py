"""The player's ship from above, with a lamp for each weapon and the arc in which it can fire.

The hardpoints choose the icons, by their numbers in the group "PanelIcons", and give the positions of their middles in pixels
of the silhouette, which is 160 wide.
"""
import App
from Tactical.Interface import Artwork

Weapons = App.WeaponsDisplay
SILHOUETTE_SCALE = 0.62     # leaves room for the arcs
MIDDLE = 80.0

# The layers of the lamp and of the arc, for a weapon below and above the ship.
PHASER_LAYERS = ((Weapons.LOWER_PHASER_PANE, Weapons.LOWER_PHASER_INDICATOR_PANE),
                 (Weapons.UPPER_PHASER_PANE, Weapons.UPPER_PHASER_INDICATOR_PANE))
PULSE_LAYERS = ((Weapons.LOWER_DISRUPTOR_PANE, Weapons.LOWER_DISRUPTOR_INDICATOR_PANE),
                (Weapons.UPPER_DISRUPTOR_PANE, Weapons.UPPER_DISRUPTOR_INDICATOR_PANE))

NonSerializedObjects = ("Weapons",)


def GetShip(kDisplay):
    return App.ShipClass_GetObjectByID(None, kDisplay.GetShipID())


def GetProperties(kSystem, Cast):
    tWeapons = kSystem.GetChildSubsystems() if kSystem else ()
    return [kProperty for kWeapon in tWeapons if (kProperty := Cast(kWeapon.GetProperty()))]


def ListIndicators(kShip):
    """Layer, icon number and position of each, in the order in which the program expects them within a layer."""
    lIndicators = [(Weapons.TORPEDO_PANE, kTube.GetIconNum(), kTube.GetIconPositionX(), kTube.GetIconPositionY())
                   for kTube in GetProperties(kShip.GetTorpedoSystem(), App.WeaponProperty_Cast)]
    for kSystem, tLayers in ((kShip.GetPhaserSystem(), PHASER_LAYERS), (kShip.GetPulseWeaponSystem(), PULSE_LAYERS)):
        for kWeapon in GetProperties(kSystem, App.EnergyWeaponProperty_Cast):
            iLamps, iArcs = tLayers[kWeapon.IsIconAboveShip()]
            lIndicators += [(iLamps, kWeapon.GetIconNum(), kWeapon.GetIconPositionX(), kWeapon.GetIconPositionY()),
                            (iArcs, kWeapon.GetIndicatorIconNum(), kWeapon.GetIndicatorIconPositionX(), kWeapon.GetIndicatorIconPositionY())]
    return lIndicators


def Create(kDisplay, fWidth, fHeight):
    """Runs again for each new ship. The second pane holds the indicators' empty slots."""
    kDisplay.KillChildren()
    kShip = GetShip(kDisplay)
    if not kShip:
        return
    kPane, kSlots = Artwork.Add(kDisplay, App.RKPane_Create()), Artwork.AddLayer(kDisplay)
    lLayers = [Artwork.AddSilhouette(kPane) if iLayer == Weapons.SHIP_ICON else Artwork.AddLayer(kPane)
               for iLayer in range(Weapons.LOWER_DISRUPTOR_PANE + 1)]
    for iLayer, iIcon, fX, fY in ListIndicators(kShip):
        Artwork.AddIcon(lLayers[iLayer], iIcon)
        Artwork.AddIcon(kSlots, iIcon + Artwork.SLOT)


def SetShipIcon(kDisplay):
    if lLayers := Artwork.Children(kDisplay.GetNthChild(Weapons.DISPLAY_PANE)):
        Artwork.SetSilhouette(lLayers[Weapons.SHIP_ICON], GetShip(kDisplay))
        Arrange(kDisplay)


def Arrange(kDisplay):
    kShip, lPanes = GetShip(kDisplay), Artwork.Children(kDisplay)
    if not kShip or not lPanes:
        return
    for kPane in lPanes:
        Artwork.Fill(kPane, kDisplay.GetMaximumInteriorWidth(), kDisplay.GetMaximumInteriorHeight())
    lLayers = Artwork.Children(lPanes[Weapons.DISPLAY_PANE])
    Artwork.Center(lLayers[Weapons.SHIP_ICON], fScale=SILHOUETTE_SCALE)
    lUnplaced = [Artwork.Children(kLayer) for kLayer in lLayers]
    for kSlot, (iLayer, iIcon, fX, fY) in zip(Artwork.Children(lPanes[Weapons.ICON_PANE]), ListIndicators(kShip)):
        for kIcon in (kSlot, lUnplaced[iLayer].pop(0)):
            Artwork.Center(kIcon, SILHOUETTE_SCALE * (fX - MIDDLE), SILHOUETTE_SCALE * (fY - MIDDLE))
    kDisplay.Layout()
