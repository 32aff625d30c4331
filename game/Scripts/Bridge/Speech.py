"""Who speaks when, so that nobody talks over anybody else. Every line of the crew, of callers and of missions takes its turn here.

When it is silent, the most urgent of the waiting lines begins, and among equals the oldest. A scene of a mission is not interrupted: the
crew wait until it is over. What would come too late ends unspoken, and its scene goes on."""
import math

import App
import Later

REPORT = App.CSP_SPONTANEOUS + 1    # the priority of what the captain has asked to know
# Seconds for which a line waits. The player must hear the first kind; the others are answers and remarks.
PATIENCE = {App.CSP_MISSION_CRITICAL: math.inf, App.CSP_NORMAL: 6.0, App.CSP_SPONTANEOUS: 0.0, REPORT: math.inf}
CHECK_TIME = 0.05       # seconds between two looks whether it is silent

NonSerializedObjects = ("PATIENCE",)

g_iLine = App.NULL_ID   # the line whose turn it is
g_iScene = App.NULL_ID  # the mission's scene that has spoken last
g_lWaiting = []         # for each other one: its priority, since when it waits, and the IDs of the step that waits and of the line
g_iCheck = App.NULL_ID  # the next look


def Initialize():
    """For a new game, which gives the IDs of the last one to other actions."""
    global g_iLine, g_iScene, g_iCheck
    g_lWaiting.clear()
    g_iLine = g_iScene = g_iCheck = App.NULL_ID


def InTurn(kLine, ePriority=App.CSP_MISSION_CRITICAL, *tBefore):
    """Returns a step of a scene that says the line, a CharacterAction, when its turn has come. Other steps may come right before it."""
    kSpeech = App.RKSequence_Create()
    for kStep in (App.RKScriptAction_Create(__name__, "Wait", kLine.GetObjID(), ePriority), *tBefore, kLine):
        kSpeech.AppendAction(kStep)
    return kSpeech


def IsAnyoneSpeaking():
    """Or about to."""
    return IsTaken() or IsScenePlaying() or any(FindAction(iStep) for _, _, iStep, _ in g_lWaiting)


def IsTaken():
    """An officer finishes a report even if its scene is aborted, so the crew are asked, too."""
    return bool(FindAction(g_iLine) or App.CharacterClass_IsSomeoneSpeaking())


def IsScenePlaying():
    """Whether a mission has begun a scene and has more to say, for all that the crew know."""
    return bool(FindAction(g_iScene))


def GiveWay(kStep):
    """The step's scene waits for the captain or his ship, or makes a long pause, so the crew may speak until it goes on. But they
    do not talk over what a cutscene shows."""
    global g_iScene
    if g_iScene == FindScene(kStep) and not App.TopWindow_GetTopWindow().IsCutsceneMode():
        g_iScene = App.NULL_ID


def FindAction(iAction):
    return App.RKAction_Cast(App.RKObject_GetRKObjectPtr(iAction))


def FindScene(kAction):
    """The ID of the whole scene that the step belongs to."""
    while kAction.GetSequence():
        kAction = kAction.GetSequence()
    return kAction.GetObjID()


def Withdraw(iSpeech):
    """Takes back what InTurn has made, unless it has begun. Returns whether it was still waiting."""
    for _, _, iStep, _ in g_lWaiting:
        kStep = FindAction(iStep)
        if kStep and kStep.GetSequence().GetObjID() == iSpeech:
            kStep.GetSequence().Abort()
            return True
    return False


def Wait(kStep, iLine, ePriority):
    global g_iScene, g_iCheck
    if ePriority == App.CSP_MISSION_CRITICAL and not IsScenePlaying():
        g_iScene = FindScene(kStep)
    g_lWaiting.append((ePriority, App.g_kVeldanModule.GetGameTime(), kStep.GetObjID(), iLine))
    if not FindAction(g_iCheck):
        g_iCheck = Later.Call(CHECK_TIME, Check)
    return 1


def Check(kAction):
    global g_iLine, g_iCheck
    fNow = App.g_kVeldanModule.GetGameTime()
    for tWaiting in sorted(g_lWaiting):
        ePriority, fSince, iStep, iLine = tWaiting
        kStep = FindAction(iStep)
        if not kStep:   # its scene was aborted
            pass
        elif not IsTaken() and (ePriority == App.CSP_MISSION_CRITICAL or not IsScenePlaying()):
            g_iLine = iLine
            kStep.Completed()
        elif fNow < fSince + PATIENCE.get(ePriority, 0.0):
            continue
        else:
            kStep.GetSequence().Skip()
        g_lWaiting.remove(tWaiting)
    g_iCheck = Later.Call(CHECK_TIME, Check) if g_lWaiting else App.NULL_ID
