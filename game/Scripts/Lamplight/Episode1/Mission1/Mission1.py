"""First Round: the Candlewether visits two lights, and then drives a Snuffer off the freighter Oatsheaf."""
import App
import MissionLib
import Oriswell1_P
import Systems.Oriswell.Oriswell1
import Systems.Quenchwater.Quenchwater1
from AI import Fighter
from Bridge import HelmMenu
from Lamplight import Hints

TITLE = "FirstRoundTitle"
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
    MissionLib.PlayScene(Briefing(kMission))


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
    kScene = App.RKSequence_Create()
    kScene.AppendAction(App.RKScriptAction_Create(__name__, "ReportOatsheaf"), BRIEFING_TIME)
    MissionLib.PlayScene(kScene)


def ReportOatsheaf(kAction):
    """Unless the captain has already dealt with her follower."""
    if not g_tPrey and not g_bBeatenEarly:
        MissionLib.PlayScene(MissionLib.Report(MissionLib.GetMission(), "Science", "OatsheafPasses"))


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
        CheckRaider(kMission)
        CheckLights(kMission)
    elif "OatsheafFree" in MissionLib.GetGoals():
        CheckRaid(kMission)


def CheckRaider(kMission):
    global g_bBeatenEarly
    if not g_bBeatenEarly and Fighter.IsBeaten("Snuffer 1"):
        g_bBeatenEarly = True
        App.g_kMusicManager.StartMusic("Watch")
        MissionLib.PlayScene(Relief(kMission))


def CheckLights(kMission):
    sRead = next(filter(CanBeRead, g_lLightsLeft), None)
    if not sRead:
        return
    g_lLightsLeft.remove(sRead)
    MissionLib.Unmark(sRead)
    if g_lLightsLeft:
        MissionLib.PlayScene(MissionLib.Report(kMission, "Science", "FirstLightPassed"))
        return
    MissionLib.CompleteGoal("LampRound")
    if g_bBeatenEarly:
        Win(kMission)
    else:
        MissionLib.Mark("Snuffer 1")
        Raid("Oatsheaf")
        MissionLib.PlayScene(Call(kMission))


def CheckRaid(kMission):
    global g_bUrged
    kFreighter = App.ShipClass_GetObject(None, "Oatsheaf")
    if Fighter.IsBeaten("Snuffer 1"):
        MissionLib.CompleteGoal("OatsheafFree")
        Win(kMission)
    elif not g_bUrged and kFreighter and kFreighter.GetHull().GetConditionPercentage() < LOW_HULL:
        g_bUrged = True
        MissionLib.PlayScene(MissionLib.Say(kMission, "OatsheafHurt", sSpeaker=HARBOUR_MASTER))


def CanBeRead(sLight):
    return MissionLib.IsPlayerNear(sLight, READING_DISTANCE) and MissionLib.IsPlayerFacing(App.ShipClass_GetObject(None, sLight))


def Win(kMission):
    """A warp to Quenchwater now loads the next mission on the way."""
    App.g_kMusicManager.StartMusic("Watch")
    HelmMenu.SetMission(Systems.Quenchwater.Quenchwater1.__name__, NEXT_MISSION)
    MissionLib.PlayScene(Farewell(kMission))


# -- The scenes ---------------------------------------------------------------------------------------------------------------

def Briefing(kMission):
    """The harbour master speaks, and the first officer answers."""
    kScene = App.RKSequence_Create()
    kScene.AppendAction(MissionLib.Action("StartCutscene", 1.0), 2.0)
    kScene.AppendAction(MissionLib.Say(kMission, "FirstRoundBriefing", 7.5, sSpeaker=HARBOUR_MASTER), 1.0)
    kScene.AppendAction(MissionLib.Report(kMission, "XO", "FirstRoundAnswer", 2.0))
    kScene.AppendAction(MissionLib.Action("EndCutscene", 1.0))
    kScene.AppendAction(MissionLib.Action("OpenGoal", "LampRound", *LIGHTS), 1.0)
    return kScene


def Call(kMission):
    kScene = App.RKSequence_Create()
    kScene.AppendAction(MissionLib.Say(kMission, "OatsheafCall", sSpeaker=HARBOUR_MASTER))
    kScene.AppendAction(MissionLib.Action("OpenGoal", "OatsheafFree"))
    return kScene


def Relief(kMission):
    kScene = App.RKSequence_Create()
    kScene.AppendAction(MissionLib.Report(kMission, "Tactical", "SnufferBeaten"))
    kScene.AppendAction(App.RKScriptAction_Create("Bridge.CommanderMenu", "StandDown"))
    return kScene


def Farewell(kMission):
    """The harbour master has the ship mended, which takes a while, and sends her on."""
    kPraise = MissionLib.Say(kMission, "FirstRoundDone", sSpeaker=HARBOUR_MASTER)
    kPraise.AddAction(MissionLib.Title(TITLE, "FirstRoundResult"))
    kScene = App.RKSequence_Create()
    if not g_bBeatenEarly:
        kScene.AppendAction(Relief(kMission), 1.0)
    kScene.AppendAction(MissionLib.Action("StartCutscene", 1.0), 3.0)
    kScene.AppendAction(MissionLib.Action("WatchOutside", "Helmsreach", "Harbour View"))
    kScene.AppendAction(MissionLib.Action("PlayFanfare", "Dawn"))
    kScene.AppendAction(kPraise, 1.0)
    kScene.AppendAction(MissionLib.Action("FadeOut", 1.0))
    kScene.AppendAction(MissionLib.Action("RefitPlayer"), 2.0)
    kScene.AppendAction(MissionLib.Action("WatchOutside", "Helmsreach", "Viewpoint"))
    kScene.AppendAction(MissionLib.Action("FadeIn", 1.0))
    kScene.AppendAction(MissionLib.Say(kMission, "DarkLaneBriefing", sSpeaker=HARBOUR_MASTER), 1.0)
    kScene.AppendAction(MissionLib.Action("WatchInside"))
    kScene.AppendAction(MissionLib.Action("EndCutscene", 1.0))
    kScene.AppendAction(MissionLib.Action("OpenGoal", "QuenchwaterCourse"), 1.0)
    return kScene
