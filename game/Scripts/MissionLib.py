"""What all missions and episodes need."""
import math
import sys

import App
import Bridge.Officers
import Camera
from CameraModes import Point
import LoadBridge
import loadspacehelper
import MainMenu.SavedGames
import UIHelpers
from ships import Asteroid
import Tactical.Interface.TacticalControlWindow

# Where missions keep their state for each other.
TEMP_MISSION_SAVE_FOLDER = "/data/MissionTemp/"
LOADING_TEXT_TIME = 1.5     # seconds
ARRIVAL_TIME = 4.0          # seconds from a ship's entry into a region until it has slowed down there
WRECKAGE = 0.01             # what is left of the last part of a system of the player's ship
FIELD_OF_VIEW = math.cos(math.radians(40.0))    # what lies farther from the bow is out of the picture

g_lMissionTimers = []       # IDs: timers that have fired for the last time are gone by themselves
g_lEpisodeTimers = []


def CreateTimer(kReceiver, eType, fStart, fDelay = 0.0, fDuration = 0.0, bEpisode = 0):
    """Sends an event to the receiver: at the game time fStart, then every fDelay seconds for fDuration seconds (-1.0: for
    ever). The timer ends with the mission, or with the episode, and its ID is answered."""
    kTimer = App.RKTimer_Create()
    kTimer.SetTimerStart(fStart)
    kTimer.SetDelay(fDelay)
    kTimer.SetDuration(fDuration)
    kTimer.SetEvent(UIHelpers.CreateEvent(eType, kReceiver))
    App.g_kTimerManager.AddTimer(kTimer)
    (g_lEpisodeTimers if bEpisode else g_lMissionTimers).append(kTimer.GetObjID())
    return kTimer.GetObjID()


def CallEvery(kMission, fSeconds, sFunction):
    """Calls the handler "module.function" of the mission at that interval, until the mission ends."""
    eType = App.Mission_GetNextEventType()
    kMission.AddPythonFuncHandlerForInstance(eType, sFunction)
    CreateTimer(kMission, eType, GetTime() + fSeconds, fSeconds, -1.0)


def GetTime():
    return App.g_kVeldanModule.GetGameTime()


def DeleteAllMissionTimers():
    DeleteTimers(g_lMissionTimers)


def DeleteAllEpisodeTimers():
    DeleteTimers(g_lEpisodeTimers)


def DeleteTimers(lTimers):
    for iTimer in lTimers:
        App.g_kTimerManager.DeleteTimer(iTimer)
    del lTimers[:]


# -- What the program asks for ------------------------------------------------------------------------------------------------

def SetLoadFromFileName(kGame, kEvent):
    """The player has agreed to leave the running game for a saved one."""
    App.g_kVeldanModule.SetLoadFromFileName(kEvent.GetCString())


def CancelLoad(kGame, kEvent):
    """The load page has disabled its buttons; choosing the file again enables them."""
    import MainMenu.mainmenu
    kDialog = App.HXLoadDialog_Cast(MainMenu.mainmenu.GetPage())
    if kDialog:
        kDialog.GetFileMenu().SendActivationEvent()


def ShowMissionLog():
    """The log releases the pause when the player closes it."""
    kLog = App.HXMissionLog_GetMissionLog()
    if kLog and not kLog.IsVisible():
        App.g_kVeldanModule.Pause(1)
        App.TopWindow_GetTopWindow().MoveToFront(kLog)
        kLog.SetVisible()


g_tPlayerAI = None          # the station that gave the player's ship its AI, and that AI's ID


def SetPlayerAI(sStation, kAI):
    """A station of the bridge takes over the player's ship."""
    global g_tPlayerAI
    if kPlayer := App.Game_GetCurrentPlayer():
        g_tPlayerAI = (sStation, kAI.GetID())
        kPlayer.SetAI(kAI, 0)


def ClearPlayerAI(sStation):
    """The player takes the ship back from that station. She goes straight on: by herself she would stop when an AI leaves her, but
    only after the order that has ended it. An AI that a mission has given her stays."""
    kPlayer = App.Game_GetCurrentPlayer()
    kAI = kPlayer and kPlayer.GetAI()
    if kAI and g_tPlayerAI == (sStation, kAI.GetID()):
        kPlayer.IncrementAIDoneIgnore()
        kPlayer.ClearAI()
        kPlayer.SetTargetAngularVelocityDirect(App.NiPoint3(0.0, 0.0, 0.0))


def ShowLoadingText(kAction):
    """These three are steps of a warp that loads a mission."""
    kText = App.SubtitleAction_CreateC(Tactical.Interface.TacticalControlWindow.Text("Loading").GetCString())
    kText.SetDuration(LOADING_TEXT_TIME)
    kText.Play()


