"""Dark Lane: the great light of Quenchwater is out. The Candlewether saves the lamplighter, finds out who did it, beats them, and
brings the beacon a new lamp. Until it burns, she keeps the ships that come at dawn off the rocks."""
import App
import Camera
import Effects
import Firing
import loadspacehelper
import MissionLib
import Quenchwater1_P
import Scenery
import Systems.Quenchwater.Quenchwater1
import Visuals
from AI import Fighter
from Bridge import HelmMenu, Officers
from Bridge.CommanderMenu import CallToStations, StandDown
from Distances import GetDistance
from Lamplight import Hints
from MissionLib import (Do, EndGame, FadeIn, FadeOut, FollowShip, Hear, Interlude, OpenGoal, PlayFanfare, PlayScene, Report, Ring,
                        Say, Scene, StartCutscene, StartMusic, Title, Together, WaitForEngines, WatchDanger, WatchOutside, WatchShip)
from Systems.Quenchwater import Quenchwater1_S

TITLE = "DarkLaneTitle"
MODELS = ("Asteroid", "Beacon", "Chandler", "ColdWick", "DarkGreatLight", "GreatLight", "Lampwright", "Probe", "Snuffer", "Taper")
HARBOUR_MASTER, RAIDER_LEADER, LAMPLIGHTER = "Adda Thurlwick", "Corl Desmayne", "Tobin Marrowick"
SKIPPER = "Wat Fennimore"   # of the Thistledown
BEACON, LIT_BEACON, BOAT = "Dead Beacon", "Great Beacon", "Lamplighter"
ADRIFT = (150.0, 52.0, -22.0)   # the boat, before it is saved
ALONGSIDE = 2.0
PROBE, PROBE_RANGE = "Probe 1", 350.0   # from which it sees into the cloud
LEADER = "Cold Wick"
RAIDERS = ("Snuffer 1", "Snuffer 2", "Snuffer 3", LEADER)   # in the order in which they come
HIDEOUTS = ((655.0, 28.0, 12.0), (664.0, -26.0, -10.0), (668.0, 2.0, 30.0), (680.0, 4.0, 5.0))  # in the cloud, where no sensors reach
ALARM_RANGE = 400.0
RAIDER_INTERVAL = 30.0      # seconds; the next one comes sooner when all before it are beaten
STRENGTH = 0.58             # of the raiders, compared with others of their class
LEADER_STRENGTH = 0.62      # the same, of their leader
LEADER_RATE = 2.3           # at which her guns load, compared with theirs
LEADER_SHIELD_CHARGE = 3.0  # per second: less than what lances alone take from it
LEADER_SIZE = 1.3
LEADER_AMBUSHES = (0.75, 0.4)   # the shares of the hull at which the leader vanishes and comes back
FACE_TO_FACE = "ColdWickBack"   # the only words in the fight for which her captain's face covers the view of it
FIGHT_TIME = 600.0          # seconds for which a raider is lit
CLOUD_LIGHT, WATCH_TIME = (0.36, 0.52, 0.56, 1.0), 36000.0  # what falls on the player's ship, and for how many seconds at most
CLOSE = 120.0               # to a raider in the cloud
WATCHED = 60.0              # around the beacon
QUIET_SPEED = 0.5
HOLD_TIME, BOAT_TIME = 8.0, 8.0     # seconds for which the beam steadies the beacon, and then the boat is on its way there
FAREWELL_SPEED = 0.02
# The ships that come at dawn: where from, which rock they run onto, and where they pass the beacon in the end.
SEEING_SHIP, STALLED_SHIP = "Barleymow", "Thistledown"
COURSES = {SEEING_SHIP: ((300.0, 190.0, 55.0), "Rock 3", (326.1, -8.6, 0.4)),
           STALLED_SHIP: ((379.0, -152.0, 3.0), "Rock 4", (340.2, 15.0, 7.9))}
