"""The goals of a mission, and how it ends."""
import sys
import time

import App
import Camera
import MainMenu.Widgets
import Targeting
import UIHelpers
from AI import Fighter
from MainMenu import SavedGames
from Missions import Advice
from Missions.Marks import Mark, Unmark, UnmarkAll
from Missions.Places import LieInWait
from Missions.PlayerShip import CanPlayerMove, IsAwaited
from Missions.Running import AddToLog, GetEpisode, GetLine, GetMission
from Missions.Scenes import Do, FadeOut, PlayScene, Report, ShowSubtitles, StartCutscene, StopScenes, Subtitle, WatchShip

SOUND, FIT = 0.9, 0.4   # shares of her hull
ARRIVAL_TIME = 4.0  # seconds from a ship's entry into a region until it has slowed down there
SAVING_TIME = 15.0  # seconds of real time within which a saved game has been written
ERROR_TIME = 10.0   # seconds for which the player can read why a game could not be saved
MOST_RETURNS = 2    # to a game that may have been saved too late

NonSerializedObjects = ("g_tLastTry",)

g_lGoals = []       # the open ones, by their keys in the episode's database
g_dObjects = {}     # the names of the objects that each of them is about
g_bDecided = False  # the mission is won or lost, and its last scene plays
g_iOrders = 0       # how many the player has had in this mission; a long one counts twice
g_sStart = None     # the name of the game that was saved with the last orders that the player got on a sound ship or in peace
g_fStart = 0.0      # the real time of that, unless an earlier version has saved it
g_tLastTry = None, 0.0      # the same two of a game that was saved when she was too badly hurt to count on it
g_bReturning = False    # the mission ends because TryAgain loads the last game that was saved or loaded
g_dLossLines = {}   # by the IDs of the protected ships
g_sRegion = None    # in which the mission plays


def GetGoals():
    return tuple(g_lGoals)


def AddGoal(sKey, *tObjects):
    """Enters the goal in the first officer's menu and announces it with the line whose key ends in "Audio". The objects that it
    is about are marked."""
    global g_iOrders
    g_iOrders += 1
    g_lGoals.append(sKey)
    g_dObjects[sKey] = tObjects
    Mark(*tObjects)
    GetEpisode().RegisterGoal(sKey)
    PlayScene(Report("XO", sKey + "Audio"))
    kPlayer = App.Game_GetCurrentPlayer()
    bFit = kPlayer.GetHull().GetConditionPercentage() > SOUND or not Targeting.FindEnemies(kPlayer)
    if not g_sStart or bFit and CanPlayerMove():
        SaveStart()


def OpenGoal(kAction, sKey, *tObjects):
    AddGoal(sKey, *tObjects)


def SaveMidway():
    """So that whoever loses later need not carry out all of a long order again. With a ship that is badly hurt he may only lose again, so
    he has one more try, and then begins with the order."""
    global g_iOrders, g_tLastTry
    g_iOrders += 1
    if App.Game_GetCurrentPlayer().GetHull().GetConditionPercentage() > FIT and CanPlayerMove():
        SaveStart()
    else:
        g_tLastTry = Save()


def SaveStart():
    global g_sStart, g_fStart, g_tLastTry
    g_tLastTry = None, 0.0
    g_sStart, g_fStart = Save()


def Save():
    """For TryAgain, under the mission's title. Each order has a file of its own, or a game that is loaded later would go on with
    another's. Returns its name and the real time. If one save after the other fails, the player is told of the first."""
    sTitle = GetLine(sys.modules[GetMission().GetScript()].TITLE)
    sName = SavedGames.MakeName("%s part %d" % (sTitle, g_iOrders))
    SavedGames.Save(sName, None if App.g_kVeldanModule.GetSaveError() else TellError)
    return sName, time.time()


def TellError(sError):
    """Without a pause, since he may be in a fight."""
    sText = MainMenu.Widgets.Text(sError).GetCString()
    kSubtitle = App.SubtitleAction_CreateC(sText)
    kSubtitle.SetDuration(ERROR_TIME)
    kSubtitle.Play()
    AddToLog(None, sText)


def CompleteGoal(sKey):
    """Its marks go with it, unless another goal is about the same object. If the next order takes a moment, the mission marks at
    once what that will be about."""
    g_lGoals.remove(sKey)
    tObjects = g_dObjects.pop(sKey, ())
    Unmark(*(sObject for sObject in tObjects if not any(sObject in tOthers for tOthers in g_dObjects.values())))
    if kEpisode := GetEpisode():    # there is none while it ends
        kEpisode.RemoveGoal(sKey)


def CloseAllGoals():
    for sKey in GetGoals():
        CompleteGoal(sKey)