def ShowLargeLoadingScreen(kAction):
    App.TopWindow_GetTopWindow().FadeOut(0.0)


def HideLargeLoadingScreen(kAction):
    """Its step starts together with the one that shows the screen. The load comes a moment later."""
    kReturn = App.RKSequence_Create()
    kReturn.AddAction(Action("FadeIn", 1.0), None, LOADING_TEXT_TIME)
    kReturn.Play()


# -- The view screen of the bridge --------------------------------------------------------------------------------------------

def IsViewscreenOn():
    kScreen = LoadBridge.GetViewScreen()
    return bool(kScreen and kScreen.IsOn())


def SetViewscreenOn():
    """After a load. The screen knows its camera, but not its textures."""
    if kScreen := LoadBridge.GetViewScreen():
        LoadBridge.ResetScreenTextures(kScreen)
        kScreen.SetIsOn(1)


def ResetViewscreen():
    """Takes the static away. A screen that is on goes back to the view of space."""
    if kScreen := LoadBridge.GetViewScreen():
        LoadBridge.ResetScreenTextures(kScreen)
        if kScreen.IsOn():
            kScreen.LookTowardsSpace()


# -- Regions and what lies in them ------------------------------------------------------------------------------------------------

def PreLoadShip(sClass):
    """Asks for the model, which is then read in slices before the mission starts."""
    loadspacehelper.ClassModule(sClass).PreLoadModel()


def BuildRegion(kRegion):
    """Builds the set anew from its module."""
    kRegion.Initialize()
    return kRegion.GetSet()


def Place(kObject, tPlace, tForward):
    """Moves an object or a camera to a place; tForward is where its bow points."""
    kForward = Point(tForward)
    kForward.Unitize()
    kUp = Point((0.0, 0.0, 1.0)).GetPerpendicularComponent(kForward)
    kUp.Unitize()
    kObject.SetTranslateXYZ(*tPlace)
    kObject.AlignToVectors(kForward, kUp)


def PlaceShip(kSet, sClass, sName, tPlace, tForward=(0.0, 1.0, 0.0)):
    """Builds a ship in the set and returns it, or None when it cannot be built. In a match the host builds it for
    everybody, and clients get None."""
    if loadspacehelper.IsInMatch() and not App.g_kVeldanModule.IsHost():
        return None
    kShip = loadspacehelper.CreateShip(sClass, kSet, sName)
    if kShip:
        Place(kShip, tPlace, tForward)
        kShip.UpdateNodeOnly()
    return kShip


def PlaceShipAt(kSet, sClass, sName, sPlacement):
    """The same, on a placement of the set."""
    kShip = loadspacehelper.CreateShip(sClass, kSet, sName)
    if kShip:
        kShip.PlaceObjectByName(sPlacement)
        kShip.UpdateNodeOnly()
    return kShip


def PlaceRock(kSet, sName, iShape, tPlace, fSize):
    """A rock of one of a few shapes, about fSize across. It cannot be targeted."""
    kRock = loadspacehelper.CreateShip("Asteroid", kSet, sName, sModel=Asteroid.GetModel(iShape))
    if kRock:
        kRock.SetTargetable(0)
        kRock.SetScale(fSize / Asteroid.SIZE)
        Place(kRock, tPlace, (tPlace[1], tPlace[2], tPlace[0]))    # any attitude will do
        kRock.UpdateNodeOnly()
    return kRock


def PlacePlayer(kSet, sPlacement):
    """Puts the player's ship on a placement, at rest, and shows her. She is built for the first mission only, and comes along
    to the others; the region that she leaves for it is deleted. If she is on a warp there, she arrives by herself."""
    kPlayer = App.Game_GetCurrentPlayer()
    if not kPlayer:
        kPlayer = loadspacehelper.CreateShip("Lampwright", kSet, "Candlewether")
        kPlayer.SetDestroyBrokenSystems(0)  # her sensors sit on a thin yoke, and a few bolts there would blind her for good
        kPlayer.AddPythonFuncHandlerForInstance(App.ET_SUBSYSTEM_DESTROYED, __name__ + ".SaveSubsystem")
        App.Game_GetCurrentGame().SetPlayer(kPlayer)
    kWarp = GetWarp(kPlayer)
    if not kWarp or kWarp.GetDestination() != kSet.GetRegionModule():
        Berth(kPlayer, kSet, sPlacement)
    bOnBridge = LoadBridge.GetSet() and not App.TopWindow_GetTopWindow().IsTacticalVisible()
    App.g_kSetManager.MakeRenderedSet(LoadBridge.SET if bOnBridge else kPlayer.GetContainingSet().GetName())
    Camera.Cut()
    return kPlayer


