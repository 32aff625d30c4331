"""First Round: a storm has torn at two lights. The Candlewether passes the first, finds the second and tows it home. But then a
third one burns, over the rocks. She puts it out, drives those who lit it off the freighter Oatsheaf, and keeps their fire ship away
from the harbour."""
import App
import Effects
import Firing
import Later
import MissionLib
import Oriswell1_P
import Steering
import Systems.Oriswell.Oriswell1
import Systems.Quenchwater.Quenchwater1
import Visuals
from AI import Fighter
from Bridge import HelmMenu
from Bridge.CommanderMenu import CallToStations, StandDown
from Distances import GetDistance
from Lamplight import Hints
from MissionLib import (Do, EndCutscene, FadeIn, FadeOut, Interlude, OpenGoal, PlayFanfare, PlayScene, RefitPlayer, Report, Ring,
                        Say, Scene, StartCutscene, StartMusic, Title, Together, WaitForEngines, WatchBridge, WatchInside, WatchOutside,
                        WatchShip)

TITLE = "FirstRoundTitle"
MODELS = ("Asteroid", "Chain", "Chandler", "DriftingLight", "Lampwright", "LaneLight", "Probe", "Snuffer")
HARBOUR_MASTER = "Adda Thurlwick"
BRIEFING_TIME = 12.0        # seconds that are left of it when the freighter passes the harbour
READING_DISTANCE = 20.0     # the helm leaves less to a target
SIGHT = 60.0                # within which a dark light is seen by the naked eye
ANCHOR, ANCHOR_SIZE = "Anchor Stone", 5.0
BERTH = (110.0, 190.0, -2.0)    # of the second light, above its anchor stone
ADRIFT = (152.0, 158.0, -14.0)
CHAIN_MIDDLE = -1.85        # between the light and the stone
CHAIN = 20.0                # within which the light's chain is caught and reels it in
REELING_SPEED = 3.0
FALSE_LIGHT, FALSE_LIGHT_PLACE = "Third Light", (215.0, 120.0, 8.0)
FALSE_LIGHT_STRENGTH = 0.8  # compared with real ones
ROCKS = (((227.0, 109.0, 2.0), 9.0), ((237.0, 129.0, 18.0), 14.0), ((230.0, 97.0, -7.0), 7.0))      # behind it: position and size
OFF_THE_ROCKS = 40.0        # so far from them, the false light leads nobody onto them
MATES = {"Snuffer 2": (320.0, 70.0, 4.0), "Snuffer 3": (325.0, 105.0, -9.0)}    # of the first Snuffer, behind the rocks
STRENGTH = 0.55             # of the raiders, compared with others of their class
RAIDERS = ("Snuffer 1", *MATES)
NEAR = 100.0                # so near to the first raider, he turns on the player
MATE_INTERVAL, HURT_HULL = 30.0, 0.3    # seconds after which one more of his mates comes; all do while his hull is down to that share
LOW_HULL = 0.6              # of the freighter, at which the harbour calls again
FIRE_SHIP, FIRE_SHIP_PLACE, FIRE_SHIP_SPEED = "Fire Ship", (205.0, 80.0, 6.0), 2.8
FIRE_SHIP_STRENGTH = 0.5    # compared with others of her class, since the fire has eaten at her
FLAMES, FLAMES_TIME = 0.8, 1.5      # their size in radii of the ship, and how long each burns
NEXT_MISSION = "Lamplight.Episode1.Mission2.Mission2"     # in Quenchwater

g_bReeling = False      # the chain has been caught
g_tPrey = ()            # whom the raiders attack
g_lMates = list(MATES)  # those who have not come yet
g_fMateTime = None      # the game time at which the next one comes
g_bUrged = False
g_bFireShipCaught = False


