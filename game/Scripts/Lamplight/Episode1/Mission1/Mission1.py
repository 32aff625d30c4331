"""First Round: the Candlewether visits two lights, and then drives a Snuffer off the freighter Oatsheaf."""
import App
import MissionLib
import Oriswell1_P
import Systems.Oriswell.Oriswell1
import Systems.Quenchwater.Quenchwater1
from AI import Fighter
from Bridge import HelmMenu
from Bridge.CommanderMenu import StandDown
from Lamplight import Hints
from MissionLib import (Do, EndCutscene, FadeIn, FadeOut, OpenGoal, PlayFanfare, PlayScene, RefitPlayer, Report, Say, Scene,
                        StartCutscene, Title, Together, WatchInside, WatchOutside)

MODELS = ("Chandler", "Lampwright", "LaneLight", "Snuffer")
HARBOUR_MASTER = "Adda Thurlwick"
LIGHTS = {"Light 1": "First Light", "Light 2": "Second Light"}  # each with its placement
LIGHT_HEIGHT = 4.0          # above the placement, so that a ship can fly through that
BRIEFING_TIME = 12.0        # seconds that are left of it when the freighter passes the harbour
LOW_HULL = 0.6              # of the freighter, at which the harbour calls again
READING_DISTANCE = 20.0     # the helm leaves less to a target
NEXT_MISSION = "Lamplight.Episode1.Mission2.Mission2"     # in Quenchwater

g_lLightsLeft = list(LIGHTS)
g_tPrey = ()    # whom the raider attacks
g_bBeatenEarly = False  # the raider, before he could attack the freighter
g_bUrged = False


def PreLoadAssets(kMission):
    for sModel in MODELS:
        MissionLib.PreLoadShip(sModel)


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    Oriswell1_P.LoadPlacements(kSet.GetName())
    kPlayer = MissionLib.PlacePlayer(kSet, "Player Start")
    MissionLib.Protect(kMission, kPlayer, "CandlewetherLost")
    MissionLib.Protect(kMission, kSet.GetObject("Helmsreach"), "HelmsreachLost")
    SendOatsheaf(kMission, kSet, kSet.GetObject("Helmsreach"))
    SendSnuffer(kSet)
    PlaceLights(kSet)
    MissionLib.AddNames(kMission.GetFriendlyGroup(), kPlayer.GetName(), "Helmsreach", "Oatsheaf")
    MissionLib.AddNames(kMission.GetEnemyGroup(), "Snuffer 1")
    MissionLib.AddNames(kMission.GetNeutralGroup(), *LIGHTS)
    MissionLib.CallEvery(kMission, 0.5, __name__ + ".CheckGoals")
    MissionLib.WatchCourse(kMission, Systems.Oriswell.Oriswell1)
    Hints.Start(kMission)
    PlayScene(Briefing())


def Terminate(kMission):
    MissionLib.EndMission()


# -- The ships ----------------------------------------------------------------------------------------------------------------

def PlaceLights(kSet):
    for sLight, sPlacement in LIGHTS.items():
        kPoint = App.PlacementObject_GetObject(kSet, sPlacement).GetWorldLocation()
        MissionLib.PlaceShip(kSet, "LaneLight", sLight, (kPoint.x, kPoint.y, kPoint.z + LIGHT_HEIGHT)).SetHurtable(0)


def SendOatsheaf(kMission, kSet, kStation):
    """The freighter passes Helmsreach and follows her path out to the lane. The lookout reports her, and who follows her."""
    kFreighter = MissionLib.PlaceShipAt(kSet, "Chandler", "Oatsheaf", "Oatsheaf Start")
    kFreighter.SetVelocity(App.NiPoint3(-0.6, 0.0, 0.0))
    kAI = App.PlainAI_Create(kFreighter, "Leave")
    kAI.SetScriptModule("FollowWaypoints")
    kAI.GetScriptInstance().SetFirstWaypoint("Oatsheaf Harbour")
    kAI.GetScriptInstance().SetCloseEnough(5.0)
    kFreighter.SetAI(kAI)
    MissionLib.Protect(kMission, kFreighter, "OatsheafLost")
    eNear = App.Mission_GetNextEventType()
    kMission.AddPythonFuncHandlerForInstance(eNear, __name__ + ".OatsheafNear")
    MissionLib.WatchAround(kStation, 2.0, kFreighter, eNear, kMission)


def OatsheafNear(kMission, kEvent):
    """The captain gets his orders first."""
    App.ProximityCheck_Cast(kEvent.GetProximityCheck()).RemoveAndDelete()
    PlayScene(BRIEFING_TIME, Do(ReportOatsheaf))


def ReportOatsheaf(kAction):
    """Unless the captain has already dealt with her follower."""
    if not g_tPrey and not g_bBeatenEarly:
        PlayScene(Report("Science", "OatsheafPasses"))


def SendSnuffer(kSet):
    """A raider prowls around the freighter. It holds its fire until the round is done, and leaves the player alone until he
    fires at it."""
    kSnuffer = MissionLib.PlaceShipAt(kSet, "Snuffer", "Snuffer 1", "Snuffer Start")
    kSnuffer.SetAI(Fighter.CreatePatrol(kSnuffer, "Oatsheaf"))
    kSnuffer.AddPythonFuncHandlerForInstance(App.ET_WEAPON_HIT, __name__ + ".SnufferHit")