def SaveSubsystem(kPlayer, kEvent):
    """The last part of a system can always be mended: without sensors, engines or weapons she could neither win nor lose."""
    kSubsystem = App.ShipSubsystem_Cast(kEvent.GetSource())
    kSystem = kSubsystem.GetParentSubsystem()
    tParts = kSystem.GetChildSubsystems() if kSystem else ()
    if not kSubsystem.IsCritical() and not any(kPart.GetCondition() > 0.0 for kPart in tParts):
        kSubsystem.SetConditionPercentage(WRECKAGE)
    kPlayer.CallNextHandler(kEvent)


def GetWarp(kShip):
    kEngines = kShip.GetWarpEngineSubsystem()
    return kEngines and kEngines.GetWarpSequence()


def Berth(kPlayer, kSet, sPlacement):
    if not App.ShipClass_GetObjectByID(kSet, kPlayer.GetObjID()):
        kLeft = kPlayer.GetContainingSet()
        kSet.AddObjectToSet(kPlayer, kPlayer.GetName())
        Camera.FollowPlayer()
        if kLeft and kLeft.GetRegionModule():
            App.g_kSetManager.DeleteSet(kLeft.GetName())
    kPlayer.StopInSystemWarp()
    kPlayer.CompleteStop()
    kPlayer.SetVelocity(App.NiPoint3(0.0, 0.0, 0.0))
    kPlayer.SetAngularVelocity(App.NiPoint3(0.0, 0.0, 0.0), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    kPlayer.PlaceObjectByName(sPlacement)
    kPlayer.UpdateNodeOnly()


def Refit(kShip):
    """Repairs everything and fills the magazine, as a harbour does."""
    kShip.RemoveVisibleDamage()
    for kSubsystem in loadspacehelper.AllSubsystems(kShip.GetSubsystems()):
        kSubsystem.SetConditionPercentage(1.0)
    if kTorpedoes := kShip.GetTorpedoSystem():
        for iType in range(kTorpedoes.GetNumAmmoTypes()):
            kTorpedoes.FillAmmoType(iType)


def IsPlayerIn(kRegion):
    """False while she warps."""
    kPlayer = App.Game_GetCurrentPlayer()
    kSet = kPlayer and kPlayer.GetContainingSet()
    return bool(kSet and kSet.GetName() == kRegion.GetSetName() and not GetWarp(kPlayer))


def IsPlayerNear(sObject, fDistance):
    """False while the object is not in the player's set."""
    kPlayer = App.Game_GetCurrentPlayer()
    kSet = kPlayer and kPlayer.GetContainingSet()
    kObject = kSet and App.ObjectClass_GetObject(kSet, sObject)
    if not kObject:
        return False
    kOffset = kObject.GetWorldLocation()
    kOffset.Subtract(kPlayer.GetWorldLocation())
    return kOffset.Length() <= fDistance


def IsPlayerFacing(kObject):
    """Whether the captain sees it from the bridge and from behind her ship."""
    kPlayer = App.Game_GetCurrentPlayer()
    kBearing = kObject.GetWorldLocation()
    kBearing.Subtract(kPlayer.GetWorldLocation())
    kBearing.Unitize()
    return kPlayer.GetWorldForwardRK().Dot(kBearing) > FIELD_OF_VIEW


def AddNames(kGroup, *tNames):
    for sName in tNames:
        kGroup.AddName(sName)
    return kGroup


def SlowDown(*tObjects):
    """Called twice a second, it brings a buoy to rest that the player has rammed, or it would fly out of his reach."""
    for sObject in tObjects:
        if kBuoy := App.ShipClass_GetObject(None, sObject):
            kVelocity = kBuoy.GetVelocityRK()
            kVelocity.Scale(0.95)
            kBuoy.SetVelocity(App.NiPoint3(kVelocity.x, kVelocity.y, kVelocity.z))


def WatchAround(kObject, fRadius, kVisitor, eType, kReceiver):
    """Sends an event of that type to the receiver while the visitor is so near to the object. The check goes with it."""
    kCheck = App.ProximityCheck_Create(eType, kReceiver)
    kCheck.SetRadius(fRadius)
    kCheck.AddObjectToCheckList(kVisitor, App.ProximityCheck.TT_INSIDE)
    kObject.AttachObject(kCheck)
    kObject.GetContainingSet().GetProximityManager().AddObject(kCheck)
    return kCheck


# -- Goals, and the end of a mission ------------------------------------------------------------------------------------------

READING_SPEED = 16.0    # characters a second

g_lGoals = []       # the open ones, by their keys in the episode's database
g_dMarked = {}      # the usual names of the objects that are marked as goals, by their own
g_bDecided = False  # the mission is won or lost, and its last scene plays
g_sStart = None     # the name of the game that was saved when the player had his first orders
g_dLossLines = {}   # by the IDs of the protected ships


def GetEpisode():
    kGame = App.Game_GetCurrentGame()
    return kGame and kGame.GetCurrentEpisode()


def GetMission():
    kEpisode = GetEpisode()
    return kEpisode and kEpisode.GetCurrentMission()


def GetGoals():
    return tuple(g_lGoals)


def AddGoal(kMission, sKey, *tObjects):
    """Enters the goal in the first officer's menu and announces it with the line whose key ends in "Audio". The objects that it
    is about are marked."""
    g_lGoals.append(sKey)
    Mark(*tObjects)
    GetEpisode().RegisterGoal(sKey)
    PlayScene(Report(kMission, "XO", sKey + "Audio"))
    if not g_sStart:
        SaveStart(kMission)


def SaveStart(kMission):
    """For TryAgain. The player finds it under the mission's title."""
    global g_sStart
    g_sStart = MainMenu.SavedGames.MakeName(GetLine(sys.modules[kMission.GetScript()].TITLE) + " start")
    App.g_kVeldanModule.SaveToFile(MainMenu.SavedGames.GetPath(g_sStart))


def CompleteGoal(sKey):
    """All marks go with it. If the next order takes a moment, the mission marks at once what that will be about."""
    g_lGoals.remove(sKey)
    Unmark(*g_dMarked)
    if kEpisode := GetEpisode():    # there is none while it ends
        kEpisode.RemoveGoal(sKey)


def CloseAllGoals():
    for sKey in GetGoals():
        CompleteGoal(sKey)


def Mark(*tObjects):
    """Wherever their names are shown, in the list of targets and on the map too, they now say that a goal is there."""
    for sObject in tObjects:
        kObject = App.ObjectClass_GetObject(None, sObject)
        if kObject and sObject not in g_dMarked:
            g_dMarked[sObject] = kObject.GetDisplayName().GetCString()
            kObject.SetDisplayName(GetLine("Goal") % g_dMarked[sObject])


def IsMarked(kObject):
    return kObject.GetName() in g_dMarked


def Unmark(*tObjects):
    for sObject in tObjects:
        sName = g_dMarked.pop(sObject, None)
        kObject = App.ObjectClass_GetObject(None, sObject)
        if kObject and sName:
            kObject.SetDisplayName(sName)


def Protect(kMission, kShip, sKey):
    """The mission is lost, with that line, when the ship dies."""
    g_dLossLines[kShip.GetObjID()] = sKey
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_OBJECT_EXPLODING, kMission, __name__ + ".ProtectedShipDied", kShip)


