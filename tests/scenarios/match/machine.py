"""What the direction has the machines do and look at. Each public function runs in a game's process: see remote.py."""
import collections
import importlib
import math
import os

import App
import player

DOOR = '127.0.1.1'  # the router's address
explosions = []     # names of ships
torpedoes = []      # IDs
heard = {}          # the last message of each opcode, for bad_input.py
counts = collections.Counter()  # of messages, by opcode


def Match():
    return importlib.import_module('Multiplayer.Match')


def Now():
    return App.g_kVeldanModule.GetRealTime()


def Network():
    return App.g_kVeldanModule.GetNetwork()


def Ship(name):
    return App.ShipClass_GetObject(None, name)


def Ships():
    return [App.ShipClass_Cast(ship) for region in App.g_kSetManager.GetAllSets()
            for ship in region.GetClassObjectList(App.CT_SHIP)]


def Subsystems(ship):
    return list(importlib.import_module('loadspacehelper').AllSubsystems(ship.GetSubsystems()))


def Numbers(point):
    return point.x, point.y, point.z


def Send(event_type, destination, value=None):
    App.g_kEventManager.AddEvent(importlib.import_module('UIHelpers').CreateEvent(event_type, destination, value))


def Lobby():
    return App.MultiplayerWindow_Cast(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_MULTIPLAYER))


# -- Listening ------------------------------------------------------------------------------------------------------------------

def Listen(stage):
    for event_type, handler in ((App.ET_OBJECT_CREATED_NOTIFY, 'NoteTorpedo'), (App.ET_NETWORK_MESSAGE_EVENT, 'NoteMessage')):
        App.g_kEventManager.AddBroadcastPythonFuncHandler(event_type, None, 'machine.' + handler)
    effects = importlib.import_module('Effects')
    explode = effects.ObjectExploding
    effects.ObjectExploding = lambda ship: (explosions.append(ship.GetName()), explode(ship))


def NoteTorpedo(receiver, event):
    if App.Torpedo_Cast(event.GetDestination()):
        torpedoes.append(event.GetDestination().GetObjID())


def NoteMessage(receiver, event):
    data = bytearray(event.GetMessage().GetDataLength())
    event.GetMessage().GetBufferStream().Read(data, len(data))
    if data:
        heard[data[0]] = bytes(data)
        counts[data[0]] += 1


def TakeTorpedoCount(stage):
    count = len(torpedoes)
    torpedoes.clear()
    return count


def TakeExplosions(stage):
    names = list(explosions)
    explosions.clear()
    return names


def GetHeard(stage):
    return heard


# -- Coming and going -----------------------------------------------------------------------------------------------------------

def PlayCampaign(stage, seconds):
    """Its clock is then far ahead of the match's."""
    Send(App.ET_NEW_GAME, App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_OPTIONS), 'Lamplight.Lamplight')
    yield App.Game_GetCurrentPlayer, 10.0
    App.g_kVeldanModule.SetGameTime(seconds)
    yield 4
    Send(App.ET_QUIT, App.Game_GetCurrentGame(), True)
    yield 4


def Join(stage, name):
    App.g_kConfigMapping.SetStringValue('Multiplayer Options', 'Player Name', name)
    App.g_kConfigMapping.SetStringValue('Multiplayer Options', 'Direct Join Address', DOOR)
    importlib.import_module('Multiplayer.MultiplayerMenus').JoinDirectly()


def AwaitPlay(stage, longest=10.0):
    """Returns the name under which this player is known."""
    yield lambda: Match().NeedsShip() and Network().GetLocalID() in Match().g_kStandings.dScores, longest
    return Network().GetName().GetCString()


def AwaitHosting(stage):
    yield lambda: Match().GetGame() and Match().GetGame().IsReadyForNewPlayers(), 10.0


def SetAdmission(stage, limit, is_ready):
    Match().GetGame().SetMaxPlayers(limit)
    Match().GetGame().SetReadyForNewPlayers(is_ready)


def StandStill(stage, seconds):
    """Within one frame, as a machine does that reads a slow disk."""
    stage.Sleep(seconds)


def Leave(stage):
    Send(App.ET_KILL_GAME, App.Game_GetCurrentGame())
    yield lambda: not App.Game_GetCurrentGame(), 20.0
    yield 2


def TimeLeaving(stage):
    start = Now()
    yield from Leave(stage)
    return Now() - start


def AwaitDisconnection(stage, longest):
    """Returns the reason."""
    yield lambda: Network().GetConnectStatus() != App.RKNETWORK_CONNECTED, longest
    return Network().GetBootReason()


