"""A dedicated host and its players on a line that loses 5 % of the datagrams and holds them for up to four ticks."""
import math
import operator

import App
import bad_input
import machine as m
from remote import CallAll, Machine, Serve

TICK = 1.0 / 32
LIGHTS_OUT, KEEP_THE_LIGHT = ('Multiplayer.Episode.Mission%d.Mission%d' % (i, i) for i in (1, 2))
PAT1_START = 0.0, -600.0, -40.0


host = first = second = guest = stranger = Serve


def direct(director):
    director.AddRouter(m.DOOR, '127.0.0.2', 22101, 0.05, 4 * TICK)
    match = Match(director)
    for chapter in (match.Join, match.Fly, match.Chase, match.Shoot, match.StandStill, match.Kill, match.Watch, match.LoseShip,
                    match.Warp, match.ComeBack, match.ChangeMission, match.KillAlly, match.FireBolts,
                    match.GiveOrders, match.Ram, match.Repair, match.RamSnuffer, match.ChooseTooLate, match.Restart,
                    match.AdmitGuest, match.RefuseStranger, match.SendBadInput, match.LeaveTheDead):
        yield from chapter()


def Agreed(results):
    return results[0] if all(result == results[0] for result in results) else 'the machines differ: %s' % results


class Match:
    def __init__(self, director):
        self.director, self.Log = director, director.Log

    def Start(self, name, address, **options):
        machine = Machine(self.director, name, address, **options)
        yield from machine.Call(m.Listen)
        yield from machine.Call(m.StopShieldCharging)
        return machine

    def LogShips(self, title):
        """Once they agree: what a lost datagram holds up comes seconds later."""
        for attempt in range(20):
            ships = Agreed((yield from CallAll(self.all, m.DescribeShips)))
            if not isinstance(ships, str):
                break
            yield 1.0
        self.Log(title, ships if isinstance(ships, str) else ', '.join(sorted(ships)))

    def Join(self):
        self.host = yield from self.Start('host', '127.0.0.2', files='host')
        yield from self.host.Call(m.AwaitHosting)
        self.pat = yield from self.Start('first', '127.0.0.3')
        yield from self.pat.Call(m.PlayCampaign, 3600.0)
        yield from self.pat.Call(m.Join, 'Pat')
        self.Log('in play:', (yield from self.pat.Call(m.AwaitPlay)))
        yield from self.pat.Call(m.ChooseShip)
        (radius, (x, y, z)), *_ = yield from self.pat.Call(m.AwaitRocks)
        yield from self.pat.Call(m.StopAt, (x, y, z + radius))     # so near that a new rock would not be put there
        yield 8.0
        self.other = yield from self.Start('second', '127.0.0.4', files='joiner')
        self.Log('in play:', (yield from self.other.Call(m.AwaitPlay)))
        self.all = [self.host, self.pat, self.other]
        rocks = yield from CallAll(self.all, m.AwaitRocks)
        self.Log('rocks that all machines have:', len(set.intersection(*map(set, rocks))))

        yield from self.pat.Call(m.StopAt, (0.0, -600.0, 0.0))
        yield from self.other.Call(m.ChooseShip, App.TEAM_NONE, PAT1_START)
        yield from self.host.Call(m.AddSnuffers)
        yield 10.0  # Pat's copies catch up
        yield from self.LogShips('the same everywhere:')

    def Fly(self):
        ticks = 60 * 32
        self.pat.Begin(m.Track, 'Pat', ticks, (0.3, 0.3, -0.3, -0.3, 0.0, 0.3))
        copies = yield from CallAll((self.host, self.other), m.Track, 'Pat', ticks)
        original = yield from self.pat.Finish()
        for where, copy, limits in zip(('on the host', 'at pat1'), copies, ((4, 20), (10, 40))):
            errors = m.CompareTracks(original, copy)
            self.Log("Pat's copy", where, 'keeps up' if all(map(operator.le, errors, limits)) else errors)

    def Chase(self):
        """Each has his helm fly to the other one, so that both come by an in-system warp."""
        yield from self.pat.Call(m.StopAt, (1500.0, -600.0, 900.0))
        yield from self.other.Call(m.StopAt, (1500.0, 200.0, 900.0))
        yield 8.0
        self.pat.Begin(m.Chase, 'pat1', 35.0)
        nearest = min((yield from self.other.Call(m.Chase, 'Pat', 35.0)), (yield from self.pat.Finish()))
        self.Log('two who chase each other', 'keep apart' if 8.0 < nearest < 30.0 else 'come as near as %.1f' % nearest)
        yield from self.other.Call(m.StopAt, PAT1_START)
        yield 10.0  # Pat's copy catches up

    def Shoot(self):
        yield from self.pat.Call(m.StopBehind, 'pat1')
        yield from self.pat.Call(m.SetPower, 0.5)
        yield 12.0
        self.Log("power of Pat's sensors:", Agreed((yield from CallAll(self.all, m.GetPower, 'Pat'))))
        yield from self.pat.Call(m.FireTorpedo, 'pat1')
        self.Log('the facing loses', round((yield from self.host.Call(m.AwaitShieldHit, 'pat1'))))
        yield 3.0
        shields = yield from CallAll(self.all, m.GetShields, 'pat1')
        self.Log('everywhere:', all(max(facing) - min(facing) <= 1000 / 255 for facing in zip(*shields)))
        self.Log('torpedoes:', (yield from CallAll(self.all, m.TakeTorpedoCount)))

    def StandStill(self):
        """Pat hears at once that pat1 has left and that he is back, with a ship that gets the IDs of an old one. First that one
        burns. Then it was at warp, so it is deleted, and it was the second ship after a smaller one."""
        yield from self.ComeBackMeanwhile('Snuffer')
        yield from self.other.Call(m.SelfDestruct)
        yield from self.other.Call(m.AwaitPlay, 15.0)
        yield from self.other.Call(m.ChooseShip)
        yield 2.0
        yield from self.ComeBackMeanwhile('Lampwright', 'Systems.Oriswell.Oriswell1')
        yield from CallAll(self.all, m.TakeExplosions)

    def ComeBackMeanwhile(self, ship_class, region=None):
        self.pat.Begin(m.StandStill, 14.0)
        if region:
            yield from self.other.Call(m.Warp, region)
            yield 2.5
        yield from self.other.Call(m.Leave)
        yield 3.0
        yield from self.other.Call(m.Join, 'pat')
        yield from self.other.Call(m.AwaitPlay)
        yield from self.other.Call(m.ChooseShip, App.TEAM_NONE, PAT1_START, ship_class)
        yield from self.pat.Finish()
        yield 3.0
        yield from self.LogShips('the same after a pause:')

    def DestroyOther(self):
        yield from self.host.Call(m.Weaken, 'pat1')
        yield from self.pat.Call(m.FireBeams, 'pat1', 1)
        yield from self.other.Call(m.AwaitPlay, 15.0)
        yield from self.pat.Call(m.FireBeams, 'pat1', 0)
        yield 3.0   # the standings come every second

    def Kill(self):
        yield from self.DestroyOther()
        self.Log('explosions:', Agreed((yield from CallAll(self.all, m.TakeExplosions))))
        self.Log('scores:', Agreed((yield from CallAll(self.all, m.GetScores))))

    def Watch(self):
        """pat1 has no ship now."""
        ticks = 20 * 32
        self.pat.Begin(m.Track, 'Pat', ticks, (0.3, -0.3))
        copy = yield from self.other.Call(m.Track, 'Pat', ticks)
        distance, angle = m.CompareTracks((yield from self.pat.Finish()), copy)
        self.Log('whoever waits for a ship', 'sees where the others fly' if distance < 12 else 'sees them %d away' % distance)
        yield from self.other.Call(m.ChooseShip)

    def LoseShip(self):
        """A machine that lacks a ship asks for it when the ship next enters a set."""
        yield from self.other.Call(m.Forget, 'Snuffer 2')
        yield from self.host.Call(m.EnterSetAgain, 'Snuffer 2')
        yield from self.LogShips('the same again, after one was lost:')

    def Warp(self):
        yield from self.pat.Call(m.Warp, 'Systems.Oriswell.Oriswell1')
        times = yield from CallAll(self.all, m.TimeArrival, 'Pat', 'Oriswell1')
        self.Log('Pat arrives', 'together' if max(times) - min(times) < 3 else times)
        yield 10.0
        self.Log('above the placement:', Agreed((yield from CallAll((self.host, self.pat), m.GetPosition, 'Pat'))))

    def ComeBack(self):
        """While his old ship still burns. What his script had built has gone with him. He finds a torpedo in flight, a cloaked
        ship and a scarred one."""
        yield from self.other.Call(m.BuildShip, 'Tender')
        yield from self.host.Call(m.Cloak, 'Snuffer 1')
        yield from self.host.Call(m.Scar, 'Snuffer 2')
        yield from self.pat.Call(m.FireTorpedo, None)
        yield from self.other.Call(m.Leave)
        yield from self.other.Call(m.Join, 'pat')
        self.Log('back in play:', (yield from self.other.Call(m.AwaitPlay)))
        yield from self.other.Call(m.ChooseShip)
        yield 3.0
        yield from self.LogShips('the same everywhere:')
        self.Log('cloaked:', Agreed((yield from CallAll((self.host, self.other), m.AwaitCloak))))
        self.Log('in flight:', Agreed((yield from CallAll(self.all, m.GetTorpedoOwners, 'Oriswell1'))))
        self.Log('told of holes:', App.DAMAGE_VOLUME_MESSAGE in (yield from self.other.Call(m.GetHeard)))
        yield from CallAll(self.all, m.TakeTorpedoCount)

    def ChangeMission(self):
        yield from self.host.Call(m.StartNextRound, KEEP_THE_LIGHT, 8)
        yield from CallAll(self.all, m.AwaitRound, 2)
        yield from self.TakeSides()
        yield from self.LogShips('in the second round:')
        yield from self.pat.Call(m.FireTorpedo, 'Beacon')
        yield from CallAll(self.all, m.AwaitEndOfRound)
        self.Log('torpedoes:', (yield from CallAll(self.all, m.TakeTorpedoCount)))
        self.Log('points:', Agreed((yield from CallAll(self.all, m.GetTeamScores))))

        clock, *_ = yield from CallAll(self.all, m.AwaitRound, 3, 20.0)
        self.Log("the third round follows by itself, and the host's clock reads", int(clock))

    def KillAlly(self):
        yield from self.pat.Call(m.ChooseShip, App.TEAM_TRIMMERS, (0.0, -304.0, 0.0))
        yield from self.other.Call(m.ChooseShip, App.TEAM_TRIMMERS, (0.0, -274.0, 0.0))
        yield 3.0   # the host tells all once a second, and each looks once a second
        self.Log('friends:', (yield from CallAll(self.all, m.GetFriends)))
        yield from self.DestroyOther()
        self.Log('the scores count no kill for the death of an ally:', Agreed((yield from CallAll(self.all, m.GetScores))))

    def FireBolts(self):
        yield from self.other.Call(m.ChooseShip, App.TEAM_SNUFFERS, (0.0, -300.0, 0.0), 'Snuffer')
        yield 2.0
        yield from self.other.Call(m.FireBolts, 4)
        yield 8.0   # what a lost datagram holds up comes seconds later
        self.Log('bolts:', (yield from CallAll(self.all, m.TakeTorpedoCount)))

    def GiveOrders(self):
        yield from self.pat.Call(m.UsePanels)
        yield 4.0
        self.Log('ordered by mouse:', Agreed((yield from CallAll(self.all, m.GetSettings, 'Pat'))))
        self.Log('a guest builds the ships of the mission:', (yield from self.pat.Call(m.BuildMissionShip)))
        yield from self.pat.Call(m.BuildShip, 'Watch Boat')
        yield 3.0
        yield from self.LogShips('but what his own script builds is everywhere:')
        start = yield from self.pat.Call(m.GetPosition, 'Watch Boat')
        yield from self.host.Call(m.Move, 'Watch Boat', 5.0)
        places = yield from CallAll(self.all, m.GetPosition, 'Watch Boat')
        self.Log('the host flies it:', places[0] != start and max(math.dist(places[0], place) for place in places) <= 1)

    def Ram(self):
        """Hard enough to leave a dent. Each player's machine reports the collision if it sees one."""
        yield from self.pat.Call(m.Fly, 3.0, 0.0)
        yield from self.host.Call(m.AwaitDent, ('Pat', 'pat1'))
        yield from self.pat.Call(m.Fly, 0.0, 0.0)
        yield 1.0
        reports = yield from self.host.Call(m.CountMessages, App.CLIENT_COLLISION_MESSAGE)
        self.Log('hulls that stay in touch are reported', 'only for a blow' if reports < 8 else '%d times' % reports)
        yield from self.pat.Call(m.StopBehind, 'pat1')
        yield 4.0
        dented = yield from CallAll(self.all, m.GetDentedShips)
        self.Log('a collision leaves the same dents everywhere:', dented[0] != [] and Agreed(dented) == dented[0])

    def Repair(self):
        """Pat loses a tube at one blow. What he orders crosses with that news."""
        yield from self.host.Call(m.Break, 'Pat', {'Hull': 1.0, 'Sensors': 0.3, 'Bow Lance': 0.3, 'Port Lance': 0.3, 'Haul': 0.3})
        yield 3.0
        self.host.Begin(m.Break, 'Pat', {'Port Tube': 0.0, 'Shields': 0.3, 'Haul': 0.0})
        yield from self.pat.Call(m.OrderRepair, 'Sensors')
        yield from self.host.Finish()
        yield 5.0
        lists = [(yield from self.host.Call(m.GetRepairs, 'Pat')), (yield from self.pat.Call(m.ReadRepairs))]
        self.Log("Pat's workshop has in hand, waiting and beyond repair:", Agreed(lists))

    def RamSnuffer(self):
        """A ship that belongs to no player suffers too."""
        yield from self.host.Call(m.AddSnuffers)
        yield 2.0
        yield from self.pat.Call(m.StopBehind, 'Snuffer 1')
        yield from self.pat.Call(m.Fly, 6.0, 0.0)
        yield from self.host.Call(m.AwaitDent, ['Snuffer 1'])
        self.Log('a rammed Snuffer has a dent')
        yield from self.host.Call(m.Escape, 'Snuffer 2')
        yield 2.0
        yield from self.LogShips('the other one has escaped:')
        yield from self.pat.Call(m.Fly, 0.0, 0.0)
        yield from self.pat.Call(m.SelfDestruct)

    def ChooseTooLate(self):
        """Pat, who has lost his ship, takes another in the tick in which the next round begins, and once more in that round."""
        yield from self.pat.Call(m.AwaitPlay)
        self.host.Begin(m.StartNextRound, LIGHTS_OUT, -1)
        yield from self.pat.Call(m.ChooseShip)
        yield from self.host.Finish()
        yield from CallAll(self.all, m.AwaitRound, 4)
        yield 1.0
        yield from self.pat.Call(m.ChooseShip)
        yield 3.0
        yield from self.LogShips('in the fourth round:')

    def Restart(self):
        yield from self.host.Call(m.StartNextRound, KEEP_THE_LIGHT, -1, 60)
        yield from CallAll(self.all, m.AwaitRound, 5)
        self.Log('minutes left:', Agreed((yield from CallAll(self.all, m.GetMinutesLeft))))
        yield from self.TakeSides()
        yield from self.LogShips('in the fifth round:')

    def TakeSides(self):
        yield from self.pat.Call(m.ChooseShip, App.TEAM_TRIMMERS, (22.0, -50.0, 0.0))
        yield from self.other.Call(m.ChooseShip, App.TEAM_SNUFFERS)
        yield 3.0

    def AdmitGuest(self):
        """He lacks the mission's script, tries to get past the check, and has tampered with his ship."""
        guest = yield from self.Start('guest', '127.0.0.5', window=True)
        yield from guest.Call(m.LoseScript, 'Scripts/' + KEEP_THE_LIGHT.replace('.', '/'))
        yield from guest.Call(m.StrengthenHull)
        yield from self.host.Call(m.SetAdmission, 16, False)    # the check has to wait
        yield from guest.Call(m.Join, 'Kim')
        yield from guest.Call(m.AwaitConnection)

        self.samples = {}
        yield from self.AddSamples(self.all)
        self.ships = yield from self.host.Call(m.DescribeShips)
        net_id = yield from guest.Call(bad_input.GetNetID)
        yield from self.TryOnHost('before the check:', guest, bad_input.Unchecked(self.samples, self.ships['Pat'][0], net_id),
                                  is_heard=False)

        yield from self.host.Call(m.SetAdmission, 16, True)
        yield from guest.Call(m.AwaitQuestion)
        yield from self.AddSamples([guest])
        yield from guest.Call(m.Agree)
        self.Log("in play with the host's file:", (yield from guest.Call(m.AwaitPlay)))
        yield from guest.Call(m.ChooseShip)
        reason = yield from guest.Call(m.AwaitDisconnection, 3.0)
        self.Log('thrown out for his hull:', reason == App.RKNetwork.SERVER_BOOTED_YOU)
        yield from guest.End()

    def AddSamples(self, machines):
        for heard in (yield from CallAll(machines, m.GetHeard)):
            self.samples = heard | self.samples

    def RefuseStranger(self):
        stranger = yield from self.Start('stranger', '127.0.0.6')
        yield from stranger.Call(m.EditScript, 'ships.Lampwright')
        for limit, is_ready in ((2, True), (16, False), (16, True)):
            yield from self.host.Call(m.SetAdmission, limit, is_ready)
            yield from stranger.Call(m.Join, 'Lou')
            self.Log('turned away %s: %s' % (yield from stranger.Call(m.AwaitRefusal)))
        yield from stranger.End()

    def TryOnHost(self, title, sender, messages, is_heard=True, send=bad_input.Send):
        before = yield from self.host.Call(bad_input.DumpWorld)
        yield from sender.Call(send, messages)
        if is_heard:
            yield from self.host.Call(bad_input.AwaitEnd)
        else:
            yield 10.0
        after = yield from self.host.Call(bad_input.DumpWorld)
        self.Log(title, 'nothing changes' if after == before else 'the world changes')

    def SendBadInput(self):
        yield 3.0
        samples, pat, other = self.samples, self.ships['Pat'], self.ships['pat1']
        opcodes = [opcode for opcode in range(App.MAX_MESSAGE_TYPES + 3) if opcode != App.SELF_DESTRUCT_REQUEST_MESSAGE]
        allowed = bad_input.Allowed(samples, pat)
        yield from self.TryOnHost('not his to send:', self.pat, bad_input.Harmful(samples, pat, other), send=bad_input.SendSlowly)
        yield from self.TryOnHost('cut short:', self.pat, bad_input.CutSamples(samples) + bad_input.Cuts(allowed.values()))
        yield from self.TryOnHost('random bytes:', self.pat, bad_input.Noise(opcodes))

        for title, message in allowed.items():
            yield from self.TryOnHost('but with %s' % title, self.pat, [message])

        yield from self.other.Call(m.SelfDestruct)
        self.Log('pat1 has destroyed his ship')

        # What follows may do harm, but no machine may crash.
        in_play = [sample for opcode, sample in samples.items() if 1 < opcode < 32 or opcode == App.DAMAGE_VOLUME_MESSAGE]
        damaged = bad_input.CutSamples(samples) + list(bad_input.Mutations(in_play))
        yield from self.pat.Call(bad_input.Send, damaged)
        yield from self.host.Call(bad_input.Send, damaged, other[2])
        yield from CallAll((self.host, self.other), bad_input.AwaitEnd)

    def LeaveTheDead(self):
        self.host.Begin(m.StandStill, 12.0)
        yield 8.0
        times = yield from CallAll((self.pat, self.other), m.TimeLeaving)
        self.Log('a host who has died is left', 'at once' if max(times) < 1 else times)
        yield from self.host.Finish()
        for machine in reversed(self.all):
            yield from machine.End()
        self.Log('all have survived')