def ProtectedShipDied(kMission, kEvent):
    if g_bDecided:
        return
    kLoss = App.RKSequence_Create()
    kLoss.AppendAction(Action("ShowSubtitles"), 3.0)    # the player's death hides them
    kLoss.AppendAction(Subtitle(g_dLossLines[kEvent.GetDestination().GetObjID()], 4.0))
    kLoss.AppendAction(Action("FadeOut", 2.0))
    kLoss.AppendAction(Action("TryAgain"), 2.5)
    Decide(kLoss)


def Decide(kLastScene):
    """Closes all goals and plays the scene in place of any other."""
    global g_bDecided
    g_bDecided = True
    CloseAllGoals()
    StopScenes()
    PlayScene(kLastScene)


def EndMission():
    """For each mission's Terminate."""
    global g_bDecided, g_sStart
    g_bDecided, g_sStart = False, None
    CloseAllGoals()
    g_dLossLines.clear()
    StopScenes()


# -- The way to other regions -------------------------------------------------------------------------------------------------

g_sRegion = None    # in which the mission plays


def WatchCourse(kMission, kRegion):
    """Tells the player who warps anywhere else that nothing is to be done there."""
    global g_sRegion
    g_sRegion = kRegion.GetSetName()
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_ENTERED_SET, kMission, __name__ + ".PlayerEnteredSet",
                                                      App.Game_GetCurrentPlayer())


