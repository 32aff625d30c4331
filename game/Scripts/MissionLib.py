"""What all missions and episodes need."""
import App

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


# -- The view screen of the bridge --------------------------------------------------------------------------------------------

def IsViewscreenOn():
    return 0


def SetViewscreenOn():
    pass


def ResetViewscreen():
    pass
