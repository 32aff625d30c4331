"""Scenes: what is said and shown. They end with their mission."""
import App
import Bridge.Officers
import Camera
import Later
import LoadBridge
import loadspacehelper
import Steering
import Targeting
import Visuals
from Bridge import Speech
from Distances import GetDistance
from Missions import Calls
from Missions.Running import AddToLog, GetEpisode, GetLine, GetMission

READING_SPEED = 16.0    # characters a second
SILENCE = 5.0           # seconds of a pause in which the crew do not speak, or they would talk into a story
FIGHTING_RANGE = 200.0  # an enemy who is so near keeps the captain busy
FLIGHT_TIME = 1.5       # seconds for which a raider is seen to vanish when all is said
LIGHT_TIME = 6.0        # for which a ship that is watched is lit
FIRE_TIME = 2.5         # for which a raider burns before his cloak hides that too
CHECK_TIME = 0.1        # between two looks whether a cutscene has ended, for which another waits

COUNTS = {1: "OneLeft", 2: "TwoLeft", 3: "ThreeLeft"}
NonSerializedObjects = ("COUNTS",)

g_lScenes = []  # IDs
g_lFled = []    # names of the raiders who have turned to flight in the present mission
g_iLeft = 0     # how many raiders the captain had to beat at the last count
g_sChosenMode = None        # the player's camera mode outside, while a cutscene shows another
g_iCutscene = App.NULL_ID    # the scene that has begun the present or last cutscene


def Scene(*tSteps):
    """Plays the steps one after the other. A number among them is a pause in seconds before the next."""
    kScene, fPause = App.RKSequence_Create(), 0.0
    for kStep in tSteps:
        if isinstance(kStep, (int, float)):
            fPause = kStep
            if fPause > SILENCE:
                kScene.AppendAction(Do(Speech.GiveWay), SILENCE)
                fPause -= SILENCE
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


def Interlude(*tSteps):
    """A short cutscene in the middle of a flight, whose last step may be a pause. The ship flies on meanwhile, and the player then finds
    everything as it was."""
    return Scene(Do(StartCutscene, 0.5, True),
                 *tSteps, Do(WatchInside),
                 Do(EndCutscene, 0.5),
                 0.5, Do(GiveBackShip))


def PlayScene(*tSteps):
    """The steps are those of Scene."""
    kScene = Scene(*tSteps)
    g_lScenes.append(kScene.GetObjID())
    kScene.Play()


def StopScenes():
    """A scene that went on after its mission would bring back the mission's modules."""
    global g_iLeft
    del g_lFled[:]
    g_iLeft = 0
    for iScene in g_lScenes:
        kScene = App.RKAction_Cast(App.RKObject_GetRKObjectPtr(iScene))
        if kScene:
            kScene.Abort()
    del g_lScenes[:]
    Calls.Hide()
    Steering.FlyOn(False)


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


def Say(sSpeaker, sKey):
    """Somebody outside, a key of Names.rkl, says the line over the radio. It also goes into the log. Those in Calls.CALLERS are seen
    on the view screen meanwhile. A line without a sound is only shown. This waits until nobody else speaks, and so does Report."""
    kTexts = GetEpisode().GetDatabase()
    if not kTexts.GetFilename(sKey):
        return Together(Subtitle(sKey, None, sSpeaker), Do(AddToLog, GetLine(sKey, sSpeaker)))
    if not Calls.PrepareRoom(sSpeaker):
        return Hear(sSpeaker, sKey)
    kLine = App.CharacterAction_CreateByName(sSpeaker, Calls.CALLERS[sSpeaker].sRoom, App.CharacterAction.AT_SPEAK_LINE, sKey, None, 0,
                                             kTexts, App.CSP_MISSION_CRITICAL)
    return Scene(Speech.InTurn(kLine, App.CSP_MISSION_CRITICAL, Do(Calls.Show, sSpeaker, kLine.GetObjID())), Do(Calls.Hide))


def Hear(sSpeaker, sKey):
    """The same by voice alone, for a fight, in which the captain needs the view screen."""
    kLine = App.CharacterAction_Create(None, App.CharacterAction.AT_SPEAK_LINE, sKey, sSpeaker, 0, GetEpisode().GetDatabase(),
                                       App.CSP_MISSION_CRITICAL)
    return Speech.InTurn(kLine)


