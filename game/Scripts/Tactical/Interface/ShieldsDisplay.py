"""A ship's silhouette amid its shields: four bars around it, a thin octagon above and a soft one below."""
import App
from Tactical.Interface import Artwork, ShipDisplay

Shields = App.ShieldsDisplay
SLOTS = Shields.UNKNOWN_OBJECT + 1  # the last child of the display pane
SILHOUETTE_SCALE = 0.85             # the program places the damage icons for this size
BAR_DISTANCE = 71.0                 # pixels from the middle, see Artwork.ToScreen

# In the order of the top pane's children, each with its direction from the middle.
UPPER_FACINGS = ((Artwork.TOP_SHIELD, 0, 0), (Artwork.FRONT_SHIELD, 0, -1), (Artwork.REAR_SHIELD, 0, 1),
                 (Artwork.LEFT_SHIELD, -1, 0), (Artwork.RIGHT_SHIELD, 1, 0))

NonSerializedObjects = ("Shields",)


def Create(kShields):
    kPane = Artwork.Add(kShields, App.RKPane_Create())
    Artwork.AddLayer(kPane, [iIcon for iIcon, iX, iY in UPPER_FACINGS])
    Artwork.AddSilhouette(kPane)
    Artwork.AddLayer(kPane, [Artwork.BOTTOM_SHIELD])
    for sKey in ("No Target", "Unknown Object"):
        Artwork.Add(kPane, App.RKParagraph_CreateW(Artwork.Text(sKey), 1.0, App.globals.g_kHXMenuTextColor))
    Artwork.AddLayer(kPane, [iIcon + Artwork.SLOT for iIcon, iX, iY in UPPER_FACINGS])


def SetShipIcon(kShields):
    """Also called when the ship is identified or renamed."""
    kPanel = App.ShipDisplay_Cast(kShields.GetConceptualParent())
    if lLayers := Artwork.Children(kShields.GetNthChild(Shields.DISPLAY_PANE)):
        Artwork.SetSilhouette(lLayers[Shields.SHIP_ICON], ShipDisplay.GetShip(kPanel))
    RepositionUI(kShields)
    ShipDisplay.ShowIdentity(kPanel)


def ResizeUI(kShields):
    Artwork.Fill(kShields, kShields.GetWidth(), kShields.GetHeight())


def RepositionUI(kShields):
    """The program also calls this when there is no ship any more."""
    lLayers = Artwork.Children(kShields.GetNthChild(Shields.DISPLAY_PANE))
    if len(lLayers) <= SLOTS:
        return
    for iLayer in (Shields.TOP_PANE, SLOTS):
        for kIcon, (iIcon, iX, iY) in zip(Artwork.Children(lLayers[iLayer]), UPPER_FACINGS):
            Artwork.Center(kIcon, iX * BAR_DISTANCE, iY * BAR_DISTANCE)
    Artwork.Center(lLayers[Shields.SHIP_ICON], fScale=SILHOUETTE_SCALE)
    for kPiece in Artwork.Children(lLayers[Shields.BOTTOM_PANE]) + lLayers[Shields.NO_TARGET:SLOTS]:
        Artwork.Center(kPiece)

    kPanel = App.ShipDisplay_Cast(kShields.GetConceptualParent())
    kShip = kPanel and ShipDisplay.GetShip(kPanel)
    bKnown = ShipDisplay.IsKnown(kShip)
    bShielded = bKnown and kShip.GetShields()
    dShown = {Shields.SHIP_ICON: bKnown, Shields.NO_TARGET: not kShip, Shields.UNKNOWN_OBJECT: kShip and not bKnown}
    for iLayer, kLayer in enumerate(lLayers):
        Artwork.Show(kLayer, dShown.get(iLayer, bShielded))
    if not kShip:
        Artwork.Show(kShields.GetNthChild(Shields.DISPLAY_PANE), True)
    kShields.Layout()
