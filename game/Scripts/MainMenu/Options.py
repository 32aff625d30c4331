"""The player's settings and the page that changes them. They are kept in Options.cfg."""
import App
import UIHelpers
from MainMenu import Widgets

NonSerializedObjects = ("GAME_OPTIONS", "PICTURE_OPTIONS", "SOUND_OPTIONS", "OPTIONS")

SLIDER_MOVED = App.VeldanModule_GetNextEventType()

g_bTryingResolution = 0     # the player has yet to say whether the new resolution stays


class Option:
    """A setting: its text key, where it is stored, its default, and the function that applies a value. dChoices maps the
    values of a toggle to their text keys; without it the option is a slider from 0 to 1. iCost is what the best picture
    costs of the processor's time where that does the drawing, in percent, as measured in a fight of six ships."""

    def __init__(self, sText, sSection, sKey, kDefault, Apply, dChoices=None, iCost=None):
        self.sText, self.sSection, self.sKey = sText, sSection, sKey
        self.kDefault, self.Apply, self.dChoices, self.iCost = kDefault, Apply, dChoices, iCost

    def IsStored(self):
        return App.g_kConfigMapping.HasValue(self.sSection, self.sKey)

    def Get(self):
        if not self.IsStored():
            return self.kDefault
        if self.dChoices:
            iValue = App.g_kConfigMapping.GetIntValue(self.sSection, self.sKey)
            return min(self.dChoices, key=lambda iChoice: abs(iChoice - iValue))
        return min(max(App.g_kConfigMapping.GetFloatValue(self.sSection, self.sKey), 0.0), 1.0)

    def Set(self, kValue):
        Store = App.g_kConfigMapping.SetIntValue if self.dChoices else App.g_kConfigMapping.SetFloatValue
        Store(self.sSection, self.sKey, kValue)
        self.Apply(kValue)
        SaveOptions()

    def AddRow(self, kList):
        if not self.dChoices:
            kRow = UIHelpers.CreateSlider(Widgets.Text(self.sText), UIHelpers.CreateEvent(SLIDER_MOVED, kList, 0.0),
                                          kList.GetWidth(), self.Get())
        else:
            lStates = []
            for iValue, sChoice in self.dChoices.items():
                lStates += [Widgets.Text(sChoice), Widgets.CreateCommand("Options.Choose", "%d %s" % (iValue, self.sText))]
            kRow = App.HXToggle_CreateW(Widgets.Text(self.sText), list(self.dChoices).index(self.Get()), *lStates)
        kList.AddChild(kRow, 0.0, 0.0, 0)
        if self.iCost is not None:
            kRow.Resize(kList.GetWidth(), 0.0, 0)
            Widgets.AddNote(kRow, App.RKString("%d %%" % self.iCost))
        return kRow


def SetLogLength(iLines):
    kLog = App.HXMissionLog_GetMissionLog()
    if kLog:
        kLog.SetNumStoredLines(iLines)


def SetEffectsVolume(fVolume):
    App.g_kSoundManager.SetSFXVolume(fVolume)
    App.g_kSoundManager.SetInterfaceVolume(fVolume)


def SetHullDamage(iDetail):
    """Of ships that appear from now on."""
    App.DamageableObject_SetDamageGeometryEnabled(iDetail > 0)
    App.DamageableObject_SetVolumeDamageGeometryEnabled(iDetail > 1)


DIFFICULTY = "Difficulty"
GAME_OPTIONS = (
    Option(DIFFICULTY, "General Options", "Difficulty", 1, App.Game_SetDifficulty, {0: "Easy", 1: "Normal", 2: "Hard"}),
    Option("Ask Before Quitting", "Annoyances", "Quit Game Confirmation", 1, lambda bAsk: None, {1: "Yes", 0: "No"}),
    Option("Log Length", "General Options", "Lines in Mission Log", 100, SetLogLength, {n: str(n) for n in (25, 50, 100, 200)}),
)
PICTURE_OPTIONS = (
    Option("Textures", "Graphics Options", "Texture Detail", 2, App.g_kImageManager.SetImageDetail, {0: "Low", 1: "Medium", 2: "High"}),
    Option("Models", "Graphics Options", "Model Detail", 0, App.g_kLODModelManager.SetDropLODLevel, {2: "Low", 1: "Medium", 0: "High"}, 5),
    Option("Hull Damage", "Graphics Options", "Hull Damage", 2, SetHullDamage, {0: "Off", 1: "Painted", 2: "Open"}, 10),
    Option("Glow", "Graphics Options", "Enhanced Glows", 0, App.SetClass_SetGlowEnabled, {1: "On", 0: "Off"}, 15),
    Option("Highlights", "Graphics Options", "Specular Maps", 1, App.g_kLODModelManager.SetSpecularMapsEnabled, {1: "On", 0: "Off"}, 0),
    Option("Motion Blur", "Graphics Options", "Motion Blur", 1, App.g_kLODModelManager.SetMotionBlurEnabled, {1: "On", 0: "Off"}, 15),
)
SOUND_OPTIONS = (
    Option("Music", "Sound", "Music Volume", 1.0, App.g_kMusicManager.SetVolume),
    Option("Effects", "Sound", "Effects Volume", 1.0, SetEffectsVolume),
    Option("Voices", "Sound", "Voice Volume", 1.0, App.g_kSoundManager.SetVoiceVolume),
)
OPTIONS = {kOption.sText: kOption for kOption in GAME_OPTIONS + PICTURE_OPTIONS + SOUND_OPTIONS}


