"""Scenes: what is said and shown. They end with their mission."""
import App
import Bridge.Officers
import Camera
from Missions.Running import AddToLog, GetEpisode, GetLine, GetMission

READING_SPEED = 16.0    # characters a second

g_lScenes = []  # IDs


def Scene(*tSteps):
    """Plays the steps one after the other. A number among them is a pause in seconds before the next."""
    kScene, fPause = App.RKSequence_Create(), 0.0
    for kStep in tSteps:
        if isinstance(kStep, float):
            fPause = kStep
        else:
            kScene.AppendAction(kStep, fPause)
            fPause = 0.0
    return kScene


def Together(*tSteps):
    """Plays the steps at the same time, and ends with the last of them."""
    kSteps = App.RKSequence_Create()
    for kStep in tSteps:
        kSteps.AddAction(kStep)
    return kSteps


def PlayScene(*tSteps):
    """The steps are those of Scene."""
    kScene = Scene(*tSteps)
    g_lScenes.append(kScene.GetObjID())
    kScene.Play()


def StopScenes():
    """A scene that went on after its mission would bring back the mission's modules."""
    for iScene in g_lScenes:
        kScene = App.RKAction_Cast(App.RKObject_GetRKObjectPtr(iScene))
        if kScene:
            kScene.Abort()
    del g_lScenes[:]


# -- What is said -------------------------------------------------------------------------------------------------------------

def Do(fnStep, *tArguments):
    """A step that calls a function of a script, whose first argument is this action."""
    return App.RKScriptAction_Create(fnStep.__module__, fnStep.__name__, *tArguments)


def Subtitle(sKey, fSeconds=None, sSpeaker=None):
    """A line of the present episode, for a moment longer than so many seconds or than it takes to read."""
    kAction = App.SubtitleAction_CreateC(GetLine(sKey, sSpeaker))
    kAction.SetDuration(fSeconds or len(GetLine(sKey)) / READING_SPEED)
    kAction.SetSkippable(1)
    return kAction


def Voice(sKey):
    """The sound of a line."""
    GetMission().LoadDatabaseSound(GetEpisode().GetDatabase(), sKey)
    kVoice = App.RKSoundAction_Create(sKey, App.RKSAF_DEFAULTS | App.RKSAF_VOICE)
    kVoice.SetSkippable(1)
    return kVoice


def Say(sSpeaker, sKey):
    """The same, spoken by somebody outside, a key of Names.rkl."""
    return Together(Voice(sKey), Subtitle(sKey, None, sSpeaker), Do(AddToLog, GetLine(sKey, sSpeaker)))


def Report(sOfficer, sKey):
    """An officer turns to the captain and says the line, which also goes into the log. Without a bridge it is only heard."""
    kOfficer = Bridge.Officers.Get(sOfficer)
    if not kOfficer:
        return Together(Voice(sKey), Subtitle(sKey))
    return App.CharacterAction_Create(kOfficer, App.CharacterAction.AT_SAY_LINE, sKey, "Captain", 1, GetEpisode().GetDatabase(),
                                      App.CSP_MISSION_CRITICAL)


def Title(sTitle, sText, fSeconds=6.0):
    """Two lines of the present episode on the upper bar of a cutscene, the first in large letters."""
    kWindow = App.RKPane_Cast(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_SUBTITLE))
    lLines = []
    for sKey, fTop, iSize in ((sTitle, 0.025, 30), (sText, 0.1, 15)):
        kLine = App.RKCreditAction_Create(App.RKString(GetLine(sKey)), kWindow, 0.5, fTop, fSeconds, 1.0, 1.0, iSize)
        kLine.SetUseRealTime(0)
        kLine.SetSkippable(1)
        lLines.append(kLine)
    return Together(*lLines)


# -- What is shown. Each of these is a step for Do ----------------------------------------------------------------------------

def ShowSubtitles(kAction):
    App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_SUBTITLE).SetVisible()


def WatchOutside(kAction, sObject, sPlacement):
    """Changes to the cinematic view, and shows an object of the player's set from a placement."""
    kTop = App.TopWindow_GetTopWindow()
    if not kTop.FindMainWindow(App.MWT_CINEMATIC).IsWindowActive():
        kTop.ToggleCinematicWindow()
    Camera.WatchFrom(sPlacement)
    Camera.Watch(App.ObjectClass_GetObject(None, sObject))
    Camera.Snap(Camera.GetCamera())


def WatchInside(kAction):
    """Returns from there to the view that the player had."""
    kTop = App.TopWindow_GetTopWindow()
    if kTop.FindMainWindow(App.MWT_CINEMATIC).IsWindowActive():
        Camera.SetMode(Camera.DEFAULT_MODES[Camera.CINEMATIC])
        kTop.ToggleCinematicWindow()
        PlaceSubtitles(App.SubtitleWindow.SM_CINEMATIC)


def PlayFanfare(kAction, sPiece):
    App.g_kMusicManager.PlayFanfare(sPiece)


def StartCutscene(kAction, fTime):
    """The player has no keys to close a station's menu, or to turn away from where his last target was."""
    Bridge.Officers.Dismiss()
    if Camera.GetView() == Camera.SPACE:
        Camera.SetMode(Camera.DEFAULT_MODES[Camera.SPACE])
    App.TopWindow_GetTopWindow().StartCutscene(fTime)
    PlaceSubtitles(App.SubtitleWindow.SM_CINEMATIC)     # on the lower bar


def EndCutscene(kAction, fTime):
    kTop = App.TopWindow_GetTopWindow()
    kTop.EndCutscene(fTime)
    if not kTop.FindMainWindow(App.MWT_CINEMATIC).IsWindowActive():
        PlaceSubtitles(App.SubtitleWindow.SM_END_CINEMATIC)
        PlaceSubtitles(App.SubtitleWindow.SM_TACTICAL if kTop.IsTacticalVisible() else App.SubtitleWindow.SM_NONKAVEN)


def PlaceSubtitles(eMode):
    App.SubtitleWindow_Cast(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_SUBTITLE)).SetPositionForMode(eMode)


def FadeOut(kAction, fTime):
    App.TopWindow_GetTopWindow().FadeOut(fTime)


def FadeIn(kAction, fTime):
    App.TopWindow_GetTopWindow().FadeIn(fTime)