def PreLoadAssets(kMission):
    for sModel in MODELS:
        MissionLib.PreLoadShip(sModel)
    MissionLib.PrepareRoom(HARBOUR_MASTER)


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    Oriswell1_P.LoadPlacements(kSet.GetName())
    kPlayer = MissionLib.PlacePlayer(kSet, "Player Start")
    MissionLib.Protect(kMission, kPlayer, "CandlewetherLost")
    MissionLib.Protect(kMission, kSet.GetObject("Helmsreach"), "HelmsreachLost")
    SendOatsheaf(kMission, kSet, kSet.GetObject("Helmsreach"))
    SendSnuffer(kMission, kSet)
    PlaceLights(kSet)
    for iRock, (tPlace, fSize) in enumerate(ROCKS):
        MissionLib.PlaceRock(kSet, "Rock %d" % (iRock + 1), iRock, tPlace, fSize)
    MissionLib.AddNames(kMission.GetFriendlyGroup(), kPlayer.GetName(), "Helmsreach", "Oatsheaf", "Light 1", "Light 2")
    MissionLib.AddNames(kMission.GetEnemyGroup(), *RAIDERS)
    MissionLib.AddNames(kMission.GetNeutralGroup(), ANCHOR, FALSE_LIGHT, FIRE_SHIP)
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
    kAdrift.SetVisibleDamageRadiusModifier(0.0)     # through a hole in its middle, the tractor beam would take no hold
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
    if not g_tPrey and not Fighter.IsBeaten("Snuffer 1"):
        App.ShipClass_GetObject(None, "Snuffer 1").SetTargetable(1)
        PlayScene(Report("Science", "OatsheafPasses"))


def SendSnuffer(kMission, kSet):
    """A raider prowls around the freighter, and nobody has noticed him yet. He holds his fire until the false light is out, and leaves
    the player alone until he is shot at."""
    kSnuffer = MissionLib.PlaceShipAt(kSet, "Snuffer", "Snuffer 1", "Snuffer Start")
    kSnuffer.SetTargetable(0)
    kSnuffer.SetAI(Fighter.CreatePatrol(kSnuffer, "Oatsheaf"))
    kSnuffer.AddPythonFuncHandlerForInstance(App.ET_WEAPON_HIT, __name__ + ".SnufferHit")
    MissionLib.ShowFlight(kMission, kSnuffer)
    MissionLib.SetStrength(kSnuffer, STRENGTH)


def SnufferHit(kSnuffer, kEvent):
    kSnuffer.CallNextHandler(kEvent)
    if Fighter.IsBeaten("Snuffer 1"):
        return
    if not g_tPrey and not MissionLib.HasFled("Snuffer 1"):
        PlayScene(Report("XO", "SnufferProvoked"))
    Raid("Candlewether")


def Raid(*tPrey):
    global g_tPrey
    if not g_tPrey:
        App.g_kMusicManager.StartMusic("Alarm")
    if tPrey != g_tPrey:
        g_tPrey = tPrey
        Attack("Snuffer 1")


def Attack(sRaider):
    """The raiders are after the freighter's cargo, so they shoot at her engines."""
    if kRaider := App.ShipClass_GetObject(None, sRaider):
        tAimAt = (App.CT_IMPULSE_ENGINE_SUBSYSTEM,) if "Oatsheaf" in g_tPrey else ()
        kPrey = MissionLib.AddNames(App.ObjectGroup(), *g_tPrey)
        kRaider.SetAI(Fighter.CreateAI(kRaider, kPrey, sPost="Oatsheaf", tAimAt=tAimAt))


def SendNextMate(kAction=None):
    global g_fMateTime
    g_fMateTime = MissionLib.GetTime() + MATE_INTERVAL
    SendMate(g_lMates.pop(0))


def SendMate(sMate):
    """He comes out from behind the rocks, perhaps once more."""
    if kMate := App.ShipClass_GetObject(None, sMate):
        kMate.SetTargetable(1)
    else:
        kMate = MissionLib.PlaceShip(Systems.Oriswell.Oriswell1.GetSet(), "Snuffer", sMate, MATES[sMate], (-1.0, 0.0, 0.0))
        MissionLib.SetStrength(kMate, STRENGTH)
        MissionLib.ShowFlight(MissionLib.GetMission(), kMate)
    MissionLib.Mark(sMate)
    Raid("Candlewether")
    Attack(sMate)


def CallBackMates():
    """They return there while the captain is away."""
    global g_fMateTime
    MissionLib.CallBack("OatsheafFree", MATES, g_lMates)
    for kMate in filter(None, (App.ShipClass_GetObject(None, sMate) for sMate in g_lMates)):
        kMate.SetTargetable(0)
    g_fMateTime = g_fMateTime and MissionLib.GetTime() + MATE_INTERVAL