DAWN_SPEED = 1.4
SIGHT = 30.0                # from which the ship's lamps are seen
STOPPING_TIME = 3.0         # seconds
# Position and size. Three of them lie in the way of the boat and of the ships at dawn.
ROCKS = (((165.0, 80.0, -31.0), 18.0), ((235.0, -115.0, 70.0), 14.0), ((440.0, 115.0, 30.0), 24.0),
         ((470.0, -70.0, -45.0), 20.0), ((335.0, 30.0, -125.0), 22.0))
# What they did to the beacon: position on its hull, radius and strength. The last shot cuts off one of its chains.
BEACON_HITS = (((-0.5, -0.1, 0.35), 0.45, 70.0), ((0.3, -0.3, -2.15), 0.3, 60.0), ((-0.35, 0.15, -3.75), 0.35, 70.0),
               ((0.3, 0.5, 1.25), 0.45, 70.0), ((1.24, 0.0, -7.65), 0.5, 400.0))
BEACON_HULL = 0.3           # the share that they have left of it

g_bArrived = False
g_bProbeSeen = False
g_bFoundOut = False         # the raiders in the cloud
g_lHidden = list(RAIDERS)   # the raiders who have not left the cloud yet
g_lLeaderWords = ["ColdWickHail", "ColdWickBack", "ColdWickBackAgain"]    # for each time she drops her cloak
g_lLeaderReports = ["ColdWickGone", "ColdWickGoneAgain"]    # for each time she vanishes
g_fNextRaiderTime = None    # game times, or None
g_fWorkStart = None
g_bWorkSeen = False


def PreLoadAssets(kMission):
    for sModel in MODELS:
        MissionLib.PreLoadShip(sModel)
    MissionLib.PrepareRoom(HARBOUR_MASTER)
    MissionLib.PrepareRoom(RAIDER_LEADER)


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Quenchwater.Quenchwater1)
    Quenchwater1_P.LoadPlacements(kSet.GetName())
    Quenchwater1_S.Darken(kSet)
    PlaceDeadBeacon(kMission, kSet)
    PlaceBoat(kSet)
    for sRaider, tPlace in zip(RAIDERS, HIDEOUTS):
        HideRaider(kMission, kSet, sRaider, tPlace)
    for iRock, (tPlace, fSize) in enumerate(ROCKS):
        MissionLib.PlaceRock(kSet, "Rock %d" % (iRock + 1), iRock, tPlace, fSize)
    kPlayer = MissionLib.PlacePlayer(kSet, "Player Start")
    MissionLib.Protect(kMission, kPlayer, "CandlewetherLost")
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_TRACTOR_TARGET_DOCKED, kMission, __name__ + ".BoatDocked", kPlayer)
    MissionLib.AddNames(kMission.GetFriendlyGroup(), kPlayer.GetName(), "Helmsreach", *COURSES)
    MissionLib.AddNames(kMission.GetEnemyGroup(), *RAIDERS)
    MissionLib.AddNames(kMission.GetNeutralGroup(), BEACON, BOAT)
    MissionLib.CallEvery(kMission, 0.5, __name__ + ".CheckGoals")
    MissionLib.WatchCourse(kMission, Systems.Quenchwater.Quenchwater1)
    HelmMenu.SetMission(Systems.Quenchwater.Quenchwater1.__name__, None)   # a later warp here shall not start it anew
    Hints.Start(kMission)


def Terminate(kMission):
    MissionLib.EndMission()


# -- The beacon ---------------------------------------------------------------------------------------------------------------

def PlaceDeadBeacon(kMission, kSet):
    """It turns, and creaks once somebody is there to hear it."""
    kBeacon = MissionLib.PlaceShipAt(kSet, "DarkGreatLight", BEACON, "Beacon Site")
    ShootUp(kBeacon, kSet)
    kBeacon.SetAngularVelocity(App.NiPoint3(0.0, 0.0, 0.03), App.PhysicsObjectClass.DIRECTION_WORLD_SPACE)
    kMission.LoadSound("data/Sounds/Beacon Lit.wav", "Beacon Lit", App.RKSound.LS_3D)
    kCreak = kMission.LoadSound("data/Sounds/Beacon Creak.wav", "Beacon Creak", App.RKSound.LS_3D)
    kCreak.SetMinMaxDistance(8.0, 60.0)
    kCreak.SetLooping(1)
    kBeacon.SetHurtable(0)


