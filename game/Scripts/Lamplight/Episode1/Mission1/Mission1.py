"""First Round: a storm has torn at two lights. The Candlewether passes the first, finds the second and tows it home, and then
drives a Snuffer off the freighter Oatsheaf."""
import App
import Firing
import MissionLib
import Oriswell1_P
import Systems.Oriswell.Oriswell1
import Systems.Quenchwater.Quenchwater1
from AI import Fighter
from Bridge import HelmMenu
from Bridge.CommanderMenu import StandDown
from Lamplight import Hints
from MissionLib import (Do, EndCutscene, FadeIn, FadeOut, OpenGoal, PlayFanfare, PlayScene, RefitPlayer, Report, Ring, Say, Scene,
                        StartCutscene, Title, Together, WatchBridge, WatchInside, WatchOutside)

TITLE = "FirstRoundTitle"
MODELS = ("Asteroid", "Chain", "Chandler", "DriftingLight", "Lampwright", "LaneLight", "Snuffer")
HARBOUR_MASTER = "Adda Thurlwick"
BRIEFING_TIME = 12.0        # seconds that are left of it when the freighter passes the harbour
READING_DISTANCE = 20.0     # the helm leaves less to a target
SIGHT = 60.0                # within which a dark light is seen by the naked eye
ANCHOR, ANCHOR_SIZE = "Anchor Stone", 5.0
BERTH = (110.0, 190.0, -2.0)    # of the second light, above its anchor stone
ADRIFT = (152.0, 158.0, -14.0)
CHAIN_MIDDLE = -1.85        # between the light and the stone
CHAIN = 40.0                # within which the light's chain is caught and reels it in
REELING_SPEED = 3.0
LOW_HULL = 0.6              # of the freighter, at which the harbour calls again
NEXT_MISSION = "Lamplight.Episode1.Mission2.Mission2"     # in Quenchwater

g_bReeling = False      # the chain has been caught
g_tPrey = ()            # whom the raider attacks
g_bBeatenEarly = False  # the raider, before the harbour called for help
g_bUrged = False


def PreLoadAssets(kMission):
    for sModel in MODELS:
        MissionLib.PreLoadShip(sModel)


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    Oriswell1_P.LoadPlacements(kSet.GetName())
    MissionLib.PrepareRoom(HARBOUR_MASTER)
    kPlayer = MissionLib.PlacePlayer(kSet, "Player Start")
    MissionLib.Protect(kMission, kPlayer, "CandlewetherLost")
    MissionLib.Protect(kMission, kSet.GetObject("Helmsreach"), "HelmsreachLost")
    SendOatsheaf(kMission, kSet, kSet.GetObject("Helmsreach"))
    SendSnuffer(kMission, kSet)
    PlaceLights(kSet)
    MissionLib.AddNames(kMission.GetFriendlyGroup(), kPlayer.GetName(), "Helmsreach", "Oatsheaf")
    MissionLib.AddNames(kMission.GetEnemyGroup(), "Snuffer 1")
    MissionLib.AddNames(kMission.GetNeutralGroup(), "Light 1", "Light 2", ANCHOR)
    MissionLib.CallEvery(kMission, 0.5, __name__ + ".CheckGoals")
    MissionLib.WatchCourse(kMission, Systems.Oriswell.Oriswell1)
    Hints.Start(kMission)
    PlayScene(Briefing())


def Terminate(kMission):
    MissionLib.EndMission()


# -- The ships ----------------------------------------------------------------------------------------------------------------

def PlaceLights(kSet):
    """The second is dark and adrift, and nobody has seen it yet."""
    MissionLib.PlaceShip(kSet, "LaneLight", "Light 1", (15.0, 180.0, 14.0)).SetHurtable(0)
    kAdrift = MissionLib.PlaceShip(kSet, "DriftingLight", "Light 2", ADRIFT)
    kAdrift.SetHurtable(0)
    kAdrift.SetTargetable(0)
    kAdrift.SetAngularVelocity(App.NiPoint3(0.1, 0.15, 0.0), App.PhysicsObjectClass.DIRECTION_WORLD_SPACE)
    kStone = MissionLib.PlaceRock(kSet, ANCHOR, 0, (BERTH[0], BERTH[1], BERTH[2] - ANCHOR_SIZE), ANCHOR_SIZE)
    kStone.SetTargetable(1)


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