def CheckPeace():
    """The captain may also have beaten the first raider before the harbour called for help, or again after that fight. Between
    two orders nobody knows yet whether there is peace."""
    global g_tPrey
    tGoals = MissionLib.GetGoals()
    bInDanger = not tGoals or "OatsheafFree" in tGoals or "FireShipHeld" in tGoals
    if g_tPrey and not bInDanger and all(map(Fighter.IsBeaten, RAIDERS)):
        g_tPrey = ()
        App.g_kMusicManager.StartMusic("Watch")
        PlayScene(1.0, Do(StandDown))


# -- The goals, each with what is looked at twice a second while it is open ------------------------------------------------------

def CheckGoals(kMission, kEvent):
    MissionLib.SlowDown("Light 1", "Light 2")
    if not MissionLib.IsPlayerIn(Systems.Oriswell.Oriswell1) and "QuenchwaterCourse" not in MissionLib.GetGoals():
        if "FireShipHeld" in MissionLib.GetGoals() and not IsFireShipHeld():    # she does not wait for him
            CheckFireShip()
        if MissionLib.IsPlayerAway(Systems.Oriswell.Oriswell1):
            CallBackMates()
        return
    if App.TopWindow_GetTopWindow().IsCutsceneMode():
        return
    CheckPeace()
    for sGoal in MissionLib.GetGoals():
        GOALS[sGoal]()


def CheckFirstLight():
    if CanBeRead("Light 1"):
        MissionLib.CompleteGoal("LampRound")
        PlayScene(Report("Science", "FirstLightPassed"), Do(OrderSearch))


def CanBeRead(sLight):
    return MissionLib.IsPlayerNear(sLight, READING_DISTANCE) and MissionLib.IsPlayerFacing(App.ShipClass_GetObject(None, sLight))


def OrderSearch(kAction):
    """The captain may have given the sensors more power already."""
    if not SightLight():
        MissionLib.AddGoal("LightFound")


def CheckSearch():
    if SightLight():
        MissionLib.CompleteGoal("LightFound")


def SightLight():
    """More power than usual makes the sensors see farther, whoever gives it to them. Returns whether the light is in sight."""
    kSensors, kLight = App.Game_GetCurrentPlayer().GetSensorSubsystem(), App.ShipClass_GetObject(None, "Light 2")
    bSighted = kSensors.GetPowerPercentageWanted() > 1.0 or MissionLib.IsPlayerNear("Light 2", SIGHT)
    if bSighted:
        kLight.SetTargetable(1)
        kSensors.ForceObjectIdentified(kLight)
        PlayScene(Report("Science", "LightSighted"), Do(OpenGoal, "LightMoored", "Light 2", ANCHOR))
    return bSighted


def CheckTow():
    """However the light gets near its berth, the chain does the rest. It may hang far out on the beam of a ship that is there."""
    global g_bReeling
    kLight = App.ShipClass_GetObject(None, "Light 2")
    kWay = MissionLib.Point(BERTH)
    kWay.Subtract(kLight.GetWorldLocation())
    fWay = kWay.Unitize()
    bBrought = MissionLib.IsPlayerNear(ANCHOR, READING_DISTANCE) and Steering.IsTowing(App.Game_GetCurrentPlayer(), kLight)
    if fWay < 1.0:
        MissionLib.CompleteGoal("LightMoored")
        Relight(kLight)
        PlayScene(LightsBurn())
    elif g_bReeling or bBrought or fWay < CHAIN:
        if not g_bReeling:
            g_bReeling = True
            Firing.EndTow()
            PlayScene(Report("XO", "LightCaught"))
            kLight.SetCollisionFlags(App.ObjectClass.CFB_NO_COLLISIONS)     # the stone or the ship may lie in its way
            kLight.SetTargetable(0)     # or the captain would be told to take it in tow again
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
    kChain.SetCollisionFlags(App.ObjectClass.CFB_NO_COLLISIONS)
    App.Game_GetCurrentPlayer().GetSensorSubsystem().ForceObjectIdentified(kLight)


def LightFalseLight(kAction):
    """Those who hung it there are waiting for the freighter."""
    kLight = MissionLib.PlaceShip(Systems.Oriswell.Oriswell1.GetSet(), "LaneLight", FALSE_LIGHT, FALSE_LIGHT_PLACE)
    MissionLib.SetStrength(kLight, FALSE_LIGHT_STRENGTH)


