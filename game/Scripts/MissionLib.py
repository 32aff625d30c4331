"""What all missions and episodes need."""
import App
import Camera
import loadspacehelper

# Where missions keep their state for each other.
TEMP_MISSION_SAVE_FOLDER = "/data/MissionTemp/"

g_lMissionTimers = []       # IDs: timers that have fired for the last time are gone by themselves
g_lEpisodeTimers = []


def CreateTimer(kReceiver, eType, fStart, fDelay = 0.0, fDuration = 0.0, bEpisode = 0):
    """Sends an event to the receiver: at the game time fStart, then every fDelay seconds for fDuration seconds (-1.0: for
    ever). The timer ends with the mission, or with the episode, and its ID is answered."""
    kEvent = App.RKEvent_Create()
    kEvent.SetEventType(eType)
    kEvent.SetDestination(kReceiver)
    kTimer = App.RKTimer_Create()
    kTimer.SetTimerStart(fStart)
    kTimer.SetDelay(fDelay)
    kTimer.SetDuration(fDuration)
    kTimer.SetEvent(kEvent)
    App.g_kTimerManager.AddTimer(kTimer)
    (g_lEpisodeTimers if bEpisode else g_lMissionTimers).append(kTimer.GetObjID())
    return kTimer.GetObjID()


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


# -- The view screen of the bridge --------------------------------------------------------------------------------------------

def IsViewscreenOn():
    return 0


def SetViewscreenOn():
    pass


def ResetViewscreen():
    pass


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
    kForward, kUp = App.RKPoint3(), App.RKPoint3()
    kForward.SetXYZ(*tForward)
    kForward.Unitize()
    kUp.SetXYZ(0.0, 0.0, 1.0)
    kUp = kUp.GetPerpendicularComponent(kForward)
    kUp.Unitize()
    kObject.SetTranslateXYZ(*tPlace)
    kObject.AlignToVectors(kForward, kUp)


def PlaceShip(kSet, sClass, sName, tPlace, tForward=(0.0, 1.0, 0.0)):
    """Builds a ship in the set and returns it, or None when it cannot be built."""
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


def PlacePlayer(kSet, sPlacement):
    """Puts the player's ship on a placement, at rest, and shows the set. She is built for the first mission only, and comes
    along to the others."""
    kPlayer = App.Game_GetCurrentPlayer()
    if not kPlayer:
        kPlayer = loadspacehelper.CreateShip("Lampwright", kSet, "Candlewether")
        App.Game_GetCurrentGame().SetPlayer(kPlayer)
    if not App.ShipClass_GetObjectByID(kSet, kPlayer.GetObjID()):     # she has warped to another region
        kSet.AddObjectToSet(kPlayer, kPlayer.GetName())
    kPlayer.StopInSystemWarp()
    kPlayer.CompleteStop()
    kPlayer.SetVelocity(App.NiPoint3(0.0, 0.0, 0.0))
    kPlayer.SetAngularVelocity(App.NiPoint3(0.0, 0.0, 0.0), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    kPlayer.PlaceObjectByName(sPlacement)
    kPlayer.UpdateNodeOnly()
    App.g_kSetManager.MakeRenderedSet(kSet.GetName())
    Camera.Cut()
    return kPlayer


def WatchAround(kObject, fRadius, kVisitor, eType, kReceiver):
    """Sends an event of that type to the receiver while the visitor is so near to the object. The check goes with it."""
    kCheck = App.ProximityCheck_Create(eType, kReceiver)
    kCheck.SetRadius(fRadius)
    kCheck.AddObjectToCheckList(kVisitor, App.ProximityCheck.TT_INSIDE)
    kObject.AttachObject(kCheck)
    kObject.GetContainingSet().GetProximityManager().AddObject(kCheck)
    return kCheck


# -- Scenes, which end with their mission -------------------------------------------------------------------------------------------

g_lScenes = [] # IDs


def PlayScene(kSequence):
    g_lScenes.append(kSequence.GetObjID())
    kSequence.Play()


def StopScenes():
    """For each mission's Terminate: a scene that went on would bring back the modules of its mission."""
    for iScene in g_lScenes:
        kScene = App.RKAction_Cast(App.RKObject_GetRKObjectPtr(iScene))
        if kScene:
            kScene.Abort()
    del g_lScenes[:]


# -- Steps of a scene ---------------------------------------------------------------------------------------------------------------

def Action(sFunction, *tArguments):
    """A step that calls one of the functions below."""
    return App.RKScriptAction_Create(__name__, sFunction, *tArguments)


def Subtitle(sKey, fSeconds):
    """A line of the present episode, for a moment longer than so many seconds."""
    kTexts = App.Game_GetCurrentGame().GetCurrentEpisode().GetDatabase()
    kAction = App.SubtitleAction_Create(kTexts, sKey)
    kAction.SetDuration(fSeconds)
    return kAction


def Say(kOwner, sKey, fSeconds):
    """The same, and spoken. The sound goes with its owner, a mission or an episode."""
    kOwner.LoadDatabaseSound(App.Game_GetCurrentGame().GetCurrentEpisode().GetDatabase(), sKey)
    kLine = App.RKSequence_Create()
    kLine.AddAction(App.RKSoundAction_Create(sKey, App.RKSAF_DEFAULTS | App.RKSAF_VOICE))
    kLine.AddAction(Subtitle(sKey, fSeconds))
    return kLine


def PlayFanfare(kAction, sPiece):
    App.g_kMusicManager.PlayFanfare(sPiece)


def StartCutscene(kAction, fTime):
    App.TopWindow_GetTopWindow().StartCutscene(fTime)


def EndCutscene(kAction, fTime):
    App.TopWindow_GetTopWindow().EndCutscene(fTime)


def FadeOut(kAction, fTime):
    App.TopWindow_GetTopWindow().FadeOut(fTime)


def FadeIn(kAction, fTime):
    App.TopWindow_GetTopWindow().FadeIn(fTime)


def LoadMission(kAction, sMission):
    """Plays by itself: the scene that asks for it ends with its mission."""
    App.LoadMissionAction_Create(sMission).Play()