def AwaitRefusal(stage):
    """Returns when it came, and the lobby's status line."""
    start = Now()
    yield Network, 1.0
    yield lambda: not Network(), 60.0
    text = App.RKString()
    App.RKParagraph_Cast(App.HXStylizedWindow_Cast(App.RKPane_Cast(Lobby().GetStatusWindow()).GetFirstChild())
                         .GetFirstChild()).GetString(text)
    return 'after a wait' if Now() - start > 45 else 'at once', text.GetCString()


def AwaitConnection(stage):
    yield lambda: Network() and Network().GetConnectStatus() == App.RKNETWORK_CONNECTED, 20.0


def AwaitQuestion(stage):
    yield lambda: stage.FindText('Accept the files'), 20.0


def Agree(stage):
    yield 1.0
    yield from player.Click(stage, 'Accept the files')


def LoseScript(stage, path):
    for name in (path + '.py', path + '.pyc'):
        if os.path.exists(name):
            os.remove(name)


def EditScript(stage, module):
    path = 'Scripts/%s.py' % module.replace('.', '/')
    text = open(path).read()
    os.remove(path)
    with open(path, 'w') as file:
        file.write(text + 'EDITED = 1\n')
    importlib.reload(importlib.import_module(module))


def StrengthenHull(stage):
    hull = importlib.import_module('ships.Hardpoints.Lampwright').Hull
    hull.SetMaxCondition(hull.GetMaxCondition() + 1.0)


# -- Playing --------------------------------------------------------------------------------------------------------------------

def ChooseShip(stage, team=App.TEAM_NONE, place=None, ship_class='Lampwright'):
    ship = Match().ChooseShip(ship_class, team)
    if place:
        importlib.import_module('MissionLib').Place(ship, place, (0.0, 1.0, 0.0))
        ship.UpdateNodeOnly()


def AddSnuffers(stage):
    for number in (1, 2):
        importlib.import_module('MissionLib').PlaceShip(Match().GetArena(), 'Snuffer', 'Snuffer %d' % number,
                                                        (20.0 * number, -600.0, 60.0))


def Escape(stage, name):
    """It leaves the game at once."""
    escape = importlib.import_module('AI.PlainAI.Escape')
    escape.CLOAKED_TIME = escape.UNCLOAKED_TIME = 0.0
    leaf = App.PlainAI_Create(Ship(name), 'Escape')
    leaf.SetScriptModule('Escape')
    Ship(name).SetAI(leaf)


def Forget(stage, name):
    """On this machine only."""
    Ship(name).GetContainingSet().DeleteObjectFromSet(name)


def EnterSetAgain(stage, name):
    ship = Ship(name)
    region = ship.GetContainingSet()
    region.RemoveObjectFromSet(name)
    region.AddObjectToSet(ship, name)


def DescribeShips(stage):
    return {ship.GetName(): (ship.GetObjID(), ship.GetContainingSet().GetName(), ship.GetNetPlayerID(),
                             [(part.GetObjID(), part.GetName()) for part in Subsystems(ship)])
            for ship in Ships() if not ship.IsDying()}


def AwaitRocks(stage):
    """Returns the radius and position of each, the largest first."""
    def Rocks():
        return [body for body in Match().GetArena().GetClassObjectList(App.CT_DAMAGEABLE_OBJECT) if not App.ShipClass_Cast(body)]
    yield Rocks, 10.0
    yield 1.0
    return sorted(((round(rock.GetRadius(), 2), Numbers(rock.GetWorldLocation())) for rock in Rocks()), reverse=True)