def SendSnuffer(kMission, kSet):
    """A raider prowls around the freighter. It holds its fire until both lights burn, and leaves the player alone until he fires
    at it."""
    kSnuffer = MissionLib.PlaceShipAt(kSet, "Snuffer", "Snuffer 1", "Snuffer Start")
    kSnuffer.SetAI(Fighter.CreatePatrol(kSnuffer, "Oatsheaf"))
    kSnuffer.AddPythonFuncHandlerForInstance(App.ET_WEAPON_HIT, __name__ + ".SnufferHit")
    MissionLib.ShowFlight(kMission, kSnuffer)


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


# -- The goals, each with what is looked at twice a second while it is open ------------------------------------------------------

def CheckGoals(kMission, kEvent):
    MissionLib.SlowDown("Light 1", "Light 2")
    if not MissionLib.IsPlayerIn(Systems.Oriswell.Oriswell1) and "QuenchwaterCourse" not in MissionLib.GetGoals():
        return
    for sGoal in MissionLib.GetGoals():
        GOALS[sGoal]()
        if sGoal in BEFORE_RAID:
            CheckRaider()


def CheckFirstLight():
    if CanBeRead("Light 1"):
        MissionLib.CompleteGoal("LampRound")
        PlayScene(Report("Science", "FirstLightPassed"), Do(OpenGoal, "LightFound"))


def CanBeRead(sLight):
    return MissionLib.IsPlayerNear(sLight, READING_DISTANCE) and MissionLib.IsPlayerFacing(App.ShipClass_GetObject(None, sLight))


def CheckSearch():
    """More power than usual makes the sensors see farther, whoever gives it to them."""
    kSensors, kLight = App.Game_GetCurrentPlayer().GetSensorSubsystem(), App.ShipClass_GetObject(None, "Light 2")
    if kSensors.GetPowerPercentageWanted() > 1.0 or MissionLib.IsPlayerNear("Light 2", SIGHT):
        kLight.SetTargetable(1)
        kSensors.ForceObjectIdentified(kLight)
        MissionLib.CompleteGoal("LightFound")
        PlayScene(Report("Science", "LightSighted"), Do(OpenGoal, "LightMoored", "Light 2", ANCHOR))


def CheckTow():
    """However the light gets near its berth, the chain does the rest."""
    global g_bReeling
    kLight = App.ShipClass_GetObject(None, "Light 2")
    kWay = MissionLib.Point(BERTH)
    kWay.Subtract(kLight.GetWorldLocation())
    fWay = kWay.Unitize()
    if fWay < 1.0:
        MissionLib.CompleteGoal("LightMoored")
        Relight(kLight)
        PlayScene(LightsBurn())
    elif g_bReeling or fWay < CHAIN:
        if not g_bReeling:
            g_bReeling = True
            Firing.EndTow()
            PlayScene(Report("XO", "LightCaught"))
            kLight.SetCollisionFlags(App.ObjectClass.CFB_NO_COLLISIONS)     # the stone or the ship may lie in its way
        kWay.Scale(min(REELING_SPEED, fWay))
        kLight.SetVelocity(App.NiPoint3(kWay.x, kWay.y, kWay.z))


def Relight(kAdrift):
    kSet = kAdrift.GetContainingSet()
    kSet.DeleteObjectFromSet("Light 2")
    kLight = MissionLib.PlaceShip(kSet, "LaneLight", "Light 2", BERTH)
    kLight.SetHurtable(0)
    kChain = MissionLib.PlaceShip(kSet, "Chain", "Anchor Chain", (BERTH[0], BERTH[1], BERTH[2] + CHAIN_MIDDLE))
    kChain.SetHurtable(0)
    kChain.SetTargetable(0)
    App.Game_GetCurrentPlayer().GetSensorSubsystem().ForceObjectIdentified(kLight)