def CheckFalseLight():
    """It may be shot, rammed or towed away."""
    kLight, kRock = (App.ShipClass_GetObject(None, sName) for sName in (FALSE_LIGHT, "Rock 1"))
    if Fighter.IsBeaten(FALSE_LIGHT) or GetDistance(kLight, kRock) > OFF_THE_ROCKS:
        MissionLib.CompleteGoal("FalseLightOut")
        PlayScene(2.0, Report("Tactical", "FalseLightGone"), 2.0, Do(StartRaid))


def StartRaid(kAction):
    """Nobody calls for help if the captain has beaten the first raider already. Then his mates come."""
    if Fighter.IsBeaten("Snuffer 1"):
        PlayScene(Ambush())
    else:
        Raid("Oatsheaf")
        PlayScene(Call())


def CheckRaid():
    """The raider lets go of the freighter when the captain comes near. His mates come sooner when he is badly hurt, or when nobody
    fights any more. Without him, both at once would be too much."""
    global g_tPrey, g_fMateTime, g_bUrged
    kRaider, kFreighter = App.ShipClass_GetObject(None, "Snuffer 1"), App.ShipClass_GetObject(None, "Oatsheaf")
    bHurt = not Fighter.IsBeaten("Snuffer 1") and kRaider.GetHull().GetConditionPercentage() < HURT_HULL
    bAllBeaten = all(Fighter.IsBeaten(sRaider) for sRaider in RAIDERS if sRaider not in g_lMates)
    if g_lMates and (bHurt or bAllBeaten or g_fMateTime and MissionLib.GetTime() > g_fMateTime):
        if len(g_lMates) == len(MATES):
            PlayScene(Report("Tactical", "SnufferMates"))
        SendNextMate()
    elif bAllBeaten:
        MissionLib.CompleteGoal("OatsheafFree")
        g_tPrey = ()    # but there is no peace yet
        PlayScene(1.0, Report("Tactical", "SnufferBeaten"),
                  3.0, Do(WaitForEngines, Systems.Oriswell.Oriswell1.__name__), Do(SendFireShip))
    elif not g_fMateTime and MissionLib.IsPlayerNear("Snuffer 1", NEAR):
        g_fMateTime = MissionLib.GetTime() + MATE_INTERVAL
        Raid("Candlewether")
        PlayScene(Report("Tactical", "SnufferTurns"))
    elif not g_bUrged and "Oatsheaf" in g_tPrey and kFreighter and kFreighter.GetHull().GetConditionPercentage() < LOW_HULL:
        g_bUrged = True
        PlayScene(Say(HARBOUR_MASTER, "OatsheafHurt"))


def SendFireShip(kAction):
    kSet = Systems.Oriswell.Oriswell1.GetSet()
    kFireShip = MissionLib.SendOnto(kSet, "Chandler", FIRE_SHIP, FIRE_SHIP_PLACE, "Helmsreach", FIRE_SHIP_SPEED)
    MissionLib.StopEngines(kFireShip)
    MissionLib.SetStrength(kFireShip, FIRE_SHIP_STRENGTH)
    kFireShip.AddPythonFuncHandlerForInstance(App.ET_TRACTOR_BEAM_STARTED_HITTING, __name__ + ".FireShipCaught")
    Blaze(kAction)
    PlayScene(Fire())


def FireShipCaught(kFireShip, kEvent):
    global g_bFireShipCaught
    if not g_bFireShipCaught:
        g_bFireShipCaught = True
        PlayScene(Report("Engineer", "FireShipHeavy"))
    kFireShip.CallNextHandler(kEvent)


def Blaze(kAction):
    """Flames come out of her everywhere, until she is gone."""
    if kFireShip := App.ShipClass_GetObject(None, FIRE_SHIP):
        if Effects.IsSeen(kFireShip):
            Visuals.Burn(kFireShip, FLAMES, FLAMES_TIME)
        Later.Call(0.25, Blaze)


def CheckFireShip():
    """She may be shot, or shoved off her course."""
    if not Fighter.IsBeaten(FIRE_SHIP) and MissionLib.HasStruck(FIRE_SHIP):
        MissionLib.Protect(MissionLib.GetMission(), App.ShipClass_GetObject(None, "Helmsreach"), "HelmsreachBurnt")
        BlowUp(None, FIRE_SHIP)
        BlowUp(None, "Helmsreach")
    elif IsFireShipHeld():
        Firing.EndTow()     # or tactical would say that she has slipped off the beam
        MissionLib.CompleteGoal("FireShipHeld")
        PlayScene(3.0, Do(EndFireShip))
    else:
        MissionLib.ShowTimeLeft(FIRE_SHIP)
        if MissionLib.IsTimeShort(FIRE_SHIP):
            PlayScene(Report("Science", "FireShipClose"))