def SnufferHit(kSnuffer, kEvent):
    kSnuffer.CallNextHandler(kEvent)
    Raid("Oatsheaf", "Candlewether")


def Raid(*tPrey):
    """The raider is after the cargo, so it shoots at engines."""
    global g_tPrey
    kSnuffer = App.ShipClass_GetObject(None, "Snuffer 1")
    if set(tPrey) <= set(g_tPrey) or not kSnuffer:
        return
    if not g_tPrey:
        App.g_kMusicManager.StartMusic("Alarm")
    g_tPrey = tPrey
    kPrey = MissionLib.AddNames(App.ObjectGroup(), *tPrey)
    kSnuffer.SetAI(Fighter.CreateAI(kSnuffer, kPrey, sPost="Oatsheaf", tAimAt=(App.CT_IMPULSE_ENGINE_SUBSYSTEM,)))


# -- The goals ----------------------------------------------------------------------------------------------------------------

def CheckGoals(kMission, kEvent):
    MissionLib.SlowDown(*LIGHTS)
    if "QuenchwaterCourse" in MissionLib.GetGoals():
        if MissionLib.IsPlayerIn(Systems.Quenchwater.Quenchwater1):     # she had left before she got the order
            MissionLib.CompleteGoal("QuenchwaterCourse")
            App.LoadMissionAction_Create(NEXT_MISSION).Play()
    elif not MissionLib.IsPlayerIn(Systems.Oriswell.Oriswell1):
        return
    elif "LampRound" in MissionLib.GetGoals():
        CheckRaider()
        CheckLights()
    elif "OatsheafFree" in MissionLib.GetGoals():
        CheckRaid()


def CheckRaider():
    global g_bBeatenEarly
    if not g_bBeatenEarly and Fighter.IsBeaten("Snuffer 1"):
        g_bBeatenEarly = True
        App.g_kMusicManager.StartMusic("Watch")
        PlayScene(Relief())


def CheckLights():
    sRead = next(filter(CanBeRead, g_lLightsLeft), None)
    if not sRead:
        return
    g_lLightsLeft.remove(sRead)
    MissionLib.Unmark(sRead)
    if g_lLightsLeft:
        PlayScene(Report("Science", "FirstLightPassed"))
        return
    MissionLib.CompleteGoal("LampRound")
    if g_bBeatenEarly:
        Win()
    else:
        MissionLib.Mark("Snuffer 1")
        Raid("Oatsheaf")
        PlayScene(Call())


def CheckRaid():
    global g_bUrged
    kFreighter = App.ShipClass_GetObject(None, "Oatsheaf")
    if Fighter.IsBeaten("Snuffer 1"):
        MissionLib.CompleteGoal("OatsheafFree")
        Win()
    elif not g_bUrged and kFreighter and kFreighter.GetHull().GetConditionPercentage() < LOW_HULL:
        g_bUrged = True
        PlayScene(Say(HARBOUR_MASTER, "OatsheafHurt"))


def CanBeRead(sLight):
    return MissionLib.IsPlayerNear(sLight, READING_DISTANCE) and MissionLib.IsPlayerFacing(App.ShipClass_GetObject(None, sLight))


def Win():
    """A warp to Quenchwater now loads the next mission on the way."""
    App.g_kMusicManager.StartMusic("Watch")
    HelmMenu.SetMission(Systems.Quenchwater.Quenchwater1.__name__, NEXT_MISSION)
    if not g_bBeatenEarly:
        PlayScene(Relief(), Farewell())
    else:
        PlayScene(Farewell())


# -- The scenes ---------------------------------------------------------------------------------------------------------------

def Briefing():
    """The harbour master speaks, and the first officer answers."""
    return Scene(2.0, Do(StartCutscene, 1.0),
                 1.0, Say(HARBOUR_MASTER, "FirstRoundBriefing"),
                 Report("XO", "FirstRoundAnswer"),
                 Do(EndCutscene, 1.0),
                 1.0, Do(OpenGoal, "LampRound", *LIGHTS))


def Call():
    return Scene(Say(HARBOUR_MASTER, "OatsheafCall"),
                 Do(OpenGoal, "OatsheafFree"))


def Relief():
    return Scene(1.0, Report("Tactical", "SnufferBeaten"),
                 Do(StandDown))


def Farewell():
    """The harbour master has the ship mended, which takes a while, and sends her on."""
    return Scene(3.0, Do(StartCutscene, 1.0),
                 Do(WatchOutside, "Helmsreach", "Harbour View"),
                 Do(PlayFanfare, "Dawn"),
                 1.0, Together(Say(HARBOUR_MASTER, "FirstRoundDone"), Title("FirstRoundTitle", "FirstRoundResult")),
                 Do(FadeOut, 1.0),
                 2.0, Do(RefitPlayer),
                 Do(WatchOutside, "Helmsreach", "Viewpoint"),
                 Do(FadeIn, 1.0),
                 1.0, Say(HARBOUR_MASTER, "DarkLaneBriefing"),
                 Do(WatchInside),
                 Do(EndCutscene, 1.0),
                 1.0, Do(OpenGoal, "QuenchwaterCourse"))