def ApplyStoredOptions():
    for kOption in OPTIONS.values():
        if kOption.IsStored():
            kOption.Apply(kOption.Get())


def SaveOptions():
    App.g_kConfigMapping.SaveConfigFile("Options.cfg")


def AsksBeforeQuitting():
    return OPTIONS["Ask Before Quitting"].Get()


# -- The page -----------------------------------------------------------------------------------------------------------------

def CreatePage():
    kPage = App.RKPane_Create(1.0, 1.0)
    kList = Widgets.AddListWindow(kPage, "Options")
    kList.AddPythonFuncHandlerForInstance(SLIDER_MOVED, __name__ + ".SliderMoved")
    for kOption in GAME_OPTIONS:
        kRow = kOption.AddRow(kList)
        if kOption.sText == DIFFICULTY and App.Game_GetCurrentGame():   # a game keeps the one that it began with
            kRow.SetState(App.Game_GetDifficulty())
            kRow.SetDisabled()

    Widgets.AddHeading(kList, Widgets.Text("Display"))
    kGraphics = App.GraphicsMenu_CreateW()
    kPage.AddChild(kGraphics, 0.0, 0.0, 0)
    for kRow in (kGraphics.GetDevicesMenu(), kGraphics.GetResolutionMenu(), kGraphics.GetSizeToggle(), kGraphics.GetColorDepthToggle()):
        kList.AddChild(kRow, 0.0, 0.0, 0)
    kGraphics.ResetToggles()
    Widgets.AddHeading(kList, Widgets.Text("Picture"))
    for kOption in PICTURE_OPTIONS:
        kOption.AddRow(kList)

    Widgets.AddHeading(kList, Widgets.Text("Sound"))
    for kOption in SOUND_OPTIONS:
        kOption.AddRow(kList)
    DimDisabledRows(kList)
    kList.ResizeToContents()
    if not kList.GetFirstChild().IsEnabled():
        kList.SetFocus(kList.GetNthChild(1), 0)
    return kPage


def DimDisabledRows(kList):
    for i in range(kList.GetNumChildren()):
        kRow = kList.GetNthChild(i)
        if kButton := App.HXButton_Cast(kRow):
            kButton.Layout()    # which replaces the colours the first time, by those for lists
            UIHelpers.DimWhenDisabled(kButton)
        elif App.HXMenu_Cast(kRow):
            DimDisabledRows(App.HXMenu_Cast(kRow))


def Choose(sChoice):
    sValue, sOption = sChoice.split(" ", 1)
    OPTIONS[sOption].Set(int(sValue))


def SliderMoved(kList, kEvent):
    """The sliders are the last rows."""
    iRow = kList.FindPos(App.RKUIObject_Cast(kEvent.GetSource()))
    if iRow >= 0:
        SOUND_OPTIONS[iRow - kList.GetNumChildren()].Set(round(kEvent.GetFloat(), 2))


# -- Storing the display mode -------------------------------------------------------------------------------------------------
# The program never stores it. A resolution is stored only after "Keep", or one that shows nothing would be back at the
# next start.

def WatchDisplayMode(kOptions):
    for eType, sHandler in ((App.ET_GRAPHICS_RESOLUTION_CHANGE_STAGE4, "ResolutionTried"),
                            (App.ET_GRAPHICS_RESOLUTION_REVERT, "ResolutionReverted"),
                            (App.ET_OKAY, "DialogConfirmed"),
                            (App.ET_GRAPHICS_BUTTON_CLICKED, "StoreDisplayMode"),
                            (App.ET_GRAPHICS_DEVICE_CHANGE, "StoreDisplayMode")):
        App.g_kEventManager.AddBroadcastPythonFuncHandler(eType, kOptions, __name__ + "." + sHandler)


def ResolutionTried(kOptions, kEvent):
    global g_bTryingResolution
    g_bTryingResolution = 1


def ResolutionReverted(kOptions, kEvent):
    global g_bTryingResolution
    g_bTryingResolution = 0


def DialogConfirmed(kOptions, kEvent):
    global g_bTryingResolution
    if g_bTryingResolution:
        StoreDisplayMode(kOptions, kEvent)
    g_bTryingResolution = 0


def StoreDisplayMode(kOptions, kEvent):
    kMode = App.GraphicsModeInfo_GetCurrentMode()
    for sKey, iValue in (("Display Width", kMode.GetWidth()), ("Display Height", kMode.GetHeight()),
                         ("Display Depth", kMode.GetColorDepth()), ("Fullscreen Mode", not kMode.IsWindowed())):
        App.g_kConfigMapping.SetIntValue("Graphics Options", sKey, iValue)
    if kMode.GetDevice():
        App.g_kConfigMapping.SetStringValue("Graphics Options", "Display Device", kMode.GetDevice())
    SaveOptions()