# -- The end of a mission -----------------------------------------------------------------------------------------------------

def Protect(kMission, kShip, sKey):
    """The mission is lost, with that line, when the ship dies. If she is the player's, he is also told what he can do better; otherwise he
    sees her end, unless he is in another region."""
    g_dLossLines[kShip.GetObjID()] = sKey
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_OBJECT_EXPLODING, kMission, __name__ + ".ProtectedShipDied", kShip)


def ProtectedShipDied(kMission, kEvent):
    if g_bDecided or not GetEpisode():  # there is none while the game ends
        return
    kShip, kPlayer = kEvent.GetDestination(), App.Game_GetCurrentPlayer()
    tView, tAdvice = (), ()
    if Camera.IsPlayer(kShip):
        tAdvice = (Subtitle(Advice.Choose(kShip), 6.0),)
    elif kLost := App.ShipClass_GetObjectByID(kPlayer.GetContainingSet(), kShip.GetObjID()):
        tView = Do(StartCutscene, 0.5, True), Do(WatchShip, kLost.GetName())
    Decide(*tView,
           3.0, Do(ShowSubtitles),      # the player's death hides them
           Subtitle(g_dLossLines[kShip.GetObjID()], 4.0),
           *tAdvice,
           Do(FadeOut, 2.0),
           2.5, Do(TryAgain),
           0.5, Do(GiveUp))


def Decide(*tLastScene):
    """Closes all goals and plays the scene in place of any other."""
    global g_bDecided
    g_bDecided = True
    CloseAllGoals()
    StopScenes()
    PlayScene(*tLastScene)


def EndMission():
    """For each mission's Terminate. Whoever loses the next one before its first orders returns to the last orders of this one."""
    global g_bDecided, g_iOrders, g_sStart, g_fStart, g_tLastTry, g_bReturning
    if not g_bReturning:
        SavedGames.g_iReturns = 0
    g_bDecided, g_iOrders, g_tLastTry, g_bReturning = False, 0, (None, 0.0), False
    if not GetEpisode():    # the game ends
        g_sStart, g_fStart = None, 0.0
    CloseAllGoals()
    UnmarkAll()
    g_dLossLines.clear()
    StopScenes()


def TryAgain(kAction):
    """Returns to the last orders that could be followed. The file may be gone, or another game's, which has had the same orders
    since. Then this returns to the last game that was saved or loaded, but not for ever, and not if that save has failed."""
    global g_bReturning
    kModule = App.g_kVeldanModule
    for sStart, fTime in (g_tLastTry, (g_sStart, g_fStart)):
        if fTime and abs(SavedGames.GetWriteTime(sStart) - fTime) < SAVING_TIME:
            return SavedGames.Load(sStart)
    if g_sStart and SavedGames.g_iReturns < MOST_RETURNS and not kModule.GetSaveError():
        g_bReturning = True
        SavedGames.g_iReturns += 1
        kModule.SetLoadFromFileName(None)


def GiveUp(kAction):
    """The scene only goes on to this if no game was loaded. Returns to the main menu when the player has read why."""
    if MainMenu.Widgets.GetDialog().IsVisible():
        PlayScene(0.5, Do(GiveUp))
    else:
        EndGame(kAction)


def EndGame(kAction):
    """Returns to the main menu."""
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_QUIT, App.Game_GetCurrentGame(), True))


# -- The way to other regions -------------------------------------------------------------------------------------------------

def WatchCourse(kMission, kRegion):
    """Tells the player who warps anywhere else that nothing is to be done there, also while orders wait for him."""
    global g_sRegion
    g_sRegion = kRegion.GetSetName()
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_ENTERED_SET, kMission, __name__ + ".PlayerEnteredSet",
                                                      App.Game_GetCurrentPlayer())


def PlayerEnteredSet(kMission, kEvent):
    kSet = App.Game_GetCurrentPlayer().GetContainingSet()
    if (GetGoals() or IsAwaited()) and kSet.GetRegionModule() and kSet.GetName() != g_sRegion:
        PlayScene(ARRIVAL_TIME, Report("XO", "NothingHere"))


def CallBack(sGoal, dHideouts, lHidden):
    """While the captain is away from the fight of that goal, those who have left their hideouts return there: otherwise they would all be
    waiting for him together. By their names, dHideouts has the places of all, and lHidden lists those who are there."""
    if sGoal in g_lGoals:
        for sRaider, tPlace in dHideouts.items():
            if sRaider not in lHidden and not Fighter.IsBeaten(sRaider):
                LieInWait(App.ShipClass_GetObject(None, sRaider), tPlace)
                lHidden.append(sRaider)
