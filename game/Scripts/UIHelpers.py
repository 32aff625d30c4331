"""The shapes that the program asks for when it builds rounded buttons and file dialogs, and short cuts for texts and widgets."""
import App

UPPER_LEFT_CURVE, UPPER_RIGHT_CURVE, LOWER_LEFT_CURVE, LOWER_RIGHT_CURVE = range(4)

# Icons of source/icons/Vexil.txt. All but the diamond are the first of nine.
BUTTON_GLASS, BUTTON_GLOW, DIAMOND, SMALL_BUTTON, OPEN_FRAME = 4060, 4070, 4079, 4080, 4090
END_CAP = 3002      # a single icon, as tall as a line of text in a button

SMALL_BUTTON_WIDTH = 0.05   # narrower buttons are solid plates


def GetText(sDatabase, sKey):
    """A text in the player's language, from data/RKL."""
    kTexts = App.g_kLocalizationManager.Load("data/RKL/%s.rkl" % sDatabase)
    kText = kTexts.GetString(sKey)
    App.g_kLocalizationManager.Unload(kTexts)
    return kText


def GetIconGroupName():
    return App.GraphicsModeInfo_GetCurrentMode().GetVexilString()


def GetIconSize(iIcon):
    kGroup = App.g_kIconManager.GetIconGroup(GetIconGroupName())
    return kGroup.GetIconScreenWidth(iIcon), kGroup.GetIconScreenHeight(iIcon)


def CreateIcon(iIcon, kColor=None):
    return App.RKIcon_Create(GetIconGroupName(), iIcon, kColor)


def CreateFrame(iFirstIcon, fWidth=0.0, fHeight=0.0):
    kFrame = App.RKFrame_Create(GetIconGroupName(), iFirstIcon)
    kFrame.SetNoFocus()
    kFrame.Resize(fWidth, fHeight, 0)
    return kFrame


def CreateColor(fRed, fGreen, fBlue, fAlpha=1.0):
    kColor = App.RKColorA()
    kColor.SetRGBA(fRed, fGreen, fBlue, fAlpha)
    return kColor


def CreateEvent(eType, kDestination, kValue=None):
    """An event of the class that fits the value: none, a bool, an int, a float or a string."""
    if kValue is None:
        kEvent = App.RKEvent_Create()
    else:
        sKind = {bool: "Bool", int: "Int", float: "Float", str: "String"}[type(kValue)]
        kEvent = getattr(App, "RK%sEvent_Create" % sKind)()
        getattr(kEvent, "Set" + sKind)(kValue)
    kEvent.SetEventType(eType)
    kEvent.SetDestination(kDestination)
    return kEvent


# -- What the program asks for ------------------------------------------------------------------------------------------------

def AddSlices(kPane, iFirstIcon, kColor, tColumns=(0, 1, 2)):
    """Covers the pane with the nine icons of a frame. Unlike an RKFrame, they are tinted by the button that holds them."""
    fCornerX, fCornerY = GetIconSize(iFirstIcon)
    tEdgesX = (0.0, fCornerX, kPane.GetWidth() - fCornerX, kPane.GetWidth())
    tEdgesY = (0.0, fCornerY, kPane.GetHeight() - fCornerY, kPane.GetHeight())
    for iRow in range(3):
        for iColumn in range(3):
            kIcon = CreateIcon(iFirstIcon + 3 * iRow + tColumns[iColumn], kColor)
            kIcon.Resize(tEdgesX[iColumn + 1] - tEdgesX[iColumn], tEdgesY[iRow + 1] - tEdgesY[iRow], 0)
            kPane.AddChild(kIcon, tEdgesX[iColumn], tEdgesY[iRow], 0)


def CreateRoundedButton(fWidth, fHeight, kColor):
    """A glass plate with two brass lines. The button's colour tints a glow on top of it."""
    kShape = App.RKPane_Create(fWidth, fHeight)
    if fWidth < SMALL_BUTTON_WIDTH:
        AddSlices(kShape, SMALL_BUTTON, kColor)
        return kShape
    fDiamondX, fDiamondY = GetIconSize(DIAMOND)
    for fLeft in (1.6 * fDiamondX, fWidth - 2.6 * fDiamondX):
        kShape.AddChild(CreateIcon(DIAMOND, kColor), fLeft, (fHeight - fDiamondY) / 2, 0)
    AddSlices(kShape, BUTTON_GLOW, kColor)
    kShape.AddChild(CreateFrame(BUTTON_GLASS, fWidth, fHeight), 0.0, 0.0, 0)
    return kShape


