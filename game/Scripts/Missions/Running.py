"""The game that is running: its episode and mission, their texts, and the timers that end with them."""
import App
import UIHelpers

g_lMissionTimers = []       # IDs: timers that have fired for the last time are gone by themselves
g_lEpisodeTimers = []


def GetEpisode():
    kGame = App.Game_GetCurrentGame()
    return kGame and kGame.GetCurrentEpisode()


def GetMission():
    kEpisode = GetEpisode()
    return kEpisode and kEpisode.GetCurrentMission()


def GetTime():
    return App.g_kVeldanModule.GetGameTime()


def GetLine(sKey, sSpeaker=None):
    """A text of the present episode, behind the speaker's name if there is one."""
    sLine = GetEpisode().GetDatabase().GetString(sKey).GetCString()
    return "%s: %s" % (UIHelpers.GetText("Names", sSpeaker).GetCString(), sLine) if sSpeaker else sLine


# -- The mission log ----------------------------------------------------------------------------------------------------------

def AddToLog(kAction, sLine):
    if kLog := App.HXMissionLog_GetMissionLog():
        kLog.AddLine(App.RKString(sLine))


def ShowMissionLog():
    """The log releases the pause when the player closes it. In a cutscene he cannot."""
    kLog = App.HXMissionLog_GetMissionLog()
    if kLog and not kLog.IsVisible() and not App.TopWindow_GetTopWindow().IsCutsceneMode():
        App.g_kVeldanModule.Pause(1)
        App.TopWindow_GetTopWindow().MoveToFront(kLog)
        kLog.SetVisible()
        App.g_kSoundManager.PlaySound("UIMenuOpened")


# -- Timers -------------------------------------------------------------------------------------------------------------------

def CreateTimer(kReceiver, eType, fStart, fDelay = 0.0, fDuration = 0.0, bEpisode = 0):
    """Sends an event to the receiver: at the game time fStart, then every fDelay seconds for fDuration seconds (-1.0: for
    ever). The timer ends with the mission, or with the episode. Returns its ID."""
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


def DeleteAllMissionTimers():
    DeleteTimers(g_lMissionTimers)


def DeleteAllEpisodeTimers():
    DeleteTimers(g_lEpisodeTimers)


def DeleteTimers(lTimers):
    for iTimer in lTimers:
        App.g_kTimerManager.DeleteTimer(iTimer)
    del lTimers[:]