def Report(sOfficer, sKey):
    """An officer turns to the captain and says the line, which also goes into the log. Without a bridge it is only heard."""
    kOfficer = Bridge.Officers.Get(sOfficer)
    if not kOfficer:
        return Say(None, sKey)
    kLine = App.CharacterAction_Create(kOfficer, App.CharacterAction.AT_SAY_LINE, sKey, "Captain", 1, GetEpisode().GetDatabase(),
                                       App.CSP_MISSION_CRITICAL)
    return Speech.InTurn(kLine)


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


def ShowCinematicView():
    kTop = App.TopWindow_GetTopWindow()
    if not kTop.FindMainWindow(App.MWT_CINEMATIC).IsWindowActive():
        kTop.ToggleCinematicWindow()


def WatchOutside(kAction, sObject, sPlacement):
    """Changes to the cinematic view, and shows an object of the player's set from a placement."""
    ShowCinematicView()
    Camera.WatchFrom(sPlacement)
    Camera.Watch(App.ObjectClass_GetObject(None, sObject))
    Camera.Snap(Camera.GetCamera())


def WatchShip(kAction, sShip):
    """The same, from a place that she passes."""
    ShowCinematicView()
    Camera.DropAndWatch(sShip)
    Camera.Snap(Camera.GetCamera())
    if kShip := App.ShipClass_GetObject(None, sShip):   # while the captain was away, she may have gone
        Visuals.LightUp(kShip, LIGHT_TIME)


def FollowShip(kAction, sShip):
    """The same, from astern, with what lies ahead of her."""
    ShowCinematicView()
    if kShip := App.ShipClass_GetObject(Camera.GetCamera().GetContainingSet(), sShip):     # another region may have one of that name
        if Camera.SetMode("ChaseOther"):
            Camera.Watch(kShip)
            Camera.Snap(Camera.GetCamera())
        Visuals.LightUp(kShip, LIGHT_TIME)


def WatchInside(kAction):
    """Returns from there to the view that the player had."""
    kTop = App.TopWindow_GetTopWindow()
    if kTop.FindMainWindow(App.MWT_CINEMATIC).IsWindowActive():
        Camera.SetMode(Camera.DEFAULT_MODES[Camera.CINEMATIC])
        kTop.ToggleCinematicWindow()
        PlaceSubtitles(App.SubtitleWindow.SM_CINEMATIC)


def WatchBridge(kAction):
    """From here the captain sees who calls. Without a bridge, she returns to the view that she had."""
    WatchInside(kAction)
    if LoadBridge.GetSet():
        App.TopWindow_GetTopWindow().ForceBridgeVisible()


def ShowFlight(kMission, kRaider):
    """The captain hears when that ship dies, or cloaks and gets away. He sees her vanish if nobody else keeps him busy. Her guns and
    sensors cannot be broken, or she would also cloak in order to mend them, and come back."""
    for kSubsystem in loadspacehelper.AllSubsystems(filter(None, (kRaider.GetPulseWeaponSystem(), kRaider.GetSensorSubsystem()))):
        kSubsystem.SetInvincible(1)
    for eType, sHandler in ((App.ET_CLOAK_BEGINNING, "RaiderFlees"), (App.ET_OBJECT_EXPLODING, "RaiderDies")):
        App.g_kEventManager.AddBroadcastPythonFuncHandler(eType, kMission, __name__ + "." + sHandler, kRaider)


def RaiderFlees(kMission, kEvent):
    """Cloaks also change when their ships die, or when the mission ends."""
    kRaider, kPlayer = App.ShipClass_Cast(kEvent.GetDestination()), App.Game_GetCurrentPlayer()
    if not kRaider or kRaider.IsDying() or not kPlayer or not GetEpisode():
        return
    kWords = Report("Tactical", "RaiderGoneToo" if g_lFled else "RaiderGone")
    g_lFled.append(kRaider.GetName())
    lOthers = [kEnemy for kEnemy in Targeting.FindEnemies(kPlayer) if kEnemy.GetObjID() != kRaider.GetObjID()]
    if App.TopWindow_GetTopWindow().IsCutsceneMode() or any(GetDistance(kPlayer, kEnemy) < FIGHTING_RANGE for kEnemy in lOthers):
        PlayScene(kWords, Do(CountRaiders))
    else:
        for _ in range(3):
            Visuals.Burn(kRaider, 0.5, FIRE_TIME)
        PlayScene(Interlude(Do(WatchShip, kRaider.GetName()),
                            kWords,
                            FLIGHT_TIME),
                  Do(CountRaiders))