def CreateRightRoundedButton(fWidth, fHeight, kColor):
    """A solid plate whose left end is straight."""
    kShape = App.RKPane_Create(fWidth, fHeight)
    AddSlices(kShape, SMALL_BUTTON, kColor, (1, 1, 2))
    return kShape


def CreateCurve(eKind, fInnerWidth, fWidth, fInnerHeight, fHeight, kColor, fOuterWidth):
    """A cut corner. It keeps the size at which it was drawn, since scaling would blur its line."""
    kIcon = CreateIcon(OPEN_FRAME + (0, 2, 6, 8)[eKind], kColor)
    kCurve = App.RKPane_Create(kIcon.GetWidth(), kIcon.GetHeight())
    kCurve.AddChild(kIcon, 0.0, 0.0, 0)
    return kCurve


# -- Widgets in the game's colours --------------------------------------------------------------------------------------------

def CreateButton(kText, kEvent, fWidth, fHeight):
    """A rounded button that glows amber when it has the focus."""
    kButton = App.HXRoundedButton_CreateW(kText, kEvent, fWidth, fHeight)
    ColorButton(kButton)
    return kButton


def ColorButton(kButton):
    kButton.SetNormalColor(CreateColor(0.0, 0.0, 0.0, 0.0))
    kButton.SetHighlightedColor(CreateColor(1.0, 0.74, 0.62))
    kButton.SetSelectedColor(CreateColor(0.72, 0.52, 0.4))
    DimWhenDisabled(kButton, CreateColor(0.0, 0.0, 0.0, 0.6))


def MarkAsCurrent(kButton):
    """The button of the page that is shown. It does not glow, which is for the one that Enter works."""
    kButton.SetTextColor(App.globals.g_kTitleColor)


def CreateTitle():
    """The game's name."""
    return App.RKIcon_Create(GetIconGroupName().replace("VEXIL", "Title"), 0)


def DimWhenDisabled(kButton, kColor=None):
    """By itself a disabled button has a green plate in our artwork, and the caption of one that works."""
    kButton.SetDisabledColor(kColor or App.globals.g_kHXMenu1Disabled)
    kButton.SetDisabledTextColor(CreateColor(0.58, 0.55, 0.49))
    kButton.SetColorBasedOnFlags()


def CreateSlider(kText, kEvent, fWidth, fValue):
    """A slider from 0 to 1 with a label, as tall as a button. It sends a copy of the RKFloatEvent at each change."""
    kBar = App.HXNumericBar_Create()
    kBar.SetUpdateEvent(kEvent)
    kBar.SetValue(fValue)
    kBar.SetMarkerValue(1.0)
    kBar.GetMarker().SetNotVisible(0)
    kBar.SetNormalColor(CreateColor(0.8, 0.4, 0.5))
    kBar.SetEmptyColor(App.globals.g_kSubsystemEmptyColor)
    kBar.GetText().SetStringW(kText, 0)
    for kParagraph in (kBar.GetText(), kBar.GetPercentageText()):
        kParagraph.SetColor(App.globals.g_kHXMenuTextColor)
    kBar.Resize(fWidth, kBar.GetText().GetHeight() + 2 * App.globals.DEFAULT_HX_INDENT_VERT, 0)
    AddArrowKeys(kBar)
    return kBar


def AddArrowKeys(kBar):
    """By itself a slider does not go on while the left arrow key is held, and does not know the right one."""
    kBar.AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, __name__ + ".StepSlider")


def StepSlider(kBar, kEvent):
    eStep = {App.WC_LEFT: App.ET_INPUT_CLOSE_MENU, App.WC_RIGHT: App.ET_INPUT_SELECT_OPTION}.get(kEvent.GetUnicode())
    if not eStep or kEvent.GetKeyState() == kEvent.KS_KEYUP:
        return kBar.CallNextHandler(kEvent)
    if kEvent.GetKeyState() == kEvent.KS_NORMAL:
        App.g_kEventManager.AddEvent(CreateEvent(eStep, kBar, 0))
    kEvent.SetHandled()     # or the key's own task would follow, such as turning the ship
