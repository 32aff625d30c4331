"""What the scripts of the tactical panels share: the icons of source/icons/PanelIcons.txt, and ways to place them.

A panel's Create adds its pieces, and its ResizeUI and RepositionUI give them sizes and positions. Those two also run after
every load, where they must change nothing.
"""
import App
import UIHelpers

GROUP = "PanelIcons"
RADAR_RING, TARGET_BRACKET = 0, 1
TOP_SHIELD, FRONT_SHIELD, REAR_SHIELD, LEFT_SHIELD, RIGHT_SHIELD, BOTTOM_SHIELD = range(10, 16)
HULL_GAUGE = 20
SLOT = 100      # added to an icon's number: the empty slot in which it lies


def ToScreen(fX, fY):
    """From pixels of the artwork for a screen 1024 wide to fractions of the present screen."""
    kMode = App.GraphicsModeInfo_GetCurrentMode()
    fScale = kMode.GetArtworkScale()
    return fScale * fX / kMode.GetWidth(), fScale * fY / kMode.GetHeight()


def Text(sKey):
    return UIHelpers.GetText("Bridge Menus", sKey)


# -- Creating -----------------------------------------------------------------------------------------------------------------

def Add(kPane, kChild):
    """Behind the pane's other children."""
    kChild.SetNoFocus()
    kPane.AddChild(kChild, 0.0, 0.0, 0)
    return kChild


def AddIcon(kPane, iIcon):
    return Add(kPane, App.RKIcon_Create(GROUP, iIcon))


def AddLayer(kPane, tIcons=()):
    """A pane whose icons are drawn together, so they keep their depth among other layers when they come and go."""
    kLayer = Add(kPane, App.RKPane_Create())
    kLayer.SetBatchChildPolys(0)
    for iIcon in tIcons:
        AddIcon(kLayer, iIcon)
    return kLayer


def AddSilhouette(kPane):
    return Add(kPane, App.RKIcon_Create("ShipIcons", App.SPECIES_UNKNOWN))


def SetSilhouette(kIcon, kShip):
    kProperty = kShip.GetShipProperty()
    iSpecies = kProperty.GetSpecies() if kProperty else App.SPECIES_UNKNOWN
    if not App.g_kIconManager.GetIconGroup("ShipIcons").GetIconScreenWidth(iSpecies):
        print("The icon group ShipIcons has no silhouette of species %d." % iSpecies)
        iSpecies = App.SPECIES_UNKNOWN
    App.RKIcon_Cast(kIcon).SetIconNum(iSpecies, 0)


# -- Placing ------------------------------------------------------------------------------------------------------------------

def Children(kPane):
    kPane = App.RKPane_Cast(kPane)
    return [kPane.GetNthChild(i) for i in range(kPane.GetNumChildren())] if kPane else []


def Show(kObject, bVisible):
    """Touches only what has to change: showing a menu, for one, calls Refresh again."""
    if kObject and bool(kObject.IsVisible()) != bool(bVisible):
        kObject.SetVisibleFlag(bool(bVisible), 1)


def Fill(kPane, fWidth, fHeight):
    """Gives the pane and the layers in it this size."""
    kPane.Resize(fWidth, fHeight, 0)
    for kChild in Children(kPane):
        if App.RKPane_Cast(kChild) and not App.RKParagraph_Cast(kChild):
            Fill(kChild, fWidth, fHeight)


def Center(kObject, fX=0.0, fY=0.0, fScale=1.0):
    """Puts the object so many pixels (see ToScreen) from the middle of its pane. An icon gets the size of its artwork, scaled."""
    if kIcon := App.RKIcon_Cast(kObject):
        kIcon.SizeToArtwork(0)
        kIcon.Resize(fScale * kIcon.GetWidth(), fScale * kIcon.GetHeight(), 0)
    kPane, (fRight, fDown) = kObject.GetParent(), ToScreen(fX, fY)
    kObject.SetPosition((kPane.GetWidth() - kObject.GetWidth()) / 2 + fRight, (kPane.GetHeight() - kObject.GetHeight()) / 2 + fDown, 0)
