"""The styles of framed windows: dark glass in a brass rail, with the title in a tab on the rail.

The program calls a style's methods with the window, its exterior pane and its view. A style is saved with its window, so it
keeps plain values only and finds its decorations by their positions in the exterior pane.
"""
import App
import UIHelpers

# Icons of source/icons/Vexil.txt: the first of a frame's nine, or of a button's three.
GLASS, SOLID_GLASS, RAIL, TAB = 4000, 4010, 4020, 4030
UP_BUTTON, DOWN_BUTTON, MINIMIZE_BUTTON, RESTORE_BUTTON = 4040, 4043, 4046, 4049

# The children of the exterior pane, front to back.
TITLE, TITLE_TAB, SCROLL_UP, SCROLL_DOWN, MINIMIZE, RESTORE, RAIL_FRAME, GLASS_FRAME = range(8)


class Panel:
    """fPadding is the space between the rail and the contents, as a fraction of the frame's corner size."""

    def __init__(self, iGlass=GLASS, bMinimizeButton=1, fPadding=0.8):
        self.iGlass, self.bMinimizeButton, self.fPadding = iGlass, bMinimizeButton, fPadding
        self.tIndent = (0.0, 0.0)
        self.tScrollState = None    # whether it can scroll up and down, as the arrows show it

    def Setup(self, kWindow, kExterior, kView):
        self.tIndent = (kView.GetLeft(), kView.GetTop())
        kTitle = App.RKParagraph_CreateW(kWindow.GetName(), 1.0, App.globals.g_kTitleColor)
        kRail = UIHelpers.CreateFrame(RAIL)
        kColor = App.RKColorA()
        kWindow.GetColor(kColor)
        kRail.SetNiColor(kColor.r, kColor.g, kColor.b, kColor.a)
        lButtons = [CreateScrollButton(kWindow, UP_BUTTON, -1), CreateScrollButton(kWindow, DOWN_BUTTON, 1),
                    CreateMinimizeButton(kWindow, MINIMIZE_BUTTON, True), CreateMinimizeButton(kWindow, RESTORE_BUTTON, False)]
        for kPiece in [kTitle, UIHelpers.CreateFrame(TAB)] + lButtons + [kRail, UIHelpers.CreateFrame(self.iGlass)]:
            kPiece.SetNoFocus()
            kExterior.AddChild(kPiece, 0.0, 0.0, 0)
        kExterior.SetAlwaysHandleEvents()   # clicks do not pass through the glass

    # -- Size -----------------------------------------------------------------------------------------------------------------

    def GetMargins(self, kWindow):
        """Left, top, right and bottom around the view, and how far the rail lies below the window's top."""
        fCornerX, fCornerY = UIHelpers.GetIconSize(RAIL)
        fSide, fBottom = AlignX(self.fPadding * fCornerX), AlignY(self.fPadding * fCornerY)
        if kWindow.GetName().GetLength() or self.HasMinimizeButton(kWindow):
            fTab = UIHelpers.GetIconSize(UIHelpers.END_CAP)[1]
            fTop, fRailTop = AlignY(max(fTab, kWindow.GetTitleBarThickness()) + fBottom / 2), AlignY(fTab / 2)
        else:
            fTop, fRailTop = fBottom, 0.0
        return fSide + self.tIndent[0], fTop + self.tIndent[1], fSide, fBottom, fRailTop

    def GetBorderWidth(self, kWindow, kExterior, kView):
        fLeft, fTop, fRight, fBottom, fRailTop = self.GetMargins(kWindow)
        return App.NiPoint2(fLeft + fRight, fTop + fBottom)

    def GetWidth(self, kWindow, fNeeded):
        return min(fNeeded, kWindow.GetMaximumWidth())

    def Resize(self, kWindow, kExterior, kView):
        """The view has the size of the contents. What exceeds the window's maximum height scrolls."""
        fLeft, fTop, fRight, fBottom, fRailTop = self.GetMargins(kWindow)
        fContents, fLimit = kView.GetHeight(), AlignY(kWindow.GetMaximumHeight() - fTop - fBottom)
        bScrolls = fContents > fLimit + HALF_PIXEL
        kWindow.SetScrollViewHeight(max(fLimit, 0.0) if bScrolls else -1.0)
        kInterior = kWindow.GetInteriorPane()
        if bScrolls and kInterior.GetBottom() < fLimit:     # the contents have shrunk
            kInterior.SetPosition(0.0, fLimit - fContents, 0)

        fCornerX, fCornerY = UIHelpers.GetIconSize(RAIL)
        fWidth = max(self.GetWidth(kWindow, fLeft + kView.GetWidth() + fRight), 2 * fCornerX)
        fHeight = max(fTop + min(fContents, fLimit) + fBottom, fRailTop + 2 * fCornerY)
        kView.SetPosition(fLeft, fTop, 0)
        for kPane in (kWindow, kExterior):
            kPane.Resize(fWidth, fHeight, 0)
        for iFrame in (RAIL_FRAME, GLASS_FRAME):
            kFrame = kExterior.GetNthChild(iFrame)
            kFrame.SetPosition(0.0, fRailTop, 0)
            kFrame.Resize(fWidth, fHeight - fRailTop, 0)
        self.PlaceTitle(kWindow, kExterior, fCornerX)
        self.PlaceButtons(kWindow, kExterior, fWidth - 1.25 * fCornerX, fRailTop)

    def PlaceTitle(self, kWindow, kExterior, fCorner):
        kTitle, kTab = self.GetNameParagraph(kWindow, kExterior, None), kExterior.GetNthChild(TITLE_TAB)
        kTitle.SetStringW(kWindow.GetName(), 0)
        kTab.SetVisibleFlag(kWindow.GetName().GetLength() > 0, 0)
        kTab.SetPosition(1.25 * fCorner, 0.0, 0)
        kTab.Resize(kTitle.GetWidth() + 1.5 * fCorner, UIHelpers.GetIconSize(UIHelpers.END_CAP)[1], 0)
        kTitle.SetPosition(2 * fCorner, App.globals.DEFAULT_HX_INDENT_VERT, 0)

    def PlaceButtons(self, kWindow, kExterior, fRight, fRailTop):
        """They sit on the upper rail, from its right end leftwards."""
        fWidth, fHeight = UIHelpers.GetIconSize(UP_BUTTON)
        fTop = max(0.0, fRailTop - fHeight / 2)
        for iButton in (MINIMIZE, RESTORE):
            kExterior.GetNthChild(iButton).SetPosition(fRight - fWidth, fTop, 0)
        fLeft = fRight - fWidth * (2.15 if self.HasMinimizeButton(kWindow) else 1.0)
        kExterior.GetNthChild(SCROLL_DOWN).SetPosition(fLeft, fTop, 0)
        kExterior.GetNthChild(SCROLL_UP).SetPosition(fLeft - 1.15 * fWidth, fTop, 0)
        self.ShowMinimizeButton(kWindow, kExterior)

    # -- State ----------------------------------------------------------------------------------------------------------------

    def GetNameParagraph(self, kWindow, kExterior, kView):
        return App.RKParagraph_Cast(kExterior.GetNthChild(TITLE))

    def UpdateScrollArrows(self, kWindow, kExterior, kView):
        """Runs at each scroll step and focus move, so it touches the arrows only when they change."""
        tState = None
        if kWindow.GetScrollViewHeight() >= 0 and kWindow.IsUseScrolling():
            kInterior = kWindow.GetInteriorPane()
            tState = (kInterior.GetTop() < -HALF_PIXEL, kInterior.GetBottom() > kView.GetHeight() + HALF_PIXEL)
        if tState == self.tScrollState:
            return
        self.tScrollState = tState
        for iButton, bEnabled in zip((SCROLL_UP, SCROLL_DOWN), tState or (0, 0)):
            kButton = App.RKButton_Cast(kExterior.GetNthChild(iButton))
            if kButton.IsSelected() and not bEnabled:
                kButton.SendMouseUpEvent()      # a button that is disabled while held sends no release
            kButton.SetVisibleFlag(tState is not None, 0)
            kButton.SetEnabledFlag(bEnabled, 0)
        kExterior.Layout()

    def HasMinimizeButton(self, kWindow):
        return self.bMinimizeButton and kWindow.IsMinimizable()

    def ShowMinimizeButton(self, kWindow, kExterior):
        for iButton, bWhenMinimized in ((MINIMIZE, 0), (RESTORE, 1)):
            kExterior.GetNthChild(iButton).SetVisibleFlag(self.HasMinimizeButton(kWindow) and kWindow.IsMinimized() == bWhenMinimized, 0)

    def UpdateMinimize(self, kWindow, kExterior, kView):
        kWindow.UpdateBorderSize()
        kWindow.InteriorChangedSize(1)
        kWindow.Layout()

    def UpdateGlass(self, kWindow, kExterior, kView):
        """With focus glass, a window without the focus is more transparent."""
        bDim = kWindow.IsUseFocusGlass() and not kWindow.IsInTrueFocusPath()
        App.RKFrame_Cast(kExterior.GetNthChild(GLASS_FRAME)).SetNiColor(1.0, 1.0, 1.0, 0.75 if bDim else 1.0)
        kExterior.Layout()

    def ScreenChanged(self, kWindow, kExterior, kView):
        """Nothing to do: the program switches the icons and then calls Resize."""

    UISwitchIconGroups = UIResize = UIReposition = ScreenChanged