def CheckRaider():
    global g_bBeatenEarly
    if not g_bBeatenEarly and Fighter.IsBeaten("Snuffer 1"):
        g_bBeatenEarly = True
        App.g_kMusicManager.StartMusic("Watch")
        PlayScene(Relief())


def StartRaid(kAction):
    """The next thing that happens, unless the captain has dealt with the raider already."""
    if g_bBeatenEarly:
        Win()
    elif Fighter.IsBeaten("Snuffer 1"):
        PlayScene(Relief(), 3.0, Do(Win))
    else:
        Raid("Oatsheaf")
        PlayScene(Call())


def CheckRaid():
    global g_bUrged
    kFreighter = App.ShipClass_GetObject(None, "Oatsheaf")
    if Fighter.IsBeaten("Snuffer 1"):
        MissionLib.CompleteGoal("OatsheafFree")
        PlayScene(Relief(), 3.0, Do(Win))
    elif not g_bUrged and kFreighter and kFreighter.GetHull().GetConditionPercentage() < LOW_HULL:
        g_bUrged = True
        PlayScene(Say(HARBOUR_MASTER, "OatsheafHurt"))


def Win(kAction=None):
    """A warp to Quenchwater now loads the next mission on the way."""
    App.g_kMusicManager.StartMusic("Watch")
    HelmMenu.SetMission(Systems.Quenchwater.Quenchwater1.__name__, NEXT_MISSION)
    PlayScene(Farewell())


def CheckCourse():
    """She may have left before she got the order."""
    if MissionLib.IsPlayerIn(Systems.Quenchwater.Quenchwater1):
        MissionLib.CompleteGoal("QuenchwaterCourse")
        App.LoadMissionAction_Create(NEXT_MISSION).Play()


GOALS = {
    "LampRound": CheckFirstLight,
    "LightFound": CheckSearch,
    "LightMoored": CheckTow,
    "OatsheafFree": CheckRaid,
    "QuenchwaterCourse": CheckCourse,
}
BEFORE_RAID = ("LampRound", "LightFound", "LightMoored")
NonSerializedObjects = ("GOALS", "BEFORE_RAID")


# -- The scenes ---------------------------------------------------------------------------------------------------------------

def Briefing():
    """The harbour master speaks, and the first officer answers."""
    return Scene(2.0, Do(StartCutscene, 1.0),
                 1.0, Say(HARBOUR_MASTER, "FirstRoundBriefing"),
                 Report("XO", "FirstRoundAnswer"),
                 Do(EndCutscene, 1.0),
                 1.0, Do(OpenGoal, "LampRound", "Light 1"))


def LightsBurn():
    return Scene(Do(StartCutscene, 0.5),
                 Do(WatchOutside, "Light 2", "Light View"),
                 1.0, Report("XO", "LightFast"),
                 2.0, Do(WatchInside),
                 Do(EndCutscene, 0.5),
                 2.0, Do(StartRaid))


def Call():
    return Scene(Do(Ring),
                 Say(HARBOUR_MASTER, "OatsheafCall"),
                 Do(OpenGoal, "OatsheafFree", "Snuffer 1"))


def Relief():
    kSnuffer = App.ShipClass_GetObject(None, "Snuffer 1")
    bRuns = kSnuffer and not kSnuffer.IsDying()
    return Scene(1.0, Report("Tactical", "RaiderGone" if bRuns else "SnufferBeaten"),
                 Do(StandDown))


def Farewell():
    """The harbour master has the ship mended, which takes a while, and sends her on."""
    return Scene(Do(StartCutscene, 1.0),
                 Do(WatchOutside, "Helmsreach", "Harbour View"),
                 Do(PlayFanfare, "Dawn"),
                 1.0, Together(Say(HARBOUR_MASTER, "FirstRoundDone"), Title(TITLE, "FirstRoundResult")),
                 Do(FadeOut, 1.0),
                 2.0, Do(RefitPlayer),
                 Do(WatchBridge),
                 Do(FadeIn, 1.0),
                 1.0, Say(HARBOUR_MASTER, "DarkLaneBriefing"),
                 Do(EndCutscene, 1.0),
                 1.0, Do(OpenGoal, "QuenchwaterCourse"))