def PlayerEnteredSet(kMission, kEvent):
    kSet = App.Game_GetCurrentPlayer().GetContainingSet()
    if GetGoals() and kSet.GetRegionModule() and kSet.GetName() != g_sRegion:
        kScene = App.RKSequence_Create()
        kScene.AppendAction(Report(kMission, "XO", "NothingHere"), ARRIVAL_TIME)
        PlayScene(kScene)


# -- Scenes, which end with their mission -------------------------------------------------------------------------------------------

g_lScenes = [] # IDs


def PlayScene(kSequence):
    g_lScenes.append(kSequence.GetObjID())
    kSequence.Play()


def StopScenes():
    """A scene that went on after its mission would bring back the mission's modules."""
    for iScene in g_lScenes:
        kScene = App.RKAction_Cast(App.RKObject_GetRKObjectPtr(iScene))
        if kScene:
            kScene.Abort()
    del g_lScenes[:]


# -- Steps of a scene ---------------------------------------------------------------------------------------------------------------

def Action(sFunction, *tArguments):
    """A step that calls one of the functions below."""
    return App.RKScriptAction_Create(__name__, sFunction, *tArguments)


def GetLine(sKey, sSpeaker=None):
    """A text of the present episode, behind the speaker's name if there is one."""
    sLine = GetEpisode().GetDatabase().GetString(sKey).GetCString()
    return "%s: %s" % (UIHelpers.GetText("Names", sSpeaker).GetCString(), sLine) if sSpeaker else sLine


def Subtitle(sKey, fSeconds=None, sSpeaker=None):
    """A line of the present episode, for a moment longer than so many seconds or than it takes to read."""
    kAction = App.SubtitleAction_CreateC(GetLine(sKey, sSpeaker))
    kAction.SetDuration(fSeconds or len(GetLine(sKey)) / READING_SPEED)
    kAction.SetSkippable(1)
    return kAction


def Say(kOwner, sKey, fSeconds=None, sSpeaker=None):
    """The same, spoken by a voice from outside. The sound goes with its owner, a mission or an episode. With a speaker, a key of
    Names.rkl, the line also goes into the log."""
    kOwner.LoadDatabaseSound(GetEpisode().GetDatabase(), sKey)
    kVoice = App.RKSoundAction_Create(sKey, App.RKSAF_DEFAULTS | App.RKSAF_VOICE)
    kVoice.SetSkippable(1)
    kLine = App.RKSequence_Create()
    kLine.AddAction(kVoice)
    kLine.AddAction(Subtitle(sKey, fSeconds, sSpeaker))
    if sSpeaker:
        kLine.AddAction(Action("AddToLog", GetLine(sKey, sSpeaker)))
    return kLine


def Report(kOwner, sOfficer, sKey, fSeconds=None):
    """An officer turns to the captain and says the line, which also goes into the log. Without a bridge it is only heard."""
    kOfficer = Bridge.Officers.Get(sOfficer)
    if not kOfficer:
        return Say(kOwner, sKey, fSeconds)
    return App.CharacterAction_Create(kOfficer, App.CharacterAction.AT_SAY_LINE, sKey, "Captain", 1, GetEpisode().GetDatabase(),
                                      App.CSP_MISSION_CRITICAL)


def Title(sTitle, sText, fSeconds=6.0):
    """Two lines of the present episode on the upper bar of a cutscene, the first in large letters."""
    kWindow = App.RKPane_Cast(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_SUBTITLE))
    kTitle = App.RKSequence_Create()
    for sKey, fTop, iSize in ((sTitle, 0.025, 30), (sText, 0.1, 15)):
        kLine = App.RKCreditAction_Create(App.RKString(GetLine(sKey)), kWindow, 0.5, fTop, fSeconds, 1.0, 1.0, iSize)
        kLine.SetUseRealTime(0)
        kLine.SetSkippable(1)
        kTitle.AddAction(kLine)
    return kTitle


def AddToLog(kAction, sLine):
    if kLog := App.HXMissionLog_GetMissionLog():
        kLog.AddLine(App.RKString(sLine))


def OpenGoal(kAction, sKey, *tObjects):
    AddGoal(GetMission(), sKey, *tObjects)


def RefitPlayer(kAction):
    if kPlayer := App.Game_GetCurrentPlayer():
        Refit(kPlayer)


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


def TryAgain(kAction):
    """Returns to the beginning of the mission, or to the main menu if that was not saved."""
    if g_sStart and MainMenu.SavedGames.GetWriteTime(g_sStart):
        App.g_kVeldanModule.SetLoadFromFileName(MainMenu.SavedGames.GetPath(g_sStart))
    else:
        EndGame(kAction)


def EndGame(kAction):
    """Returns to the main menu."""
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_QUIT, App.Game_GetCurrentGame(), True))