class ColumnPanel(Panel):
    """Keeps its full width, also while it is empty."""

    def __init__(self):
        Panel.__init__(self, bMinimizeButton=0, fPadding=0.6)

    def GetWidth(self, kWindow, fNeeded):
        return kWindow.GetMaximumWidth()


class TacticalPanel(Panel):
    """Small, so it keeps little padding. It must be readable without the focus too."""

    def __init__(self):
        Panel.__init__(self, fPadding=0.5)

    def UpdateGlass(self, kWindow, kExterior, kView):
        """The glass is the same with and without the focus."""


class ReadoutPanel(TacticalPanel):
    """The program rewrites its title without asking the style, so the tab is as wide as it can be."""

    def PlaceTitle(self, kWindow, kExterior, fCorner):
        TacticalPanel.PlaceTitle(self, kWindow, kExterior, fCorner)
        kTab = kExterior.GetNthChild(TITLE_TAB)
        kTab.Resize(kWindow.GetWidth() - 2 * kTab.GetLeft(), kTab.GetHeight(), 0)


HALF_PIXEL = 0.0004     # at most, on any screen


def AlignX(fLength):
    return App.RKUIModule_PixelAlignValue(fLength, 1)


def AlignY(fLength):
    return App.RKUIModule_PixelAlignValue(fLength, 0)