def Fly(stage, speed, turn):
    ship = App.Game_GetCurrentPlayer()
    ship.SetSpeed(speed, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    ship.SetAngularVelocity(ship.GetAngularVelocity(), App.PhysicsObjectClass.DIRECTION_WORLD_SPACE)
    ship.SetTargetAngularVelocityDirect(App.NiPoint3(0.0, 0.0, turn))


def Track(stage, name, ticks, turns=()):
    """The ship's position and heading in each tick. Its own machine flies each of the turns for an equal time."""
    track = []
    for tick in range(ticks):
        if turns and tick % (ticks // len(turns)) == 0:
            Fly(stage, 8.0, turns[tick * len(turns) // ticks])
        track.append((Numbers(Ship(name).GetWorldLocation()), Numbers(Ship(name).GetWorldForwardRK())))
        yield 1
    return track


def CompareTracks(original, copy):
    """The largest distance, and the largest angle in degrees."""
    distance = max(math.dist(a[0], b[0]) for a, b in zip(original, copy))
    chord = max(math.dist(a[1], b[1]) for a, b in zip(original, copy))
    return distance, math.degrees(2 * math.asin(chord / 2))


def Chase(stage, name, seconds):
    """By the key for the helm. Returns how near the ships come."""
    ship, distances = App.Game_GetCurrentPlayer(), []
    ship.SetTarget(name)
    yield from player.Press(stage, App.KY_I)
    for _ in range(int(seconds / 0.125)):
        distances.append(math.dist(Numbers(ship.GetWorldLocation()), Numbers(Ship(name).GetWorldLocation())))
        yield 0.125
    yield from player.Press(stage, App.KY_0)
    return min(distances)


def StopAt(stage, place):
    ship = App.Game_GetCurrentPlayer()
    ship.CompleteStop()
    ship.SetVelocity(App.NiPoint3(0.0, 0.0, 0.0))
    ship.SetAngularVelocity(App.NiPoint3(0.0, 0.0, 0.0), App.PhysicsObjectClass.DIRECTION_WORLD_SPACE)
    importlib.import_module('MissionLib').Place(ship, place, (0.0, 1.0, 0.0))


def StopBehind(stage, name):
    x, y, z = Numbers(Ship(name).GetWorldLocation())
    StopAt(stage, (x, y - 30.0, z))


def FireTorpedo(stage, name):
    """Straight ahead without a name."""
    ship = App.Game_GetCurrentPlayer()
    ship.SetTarget(name)
    system = ship.GetTorpedoSystem()
    system.StartFiring(ship.GetTarget(), ship.GetTargetOffsetRK())
    yield lambda: torpedoes, 5.0
    system.StopFiring()


def FireBolts(stage, count):
    system = App.Game_GetCurrentPlayer().GetPulseWeaponSystem()
    system.StartFiring(None, App.NiPoint3(0.0, 0.0, 0.0))
    yield lambda: len(torpedoes) >= count, 10.0
    system.StopFiring()


def GetTorpedoOwners(stage, region):
    found = App.g_kSetManager.GetSet(region).GetClassObjectList(App.CT_TORPEDO)
    return [App.ShipClass_GetObjectByID(None, App.Torpedo_Cast(torpedo).GetParentID()).GetName() for torpedo in found]


def GetDentedShips(stage):
    return sorted(ship.GetName() for ship in Ships() if ship.GetHull().GetCondition() < ship.GetHull().GetMaxCondition())


def CountMessages(stage, opcode):
    return counts[opcode]


def AwaitDent(stage, names):
    """In any of these ships."""
    yield lambda: set(names).intersection(GetDentedShips(stage)), 20.0


def Cloak(stage, name):
    Ship(name).GetCloakingSubsystem().StartCloaking()


def Scar(stage, name):
    Ship(name).AddObjectDamageVolume(0.0, 0.0, 0.0, 0.1, 100.0)


def AwaitCloak(stage):
    """Returns the names of the cloaked ships."""
    yield lambda: any(ship.IsCloaked() for ship in Ships()), 10.0
    return [ship.GetName() for ship in Ships() if ship.IsCloaked()]


def FireBeams(stage, name, on):
    App.Game_GetCurrentPlayer().SetTarget(name)
    importlib.import_module('Firing').FireWeapons(App.Game_GetCurrentPlayer(), on, App.ShipClass.WG_PRIMARY)


def GetShields(stage, name):
    shields = Ship(name).GetShields()
    return [shields.GetCurShields(facing) for facing in range(shields.NUM_SHIELDS)]


def AwaitShieldHit(stage, name):
    """Returns what the facing has lost."""
    before = GetShields(stage, name)
    yield lambda: GetShields(stage, name) != before, 5.0
    return max(old - new for old, new in zip(before, GetShields(stage, name)))


def StopShieldCharging(stage):
    """For ships that are made from now on. All machines must do it, or the checksums would differ."""
    shields = importlib.import_module('ships.Hardpoints.Lampwright').Shields
    for facing in range(shields.NUM_SHIELDS):
        shields.SetShieldChargePerSecond(facing, 0.0)


def Weaken(stage, name):
    ship = Ship(name)
    for facing in range(ship.GetShields().NUM_SHIELDS):
        ship.GetShields().SetCurShields(facing, 0.0)
    ship.GetHull().SetCondition(20.0)


def SetPower(stage, percentage):
    App.Game_GetCurrentPlayer().GetSensorSubsystem().SetPowerPercentageWanted(percentage)


def GetPower(stage, name):
    return round(Ship(name).GetSensorSubsystem().GetPowerPercentageWanted(), 1)


def UsePanels(stage):
    for words in ('Kind: Ember', 'Beam: Full'):
        yield from player.Click(stage, words)
    yield from player.Press(stage, App.KY_F3)
    yield from player.Click(stage, 'Green alert')
    ship = App.Game_GetCurrentPlayer()
    importlib.import_module('Bridge.Remarks').MendFirst(ship.GetRepairSubsystem(), ship.GetTorpedoSystem())  # as in the workshop's list


def Break(stage, name, conditions):
    for part in Subsystems(Ship(name)):
        part.SetConditionPercentage(conditions.get(part.GetName(), part.GetConditionPercentage()))


def OrderRepair(stage, name):
    """As by a click on its row."""
    ship = App.Game_GetCurrentPlayer()
    part = next(part for part in Subsystems(ship) if part.GetName() == name)
    importlib.import_module('Bridge.Remarks').MendFirst(ship.GetRepairSubsystem(), part)


def GetRepairs(stage, name):
    """What is in hand, what waits and what is lost, as the host has it."""
    parts, crew, listed = Subsystems(Ship(name)), Ship(name).GetRepairSubsystem(), []
    teams = crew.GetProperty().GetNumRepairTeams()
    for count in range(len(parts)):     # the program only tells whether a part is among the first
        crew.GetProperty().SetNumRepairTeams(count)
        listed += [part.GetName() for part in parts if crew.IsBeingRepaired(part) and part.GetName() not in listed]
    crew.GetProperty().SetNumRepairTeams(teams)
    return listed[:teams], listed[teams:], [part.GetName() for part in parts if part.GetCondition() == 0.0]


def ReadRepairs(stage):
    """The same, as the player reads it."""
    pane = App.EngRepairPane_GetRepairPane()
    names = {button.GetObjID(): part.GetName() for part in Subsystems(App.Game_GetCurrentPlayer())
             if (button := pane.GetSubsystemButton(part))}
    areas = [App.RKPane_Cast(pane.GetNthChild(area)) for area in (pane.REPAIR_AREA, pane.WAITING_AREA, pane.DESTROYED_AREA)]
    return tuple([names.get(area.GetNthChild(i).GetObjID()) for i in range(area.GetNumChildren())] for area in areas)


def BuildMissionShip(stage):
    """As the script of a mission does on every machine."""
    region = App.Game_GetCurrentPlayer().GetContainingSet()
    return bool(importlib.import_module('MissionLib').PlaceShipAt(region, 'Taper', 'Watch Boat', 'Player Start'))


def BuildShip(stage, name):
    """By a script of this machine alone."""
    region = App.Game_GetCurrentPlayer().GetContainingSet()
    importlib.import_module('loadspacehelper').CreateShip('Taper', region, name, 'Player Start')


def Move(stage, name, seconds):
    """Ahead, until it lies still again."""
    for speed, duration in ((3.0, seconds), (0.0, 5.0)):
        Ship(name).SetSpeed(speed, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
        yield duration


def GetSettings(stage, name):
    ship = Ship(name)
    return '%s, beams at level %d, shields %s' % (ship.GetTorpedoSystem().GetCurrentAmmoType().GetAmmoName(),
                                                  ship.GetPhaserSystem().GetPowerLevel(),
                                                  'up' if ship.GetShields().IsOn() else 'down')


def Warp(stage, region):
    App.WarpSequence_Create(App.Game_GetCurrentPlayer(), region, 2.0).Play()


def GetPosition(stage, name):
    """To half a unit."""
    return [round(2 * number) / 2 for number in Numbers(Ship(name).GetWorldLocation())]


def TimeArrival(stage, name, region):
    start = Now()
    yield lambda: Ship(name).GetContainingSet().GetName() == region and not Ship(name).GetWarpEngineSubsystem().GetWarpState(), 20.0
    return Now() - start


def SelfDestruct(stage):
    """The request is not guaranteed."""
    while not App.Game_GetCurrentPlayer().IsDying():
        Send(App.ET_INPUT_SELF_DESTRUCT, App.TopWindow_GetTopWindow(), 1)
        yield 0.5


def GetScores(stage):
    return [(score.sName, score.iKills, score.iDeaths) for score in Match().GetScores()]


def GetFriends(stage):
    return sorted(Match().GetMission().GetFriendlyGroup().GetNameTuple())


def GetTeamScores(stage):
    return list(Match().GetTeamScores().values())


def StartNextRound(stage, mission, limit, minutes=-1):
    settings = importlib.import_module('Multiplayer.MissionMenusShared')
    settings.g_iFragLimit, settings.g_iTimeLimit = limit, minutes
    Match().StartNextRound(mission)


def GetMinutesLeft(stage):
    return round(Match().GetTimeLeft() / 60)


def AwaitRound(stage, number, longest=10.0):
    yield lambda: Match().g_kRules and Match().g_kStandings.iRound == number, longest
    return App.g_kVeldanModule.GetGameTime()


def AwaitEndOfRound(stage):
    yield Match().IsRoundOver, 20.0
