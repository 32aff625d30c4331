"""What missions and episodes need, gathered from the modules that do it, and what the program asks for."""
import App
import Tactical.Interface.TacticalControlWindow
from Bridge.CallMenu import Ring
from CameraModes import Point
from Missions.Calls import PrepareRoom
from Missions.Drifting import HasStruck, HeaveTo, IsSafe, IsTimeShort, SendOnto, ShowTimeLeft, StopEngines, WatchDanger
from Missions.Goals import (AddGoal, CallBack, CompleteGoal, Decide, EndGame, EndMission, GetGoals, OpenGoal, Protect, SaveMidway,
                            WatchCourse)
from Missions.Marks import IsMarked, Mark
from Missions.Places import (AddNames, BuildRegion, LieInWait, Place, PlaceRock, PlaceShip, PlaceShipAt, PreLoadShip, SetStrength,
                             SlowDown, WatchAround)
from Missions.PlayerShip import (Berth, GetWarp, IsPlayerAway, IsPlayerFacing, IsPlayerHurt, IsPlayerIn, IsPlayerNear, PlacePlayer,
                                RefitPlayer, SetPlayerAI, WaitForEngines)
from Missions.Running import (AddToLog, CallEvery, CreateTimer, DeleteAllEpisodeTimers, DeleteAllMissionTimers, GetEpisode,
                              GetLine, GetMission, GetTime, ShowMissionLog)
from Missions.Scenes import (Do, EndCutscene, FadeIn, FadeOut, FollowShip, HasFled, Hear, Interlude, PlayFanfare, PlayScene, Report,
                             Say, Scene, ShowFlight, StartCutscene, StartMusic, StopScenes, Subtitle, Title, Together, WatchBridge,
                             WatchInside, WatchOutside, WatchShip)
from Missions.ViewScreen import IsViewscreenOn, ResetViewscreen, SetViewscreenOn

# Where missions keep their state for each other.
TEMP_MISSION_SAVE_FOLDER = "/data/MissionTemp/"
LOADING_TEXT_TIME = 1.5     # seconds


def SetLoadFromFileName(kGame, kEvent):
    """The player has agreed to leave the running game for a saved one."""
    App.g_kVeldanModule.SetLoadFromFileName(kEvent.GetCString())


def CancelLoad(kGame, kEvent):
    """The program calls this when the player stays in his game."""


def ShowLoadingText(kAction):
    """These three are steps of a warp that loads a mission."""
    kText = App.SubtitleAction_CreateC(Tactical.Interface.TacticalControlWindow.Text("Loading").GetCString())
    kText.SetDuration(LOADING_TEXT_TIME)
    kText.Play()


def ShowLargeLoadingScreen(kAction):
    App.TopWindow_GetTopWindow().FadeOut(0.0)


def HideLargeLoadingScreen(kAction):
    """Its step starts together with the one that shows the screen. The load comes a moment later."""
    Scene(LOADING_TEXT_TIME, Do(FadeIn, 1.0)).Play()