def IsFireShipHeld():
    return Fighter.IsBeaten(FIRE_SHIP) or MissionLib.IsSafe(FIRE_SHIP)


def EndFireShip(kAction):
    """She may have been shot after all."""
    if Fighter.IsBeaten(FIRE_SHIP):
        PlayScene(Report("Tactical", "FireShipGone"), 2.0, Do(Win))
    else:
        PlayScene(Blast(), Do(Win))


def BlowUp(kAction, sShip):
    if kShip := App.ShipClass_GetObject(None, sShip):
        kShip.DestroySystem(kShip.GetHull())


def Win(kAction=None):
    """A warp to Quenchwater now loads the next mission on the way."""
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
    "FalseLightOut": CheckFalseLight,
    "OatsheafFree": CheckRaid,
    "FireShipHeld": CheckFireShip,
    "QuenchwaterCourse": CheckCourse,
}
NonSerializedObjects = ("GOALS",)


# -- The scenes ---------------------------------------------------------------------------------------------------------------

def Briefing():
    """The harbour master speaks, and the first officer answers."""
    return Scene(2.0, Do(StartCutscene, 1.0),
                 1.0, Say(HARBOUR_MASTER, "FirstRoundBriefing"),
                 Report("XO", "FirstRoundAnswer"),
                 Do(EndCutscene, 1.0),
                 1.0, Do(OpenGoal, "LampRound", "Light 1"))


def LightsBurn():
    """Both of them, and one more."""
    return Scene(Do(StartCutscene, 0.5),
                 Do(WatchOutside, "Light 2", "Light View"),
                 1.0, Report("XO", "LightFast"),
                 2.0, Do(LightFalseLight),
                 Do(WatchInside),
                 Do(EndCutscene, 0.5),
                 2.0, Report("Science", "ThirdLight"),
                 Do(OpenGoal, "FalseLightOut", FALSE_LIGHT))


def Call():
    return Scene(Report("Science", "HarbourCalls"),
                 Do(Ring),
                 Say(HARBOUR_MASTER, "OatsheafCall"),
                 Alarm())


def Ambush():
    """The captain is warned, since he expects nobody any more."""
    return Scene(Report("Tactical", "SnufferMates"),
                 Do(SendNextMate),
                 Alarm())


def Alarm():
    return Scene(Do(CallToStations),
                 Do(OpenGoal, "OatsheafFree", "Snuffer 1"))


def Fire():
    return Scene(Interlude(Do(WatchShip, FIRE_SHIP),
                           1.0, Report("Science", "FireShipSighted"),
                           2.0),
                 Do(CallToStations),
                 Do(StartMusic, "Alarm"),
                 Do(OpenGoal, "FireShipHeld", FIRE_SHIP))


def Blast():
    """The fire reaches her powder, far from the harbour. The next cutscene follows at once."""
    return Scene(Do(StartCutscene, 0.5),
                 Do(WatchShip, FIRE_SHIP),
                 2.0, Do(BlowUp, FIRE_SHIP),
                 2.0, Report("Tactical", "FireShipGone"),
                 1.0, Do(EndCutscene, 0.5))


def Farewell():
    """The harbour master has the ship mended, which takes a while, and sends her on."""
    tRepairs = (Say(HARBOUR_MASTER, "FirstRoundRepairs"),) if MissionLib.IsPlayerHurt() else ()
    return Scene(Do(StandDown),
                 Do(StartMusic, "Watch"),
                 Do(StartCutscene, 1.0),
                 Do(WatchOutside, "Helmsreach", "Harbour View"),
                 Do(PlayFanfare, "Dawn"),
                 1.0, Together(Say(HARBOUR_MASTER, "FirstRoundDone"), Title(TITLE, "FirstRoundResult")),
                 *tRepairs,
                 Do(FadeOut, 1.0),
                 2.0, Do(RefitPlayer),
                 Do(WatchBridge),
                 Do(FadeIn, 1.0),
                 1.0, Say(HARBOUR_MASTER, "DarkLaneBriefing"),
                 Do(EndCutscene, 1.0),
                 1.0, Do(OpenGoal, "QuenchwaterCourse"))
