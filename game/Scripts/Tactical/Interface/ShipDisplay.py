"""The panel of the player's own ship, and that of his target: shields, damage, and the hull's gauge on the right."""
import App
import StylizedWindow
import UIHelpers
from Missions.Marks import GetUsualName
from Tactical.Interface import Artwork

DAMAGE, SHIELDS, GAUGE, GAUGE_SLOT = range(4)   # the children, front to back
GAUGE_SPACE = 24.0                              # pixels, see Artwork.ToScreen
GAUGE_INSET = 3.0


def Create(kDisplay):
    kDisplay.SetName(Artwork.Text("Target"))
    kDisplay.SetDamageDisplay(Artwork.Add(kDisplay, App.DamageDisplay_Create(0.0, 0.0)))
    kDisplay.SetShieldsDisplay(Artwork.Add(kDisplay, App.ShieldsDisplay_Create(0.0, 0.0)))
    kGauge = Artwork.Add(kDisplay, App.HXFillGauge_Create(Artwork.HULL_GAUGE, Artwork.GROUP))
    kGauge.SetFillDirection(kGauge.BOTTOM_TO_TOP)
    kGauge.SetFillColor(UIHelpers.CreateColor(0.35, 0.78, 0.62))
    kGauge.SetEmptyColor(UIHelpers.CreateColor(0.0, 0.0, 0.0, 0.0))
    kDisplay.SetHealthGauge(kGauge)
    Artwork.AddIcon(kDisplay, Artwork.HULL_GAUGE + Artwork.SLOT)


def GetShip(kDisplay):
    return App.ShipClass_GetObjectByID(None, kDisplay.GetShipID())


def SetShipID(kDisplay, iShipID):
    tParts = [kPart for kPart in (kDisplay.GetDamageDisplay(), kDisplay.GetShieldsDisplay()) if kPart]
    for kPart in tParts:
        kPart.RemoveEvents()
    kDisplay.SetShipIDVar(iShipID)
    for kPart in tParts:
        kPart.UpdateForNewShip()
    ShowIdentity(kDisplay)


def IsKnown(kShip):
    """The player's sensors have identified it, or it is his own."""
    kPlayer = App.Game_GetCurrentPlayer()
    kSensors = kPlayer and kPlayer.GetSensorSubsystem()
    return bool(kShip and kPlayer and (kShip.GetObjID() == kPlayer.GetObjID() or kSensors and kSensors.IsObjectKnown(kShip)))


def ShowIdentity(kDisplay):
    """Name, damage and hull are shown only of a ship that is known."""
    kShip = GetShip(kDisplay)
    bKnown = IsKnown(kShip)
    if kGauge := kDisplay.GetHealthGauge():
        kGauge.SetObject(kShip and kShip.GetHull())
    for iChild in (DAMAGE, GAUGE, GAUGE_SLOT):
        Artwork.Show(kDisplay.GetNthChild(iChild), bKnown)
    SetTitle(kDisplay, App.RKString(GetUsualName(kShip)) if bKnown else Artwork.Text("Target"))
    kDisplay.InteriorChangedSize(1)
    kDisplay.Layout()


def GetTitleSpace(kDisplay):
    """Where the title's tab must end, from the panel's left edge. The radar's toggle shares the rail of the target's panel."""
    kControl = App.TacticalControlWindow_GetTacticalControlWindow()
    kToggle = kControl and kControl.GetRadarToggle()
    if kToggle and kDisplay.GetLeft() < kToggle.GetLeft() < kDisplay.GetRight():
        return kToggle.GetLeft() - kDisplay.GetLeft()
    return kDisplay.GetWidth() - UIHelpers.GetIconSize(StylizedWindow.RAIL)[0]


def SetTitle(kDisplay, kName):
    """A name that is too long loses its end."""
    kTitle, sKept = kDisplay.GetNameParagraph(), kName.GetCString()
    fRight = GetTitleSpace(kDisplay) - UIHelpers.GetIconSize(StylizedWindow.RAIL)[0]
    kTitle.SetStringW(kName, 0)
    while sKept and kTitle.GetRight() > fRight:
        sKept = sKept[:-1].rstrip()
        kName = App.RKString(sKept + "...")
        kTitle.SetStringW(kName, 0)
    kDisplay.SetName(kName)


def ResizeUI(kDisplay):
    if kShields := kDisplay.GetShieldsDisplay():
        kShields.Resize(kDisplay.GetMaximumInteriorWidth() - Artwork.ToScreen(GAUGE_SPACE, 0.0)[0], kDisplay.GetMaximumInteriorHeight(), 0)
        kShields.ResizeUI()
        kDisplay.GetDamageDisplay().ResizeUI()


def RepositionUI(kDisplay):
    kSlot = kDisplay.GetNthChild(GAUGE_SLOT)
    if not kSlot:
        return
    kDisplay.GetShieldsDisplay().RepositionUI()
    kDisplay.GetDamageDisplay().RepositionUI()
    Artwork.Center(kSlot)
    kSlot.SetPosition(kDisplay.GetShieldsDisplay().GetRight() + Artwork.ToScreen(2.0, 0.0)[0], kSlot.GetTop(), 0)
    fInsetX, fInsetY = Artwork.ToScreen(GAUGE_INSET, GAUGE_INSET)
    kGauge = kDisplay.GetHealthGauge()
    kGauge.SetPosition(kSlot.GetLeft() + fInsetX, kSlot.GetTop() + fInsetY, 0)
    kGauge.Resize(kSlot.GetWidth() - 2 * (kGauge.GetLeft() - kSlot.GetLeft()), kSlot.GetHeight() - 2 * (kGauge.GetTop() - kSlot.GetTop()), 0)