def RaiderDies(kMission, kEvent):
    """Some have said good-bye already, but a torpedo was on its way."""
    if GetEpisode():    # otherwise the player has just left the game
        bFled = App.ShipClass_Cast(kEvent.GetDestination()).GetName() in g_lFled
        PlayScene(Report("Tactical", "RaiderCaught" if bFled else "RaiderSunk"), Do(CountRaiders))


def HasFled(sRaider):
    """He is back if his cloak has failed."""
    return sRaider in g_lFled


def CountRaiders(kAction):
    """Whom the captain has still to beat. Those who have not come yet are announced when they do."""
    global g_iLeft
    if GetMission():
        lRaiders = (App.ShipClass_GetObject(None, sRaider) for sRaider in GetMission().GetEnemyGroup().GetNameTuple())
        iLeft = sum(not kRaider.IsDying() and not IsFleeing(kRaider) for kRaider in lRaiders if kRaider)
        if iLeft != g_iLeft and iLeft in COUNTS:    # one who flees and is caught is counted twice
            PlayScene(Report("Tactical", COUNTS[iLeft]))
        g_iLeft = iLeft


def IsFleeing(kRaider):
    kCloak = kRaider.GetCloakingSubsystem()
    return kCloak and kCloak.IsTryingToCloak()


def StartMusic(kAction, sPiece):
    App.g_kMusicManager.StartMusic(sPiece)


def PlayFanfare(kAction, sPiece):
    App.g_kMusicManager.PlayFanfare(sPiece)


def StartCutscene(kAction, fTime, bFliesOn=False):
    """The player has no keys to close a station's menu, or to turn away from where his last target was. His ship stops, unless she
    flies on until a step GiveBackShip, when he finds everything as it was. The step waits while another scene has a cutscene."""
    global g_sChosenMode, g_iCutscene
    iScene = Speech.FindScene(kAction)
    bHasOther = g_iCutscene != iScene and App.RKAction_Cast(App.RKObject_GetRKObjectPtr(g_iCutscene))
    if bHasOther and (App.TopWindow_GetTopWindow().IsCutsceneMode() or Steering.g_bFliesOn):
        Later.Call(CHECK_TIME, StartNextCutscene, kAction.GetObjID(), fTime, bFliesOn)
        return 1
    g_iCutscene = iScene
    Steering.FlyOn(bFliesOn)
    Bridge.Officers.Dismiss()
    g_sChosenMode = None
    if Camera.GetView() == Camera.SPACE and not bFliesOn:
        Camera.EndStandIn(Camera.SPACE)
        g_sChosenMode = Camera.GetMode()
        Camera.SetMode(Camera.DEFAULT_MODES[Camera.SPACE])
    App.TopWindow_GetTopWindow().StartCutscene(fTime)
    PlaceSubtitles(App.SubtitleWindow.SM_CINEMATIC)     # on the lower bar


def StartNextCutscene(kAction, iStep, fTime, bFliesOn):
    """Ends the step that has waited, unless its scene is over."""
    kStep = App.RKAction_Cast(App.RKObject_GetRKObjectPtr(iStep))
    if kStep and not StartCutscene(kStep, fTime, bFliesOn):
        kStep.Completed()


def EndCutscene(kAction, fTime):
    kTop = App.TopWindow_GetTopWindow()
    kTop.EndCutscene(fTime)
    if g_sChosenMode:
        Camera.SetModeOf(Camera.SPACE, g_sChosenMode)
    if not kTop.FindMainWindow(App.MWT_CINEMATIC).IsWindowActive():
        PlaceSubtitles(App.SubtitleWindow.SM_END_CINEMATIC)
        PlaceSubtitles(App.SubtitleWindow.SM_TACTICAL if kTop.IsTacticalVisible() else App.SubtitleWindow.SM_NONKAVEN)


def GiveBackShip(kAction):
    Steering.FlyOn(False)


def PlaceSubtitles(eMode):
    App.SubtitleWindow_Cast(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_SUBTITLE)).SetPositionForMode(eMode)


def FadeOut(kAction, fTime):
    App.TopWindow_GetTopWindow().FadeOut(fTime)


def FadeIn(kAction, fTime):
    App.TopWindow_GetTopWindow().FadeIn(fTime)