def CreateRailButton(iFirstIcon):
    kButton = App.RKButton_Create(UIHelpers.GetIconGroupName(), iFirstIcon)
    kButton.SetNotVisible(0)
    return kButton


def CreateScrollButton(kWindow, iFirstIcon, iDirection):
    kButton = CreateRailButton(iFirstIcon)
    kButton.SetMouseDownEvent(UIHelpers.CreateEvent(App.ET_HX_SCROLL, kWindow, iDirection))
    kButton.SetMouseUpEvent(UIHelpers.CreateEvent(App.ET_HX_SCROLL, kWindow, 0))
    return kButton


def CreateMinimizeButton(kWindow, iFirstIcon, bMinimize):
    kButton = CreateRailButton(iFirstIcon)
    kButton.SetActivationEvent(UIHelpers.CreateEvent(App.ET_HX_MINIMIZE, kWindow, bMinimize))
    return kButton


# -- The styles by name -------------------------------------------------------------------------------------------------------

def NormalStyle():
    return Panel()


def NoMinimize():
    return Panel(bMinimizeButton=0)


def SolidGlass():
    """For questions, which must be readable over anything."""
    return Panel(SOLID_GLASS, bMinimizeButton=0)


MissionLog = SolidGlass


def Column():
    return ColumnPanel()


def Radar():
    return TacticalPanel()


LeftSeparator = Radar


def WeaponsDisplay():
    return ReadoutPanel()