def GetWreckage(kSet):
    return filter(App.DamageableObject.IsDead, map(App.DamageableObject_Cast, kSet.GetClassObjectList(App.CT_DAMAGEABLE_OBJECT)))


def ShootUp(kBeacon, kSet):
    """That was long ago, so the ballast weight hardly drifts any more."""
    loadspacehelper.ScaleHoles(kBeacon, 1.0, 1.0)
    for tPlace, fRadius, fStrength in BEACON_HITS:
        kBeacon.AddObjectDamageVolume(*tPlace, fRadius, fStrength)
    kBeacon.DamageRefresh(1)
    kBeacon.GetHull().SetConditionPercentage(BEACON_HULL)   # holes alone do not count as damage
    for kPiece in GetWreckage(kSet):
        kAt = kPiece.GetWorldLocation()
        kPiece.SetTranslateXYZ(kAt.x + 0.2, kAt.y + 0.5, kAt.z)     # clear of the turning hull
        kPiece.SetVelocity(App.NiPoint3(0.001, 0.002, -0.001))
        kPiece.SetAngularVelocity(App.NiPoint3(0.2, -0.1, 0.05), App.PhysicsObjectClass.DIRECTION_WORLD_SPACE)


def RightBeacon(kAction):
    """The crew have mended it, all but the lamp. All ships glide past."""
    kSet = Systems.Quenchwater.Quenchwater1.GetSet()
    App.g_kSoundManager.StopSound("Beacon Creak")
    kSet.DeleteObjectFromSet(BEACON)
    kSet.DeleteObjectFromSet(BOAT)
    for kPiece in GetWreckage(kSet):
        kPiece.SetDeleteMe(1)
    MissionLib.PlaceShipAt(kSet, "DarkGreatLight", BEACON, "Beacon Site")
    for sShip, (_, _, tPlace) in COURSES.items():
        kShip = App.ShipClass_GetObject(kSet, sShip)
        MissionLib.Place(kShip, tPlace, (0.45, -0.89, 0.0))
        kShip.SetVelocity(App.NiPoint3(0.02, -0.04, 0.0))
        kShip.SetSpeed(FAREWELL_SPEED, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    kPlayer = App.Game_GetCurrentPlayer()
    MissionLib.Berth(kPlayer, kSet, "Farewell")
    kPlayer.SetSpeed(FAREWELL_SPEED, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)


def LightBeacon(kAction):
    kSet = Systems.Quenchwater.Quenchwater1.GetSet()
    kLight = MissionLib.PlaceShipAt(kSet, "GreatLight", LIT_BEACON, "Beacon Site")
    Scenery.AddLensFlare(kLight, Scenery.LAMP_FLARE)
    Quenchwater1_S.Brighten(kSet)
    Effects.PlaySound("Beacon Lit", kLight)
    Camera.Watch(kLight)
    kSet.DeleteObjectFromSet(BEACON)


# -- The lamplighter's boat ---------------------------------------------------------------------------------------------------

def PlaceBoat(kSet):
    """Its engine is dead."""
    kBoat = MissionLib.PlaceShip(kSet, "Taper", BOAT, ADRIFT, (0.3, 1.0, 0.4))
    kBoat.SetHurtable(0)
    kBoat.SetVelocity(App.NiPoint3(0.05, 0.1, -0.03))
    kBoat.SetAngularVelocity(App.NiPoint3(0.1, 0.05, 0.12), App.PhysicsObjectClass.DIRECTION_WORLD_SPACE)
    kBoat.AddPythonFuncHandlerForInstance(App.ET_TRACTOR_BEAM_STARTED_HITTING, __name__ + ".BoatCaught")


def BoatCaught(kBoat, kEvent):
    """The beam hauls the boat in instead of towing it."""
    kTractor = App.Game_GetCurrentPlayer().GetTractorBeamSystem()
    kTractor.SetMode(kTractor.TBS_DOCK_STAGE_1)
    kBoat.CallNextHandler(kEvent)


def BoatDocked(kMission, kEvent):
    if "BoatSaved" in MissionLib.GetGoals():
        TakeBoat()


def TakeBoat():
    Firing.EndTow()
    App.ShipClass_GetObject(None, BOAT).SetDeleteMe(1)
    MissionLib.CompleteGoal("BoatSaved")
    PlayScene(Tale())


# -- The raiders --------------------------------------------------------------------------------------------------------------

def HideRaider(kMission, kSet, sName, tPlace):
    """It waits in the cloud until it is found out."""
    bLeader = sName == LEADER
    kRaider = MissionLib.PlaceShip(kSet, "ColdWick" if bLeader else "Snuffer", sName, tPlace)
    MissionLib.LieInWait(kRaider, tPlace)
    kRaider.AddPythonFuncHandlerForInstance(App.ET_WEAPON_HIT, __name__ + ".RaiderHit")
    if bLeader:
        PrepareLeader(kMission, kRaider)
    else:
        MissionLib.ShowFlight(kMission, kRaider)
        MissionLib.SetStrength(kRaider, STRENGTH)


def PrepareLeader(kMission, kLeader):
    """She is larger and stronger than the others, and her captain has something to say."""
    kLeader.SetScale(LEADER_SIZE)
    MissionLib.SetStrength(kLeader, LEADER_STRENGTH)
    kShields = kLeader.GetShields()
    for eFacing in range(kShields.NUM_SHIELDS):
        kShields.GetProperty().SetShieldChargePerSecond(eFacing, LEADER_SHIELD_CHARGE)
    for kGun in kLeader.GetPulseWeaponSystem().GetChildSubsystems():
        kGun.GetProperty().SetRechargeRate(LEADER_RATE * kGun.GetProperty().GetRechargeRate())
    tNeeded = (kLeader.GetPowerSubsystem(), kLeader.GetCloakingSubsystem(), kLeader.GetSensorSubsystem(),
               kLeader.GetPulseWeaponSystem())
    for kSubsystem in loadspacehelper.AllSubsystems(tNeeded):
        kSubsystem.SetInvincible(1)     # no lucky shot shall end the fight early, and who cannot fire any more withdraws
    for eType, sHandler in ((App.ET_DECLOAK_BEGINNING, "LeaderAppears"), (App.ET_CLOAK_BEGINNING, "LeaderVanishes"),
                            (App.ET_OBJECT_EXPLODING, "LeaderDies")):
        App.g_kEventManager.AddBroadcastPythonFuncHandler(eType, kMission, __name__ + "." + sHandler, kLeader)


def SendRaider():
    """The next one leaves the cloud. The leader drops her cloak near the beacon."""
    kRaider = App.ShipClass_GetObject(None, g_lHidden[0])
    if kRaider and kRaider.GetName() == LEADER:
        kRaider.GetCloakingSubsystem().InstantCloak()
        kRaider.PlaceObjectByName(LEADER + " Start")
        kRaider.UpdateNodeOnly()
        kRaider.GetCloakingSubsystem().StopCloaking()
    Attack(g_lHidden[0])


def CallBackRaiders():
    """While the captain is away they return to the cloud, all but their leader."""
    MissionLib.CallBack("ColdWickBeaten", dict(zip(RAIDERS[:-1], HIDEOUTS)), g_lHidden)
    g_lHidden.sort(key=RAIDERS.index)


def RaiderHit(kRaider, kEvent):
    """Whoever is shot at in the cloud waits no longer. The leader then has no time to introduce herself."""
    kRaider.CallNextHandler(kEvent)
    if kRaider.GetName() in g_lHidden:
        Attack(kRaider.GetName())
        if kRaider.GetName() == LEADER:
            g_lLeaderWords.pop(0)


def Attack(sRaider):
    global g_fNextRaiderTime
    g_lHidden.remove(sRaider)
    g_fNextRaiderTime = MissionLib.GetTime() + RAIDER_INTERVAL
    dOrders = {"sPost": BEACON, "fAlarmRange": ALARM_RANGE}
    if sRaider == LEADER:
        dOrders.update(fBeatenHull=0.0, tAmbushHulls=LEADER_AMBUSHES)
    MissionLib.Mark(sRaider)
    if kRaider := App.ShipClass_GetObject(None, sRaider):
        Visuals.LightUp(kRaider, FIGHT_TIME)    # or she would be black on black
        kRaider.SetAI(Fighter.CreateAI(kRaider, MissionLib.GetMission().GetFriendlyGroup(), **dOrders))


def IsBeaten(sRaider):
    """The others cloak in order to run, but the leader does so in order to come back."""
    if sRaider != LEADER:
        return Fighter.IsBeaten(sRaider)
    kLeader = App.ShipClass_GetObject(None, LEADER)
    return not kLeader or kLeader.IsDying() or kLeader.IsDead()


def IsLeaderFighting():
    """Her cloak also changes when she dies, or when the mission ends."""
    return "ColdWickBeaten" in MissionLib.GetGoals() and not IsBeaten(LEADER)


def LeaderAppears(kMission, kEvent):
    if g_lLeaderWords and IsLeaderFighting():
        sWords = g_lLeaderWords.pop(0)
        PlayScene(Say(RAIDER_LEADER, sWords) if sWords == FACE_TO_FACE else Hear(RAIDER_LEADER, sWords))


def LeaderVanishes(kMission, kEvent):
    if g_lLeaderReports and IsLeaderFighting():
        PlayScene(Report("Science", g_lLeaderReports.pop(0)))


def LeaderDies(kMission, kEvent):
    if MissionLib.GetEpisode():     # otherwise the player has just left the game
        kWords = Hear(RAIDER_LEADER, "ColdWickLastWord")
        bIsBusy = App.TopWindow_GetTopWindow().IsCutsceneMode()     # after it there would be nothing left to see
        PlayScene(kWords if bIsBusy else Interlude(Do(WatchShip, LEADER), kWords, 2.0))


# -- The goals, each with what is looked at twice a second while it is open -----------------------------------------------------

def CheckGoals(kMission, kEvent):
    global g_bArrived
    LightPlayer()
    MissionLib.SlowDown(BEACON)
    if not MissionLib.IsPlayerIn(Systems.Quenchwater.Quenchwater1):
        for sShip in COURSES:       # they do not wait for him, but he is there when the last one has been saved
            if sShip + "Safe" in MissionLib.GetGoals() and not MissionLib.IsSafe(sShip):
                GOALS[sShip + "Safe"]()
        if MissionLib.IsPlayerAway(Systems.Quenchwater.Quenchwater1):
            CallBackRaiders()
        return
    if App.TopWindow_GetTopWindow().IsCutsceneMode():
        return
    if not g_bArrived:
        g_bArrived = True
        Officers.Dismiss()  # the helm's menu, with which the player ordered the warp, covers the list of targets
        kSensors = App.Game_GetCurrentPlayer().GetSensorSubsystem()
        for sObject in (BEACON, BOAT):
            kSensors.ForceObjectIdentified(App.ShipClass_GetObject(None, sObject))
        Effects.PlaySound("Beacon Creak", App.ShipClass_GetObject(None, BEACON))
        PlayScene(Arrival())
    for sGoal in MissionLib.GetGoals():
        GOALS[sGoal]()
    if not g_bFoundOut:
        CheckCloud()


def LightPlayer():
    """From her arrival on, or she would be black on black."""
    kPlayer = App.Game_GetCurrentPlayer()
    if kPlayer and App.ShipClass_GetObjectByID(Systems.Quenchwater.Quenchwater1.GetSet(), kPlayer.GetObjID()):
        Visuals.LightUp(kPlayer, WATCH_TIME, CLOUD_LIGHT)


def GoOn(kAction):
    """The next order, whatever the captain did first, unless he still has one."""
    if MissionLib.GetGoals():
        return
    if not g_bFoundOut:
        MissionLib.AddGoal("CloudSearched")
        if not App.Game_GetCurrentPlayer().GetSensorSubsystem().GetNumProbes():     # which the first officer asks for
            Officers.Report("Science", "GlassNoProbe")
    elif IsBeaten(LEADER) and not g_bWorkSeen:      # she is the last of them
        MissionLib.AddGoal("LampBrought", BEACON)


def CheckBoat():
    """The beam hauls it in, but a captain may also bring the ship alongside."""
    MissionLib.SlowDown(BOAT)
    if MissionLib.IsPlayerNear(BOAT, ALONGSIDE):
        TakeBoat()


def WaitForProbe():
    """CheckCloud ends this goal. Meanwhile the captain sees the probe off."""
    global g_bProbeSeen
    if not g_bProbeSeen and GetProbe():
        g_bProbeSeen = True
        PlayScene(ProbeAway())


def GetProbe():
    """The captain may also have launched one at home."""
    return App.ShipClass_GetObject(Systems.Quenchwater.Quenchwater1.GetSet(), PROBE)


def CheckCloud():
    """The first name is enough to know the others. They also come for whoever gets too near to them or to the beacon,
    or hits one."""
    global g_bFoundOut
    kSensors, kProbe = App.Game_GetCurrentPlayer().GetSensorSubsystem(), GetProbe()
    lRaiders = list(filter(None, (App.ShipClass_GetObject(None, sRaider) for sRaider in RAIDERS)))
    bMet = len(g_lHidden) < len(RAIDERS) or any(MissionLib.IsPlayerNear(sRaider, CLOSE) for sRaider in RAIDERS)
    bSeen = any(kSensors.IsObjectKnown(kRaider) or kProbe and GetDistance(kProbe, kRaider) < PROBE_RANGE for kRaider in lRaiders)
    if bMet or bSeen or MissionLib.IsPlayerNear(BEACON, WATCHED):
        for kRaider in lRaiders:
            kSensors.ForceObjectIdentified(kRaider)
        g_bFoundOut = True
        if "CloudSearched" in MissionLib.GetGoals():
            MissionLib.CompleteGoal("CloudSearched")
        PlayScene(Report("Science", "CloudNames") if bMet else Sight(), Threat())


def CheckRaiders():
    bAllBeaten = all(IsBeaten(sRaider) for sRaider in RAIDERS if sRaider not in g_lHidden)
    if g_lHidden:
        bLeaderIsNext = g_lHidden[0] == LEADER      # she fights alone
        if bAllBeaten or not bLeaderIsNext and MissionLib.GetTime() >= g_fNextRaiderTime:
            SendRaider()
            if bLeaderIsNext:
                MissionLib.SaveMidway()
    elif bAllBeaten:
        App.g_kMusicManager.StartMusic("Watch")
        MissionLib.CompleteGoal("ColdWickBeaten")
        if "BoatSaved" not in MissionLib.GetGoals():
            MissionLib.Mark(BEACON)
        PlayScene(Victory())


def CheckWork():
    """Once the ship lies still, the tractor beam stops the beacon's turning, and then a boat takes the lamp over. That starts over when
    she drifts away."""
    global g_fWorkStart, g_bWorkSeen
    kSet, fNow = Systems.Quenchwater.Quenchwater1.GetSet(), MissionLib.GetTime()
    if not MissionLib.IsPlayerNear(BEACON, Hints.WORK_DISTANCE):
        if g_fWorkStart is not None:
            Firing.EndTow()
        g_fWorkStart = None
        kSet.DeleteObjectFromSet(BOAT)
    elif g_fWorkStart is None:
        if App.Game_GetCurrentPlayer().GetVelocity().Length() < QUIET_SPEED:
            g_fWorkStart = fNow
            HoldBeacon(App.ShipClass_GetObject(kSet, BEACON))
            PlayScene(Report("XO", "BeaconWorkBegins") if g_bWorkSeen else BeaconHeld())
            g_bWorkSeen = True
    elif fNow - g_fWorkStart < HOLD_TIME:
        HoldBeacon(App.ShipClass_GetObject(kSet, BEACON))
    elif not App.ShipClass_GetObject(kSet, BOAT):
        Firing.EndTow()
        SendBoat(kSet, App.ShipClass_GetObject(kSet, BEACON))
        PlayScene(Report("XO", "BeaconWorkGoesOn"))
    elif fNow - g_fWorkStart >= HOLD_TIME + BOAT_TIME:
        MissionLib.CompleteGoal("LampBrought")
        App.ShipClass_GetObject(kSet, BOAT).SetSpeed(0.0, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
        PlayScene(ShipsAtDawn())


def HoldBeacon(kBeacon):
    """A ship under way would drag it along, so she lets go of it."""
    kPlayer = App.Game_GetCurrentPlayer()
    kTractor = kPlayer.GetTractorBeamSystem()
    if kPlayer.GetVelocity().Length() < QUIET_SPEED:
        if not kTractor.IsInTargetList(kBeacon):
            kTractor.StartFiring(kBeacon)
        kTractor.SetMode(kTractor.TBS_HOLD)
    else:
        Firing.EndTow()


def SendBoat(kSet, kBeacon):
    """It starts below the ship, who is still on her way and would run it over. If the beam did not reach the beacon, the boat's crew
    have stopped it."""
    kBeacon.SetAngularVelocity(App.NiPoint3(0.0, 0.0, 0.0), App.PhysicsObjectClass.DIRECTION_WORLD_SPACE)
    kPlayer = App.Game_GetCurrentPlayer()
    kStart, kWay = kPlayer.GetWorldUpRK(), kBeacon.GetWorldLocation()
    kStart.Scale(-kPlayer.GetRadius())
    kStart.Add(kPlayer.GetWorldLocation())
    kWay.Subtract(kStart)
    fWay = kWay.Unitize()
    kBoat = MissionLib.PlaceShip(kSet, "Taper", BOAT, (kStart.x, kStart.y, kStart.z), (kWay.x, kWay.y, kWay.z))
    kBoat.SetTargetable(0)
    kBoat.SetCollisionFlags(App.ObjectClass.CFB_NO_COLLISIONS)      # the ship may still drift
    fSpeed = (fWay - kBeacon.GetRadius()) / BOAT_TIME
    kBoat.SetSpeed(max(fSpeed, 0.0), App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)


# -- The ships at dawn --------------------------------------------------------------------------------------------------------

def SendShips(kAction):
    """One of them cannot stop by herself."""
    for sShip, (tPlace, sRock, _) in COURSES.items():
        kShip = MissionLib.SendOnto(Systems.Quenchwater.Quenchwater1.GetSet(), "Chandler", sShip, tPlace, sRock, DAWN_SPEED)
        MissionLib.Protect(MissionLib.GetMission(), kShip, sShip + "Lost")
        App.Game_GetCurrentPlayer().GetSensorSubsystem().ForceObjectIdentified(kShip)
    MissionLib.StopEngines(App.ShipClass_GetObject(None, STALLED_SHIP))


def CheckSeeingShip():
    """She stops when she sees the lamps of the player's ship."""
    if MissionLib.IsPlayerNear(SEEING_SHIP, SIGHT):
        MissionLib.HeaveTo(App.ShipClass_GetObject(None, SEEING_SHIP))
    CheckCourse(SEEING_SHIP)


def CheckStalledShip():
    """She needs the tractor beam, until her engine runs again."""
    CheckCourse(STALLED_SHIP)


def CheckCourse(sShip):
    """The captain hears that she is saved, and sees it if no other ship needs him."""
    kShip = App.ShipClass_GetObject(None, sShip)
    if MissionLib.HasStruck(sShip):
        kShip.DestroySystem(kShip.GetHull())
    elif MissionLib.IsSafe(sShip):
        Firing.EndTow()
        MissionLib.HeaveTo(kShip)
        MissionLib.CompleteGoal(sShip + "Safe")
        PlayScene(Saved(sShip) if MissionLib.GetGoals() else LastShipSaved(sShip))
    else:
        MissionLib.ShowTimeLeft(sShip)
        if MissionLib.IsTimeShort(sShip):
            PlayScene(Report("Science", sShip + "Close"))


def Win(kAction):
    MissionLib.Decide(Dawn())


GOALS = {
    "BoatSaved": CheckBoat,
    "CloudSearched": WaitForProbe,
    "ColdWickBeaten": CheckRaiders,
    "LampBrought": CheckWork,
    "ThistledownSafe": CheckStalledShip,
    "BarleymowSafe": CheckSeeingShip,
}
NonSerializedObjects = ("GOALS",)


# -- The scenes ---------------------------------------------------------------------------------------------------------------

def Arrival():
    return Scene(1.0, Report("Helm", "DarkLaneArrival"),
                 1.0, Say(LAMPLIGHTER, "BoatCall"),
                 Do(OpenGoal, "BoatSaved", BOAT))


def Tale():
    return Scene(1.0, Report("Engineer", "BoatAboard"),
                 Say(LAMPLIGHTER, "BoatTale" if len(g_lHidden) == len(RAIDERS) else "BoatThanks"),
                 Do(GoOn))


def ProbeAway():
    return Interlude(Do(FollowShip, PROBE), 3.0)


def Sight():
    """Who waits in the cloud."""
    return Interlude(Do(WatchShip, LEADER),
                     1.0, Report("Science", "CloudNames"),
                     1.0)


def Threat():
    return Scene(1.0, Report("Science", "ColdWickCalls"),
                 Do(Ring),
                 Say(RAIDER_LEADER, "DarkLaneThreat"),
                 Do(CallToStations),
                 Do(StartMusic, "Alarm"),
                 Do(OpenGoal, "ColdWickBeaten"))


def Victory():
    return Scene(1.0, Report("Tactical", "LaneFree"),
                 Do(StandDown),
                 1.0, Do(WaitForEngines, Systems.Quenchwater.Quenchwater1.__name__),
                 Do(GoOn))


def BeaconHeld():
    return Interlude(Do(WatchShip, BEACON),
                     0.5, Report("XO", "BeaconWorkBegins"),
                     2.0)


def ShipsAtDawn():
    """Two at once, so that the captain has to choose."""
    return Scene(Report("Engineer", "LampWorkBegins"),
                 2.0, Do(WaitForEngines, Systems.Quenchwater.Quenchwater1.__name__),
                 Do(SendShips),
                 Interlude(Do(WatchDanger, SEEING_SHIP),
                           1.0, Report("Science", "ShipsAtDawn"),
                           Do(WatchDanger, STALLED_SHIP),
                           Say(SKIPPER, "ThistledownCall")),
                 Do(OpenGoal, "ThistledownSafe", STALLED_SHIP),
                 Do(OpenGoal, "BarleymowSafe", SEEING_SHIP))


def Saved(sShip):
    """Nobody gives thanks before she lies still."""
    return Scene(STOPPING_TIME, Say(SKIPPER, "ThistledownThanks") if sShip == STALLED_SHIP else Report("Science", "BarleymowStops"))


def LastShipSaved(sShip):
    """The captain has no keys any more: the last scene follows."""
    return Scene(Do(StartCutscene, 0.5),
                 Do(WatchDanger, sShip),
                 Saved(sShip),
                 1.0, Do(WatchShip, BEACON),
                 1.0, Report("Engineer", "LampReady"),
                 2.0, Do(Win))


def Dawn():
    """In the same cutscene as LastShipSaved."""
    return Scene(Do(FadeOut, 1.0),
                 2.0, Do(RightBeacon),
                 Do(WatchOutside, BEACON, "Beacon View"),
                 Do(FadeIn, 2.0),
                 4.0, Do(LightBeacon),
                 Do(PlayFanfare, "Dawn"),
                 3.0, Together(Say(HARBOUR_MASTER, "DarkLaneDone"), Title(TITLE, "DarkLaneResult")),
                 1.0, Title("TheEnd", "Thanks"),
                 Do(FadeOut, 3.0),
                 3.5, Do(EndGame))
