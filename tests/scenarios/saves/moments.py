"""The moments that are saved. They ask as little of the campaign as they can, so that its missions are free to change."""
import App
import crewmen
import player

FIRST_MISSION = 'Lamplight.Episode1.Mission1.Mission1'
OTHER_MISSION = 'Lamplight.Episode1.Mission2.Mission2'


def Top():
    return App.TopWindow_GetTopWindow()


def Mission():
    game = App.Game_GetCurrentGame()
    episode = game and game.GetCurrentEpisode()
    return episode and episode.GetCurrentMission()


def Ship(name):
    return App.ShipClass_GetObject(None, name)


def Values(entries, subject):
    return [value for _, value in entries.get(subject, ())]


def WaitForMission(stage, script):
    yield lambda: Mission() and Mission().GetScript() == script and Mission().AreAssetsLoaded(), 60.0
    yield 2


def StartCampaign(stage):
    yield from player.StartGame(stage)
    yield from WaitForMission(stage, FIRST_MISSION)


class Moment:
    HAS_SCREENSHOTS = False     # drawing is costly, and particles are not saved

    def __init__(self, stage):
        self.stage = stage

    def Reach(self):
        """Plays from the start of the first mission to the tick in which the game is saved."""
        yield 1

    def Observe(self, tick):
        """Yields (subject, value) for the journal beyond what it always notes. """
        return ()

    def Report(self, entries):
        """Yields lines which show that the moment is what it is meant to be, from the journal of the unbroken run."""
        return ()

    def DescribeScreen(self):
        """Yields lines about what is on the screen when a screenshot is taken."""
        return ()

    def Hurry(self, seconds):
        """Lets time pass in long ticks, so that few frames are drawn."""
        for _ in range(round(seconds * 4)):
            self.stage.LengthenTick(0.25 - 1 / 32)
            yield 1
        yield 1


class Freighter(Moment):
    """The Oatsheaf is under way, two seconds before she passes a buoy."""
    HAS_SCREENSHOTS = True

    def Reach(self):
        import Buoy
        import MissionLib
        MissionLib.StopScenes()
        Top().ForceTacticalVisible()
        yield from self.Hurry(7.0)
        Buoy.Lay(Mission(), App.PhysicsObjectClass_Cast(App.ObjectClass_GetObject(None, 'Oatsheaf')), 2.0)

    def Observe(self, tick):
        import Buoy
        yield 'remarks', Buoy.g_iRemarks

    def Report(self, entries):
        positions = next(values for subject, values in entries.items() if subject.startswith('position of Oatsheaf'))
        yield 'she flies on: %s' % (len(positions) > 4)
        remarks = [tick for tick, lines in entries['subtitles'] if 'She passes the buoy.' in lines]
        yield 'the remark comes after about 2 s: %s' % (bool(remarks) and 48 < remarks[0] < 96)
        yield 'remarks: %d' % entries['remarks'][-1][1]


class Cutscene(Moment):
    """Half a second into a cutscene whose bars take one second, with a fade and a subtitle of two."""
    HAS_SCREENSHOTS = True

    def Reach(self):
        import MissionLib
        MissionLib.StopScenes()
        Top().AbortCutscene()
        Top().AbortFade()
        Top().ForceTacticalVisible()
        Top().StartCutscene(1.0)
        Top().FadeOut(2.0)
        subtitle = App.SubtitleAction_CreateC('Hold on.')
        subtitle.SetDuration(2.0)
        subtitle.Play()
        yield 15

    def Observe(self, tick):
        color = App.RKColorA()
        color.SetRGBA(0, 0, 0, 0)
        for fade in (icon for icon in self.Icons() if icon.GetHeight() > 1):
            fade.GetColor(color)
        yield 'dark', color.a == 1

    def Icons(self):
        children = (App.RKIcon_Cast(Top().GetNthChild(index)) for index in range(Top().GetNumChildren()))
        return [icon for icon in children if icon]

    def Report(self, entries):
        yield 'the fade ends after %.1f s' % (entries['dark'][1][0] / 32)
        yield 'the subtitle ends after %.1f s' % (next(t for t, lines in entries['subtitles'] if 'Hold on.' not in lines) / 32)
        yield 'keys stay dead: %s' % (entries['keyboard allowed'] == [[0, 0]])

    def DescribeScreen(self):
        yield 'bars of %s rows' % [round(icon.GetHeight() * 768) for icon in self.Icons() if icon.GetHeight() < 0.5]


class Fight(Moment):
    """The Snuffer attacks. The player has a beam on it and a torpedo on the way, and an engine is half repaired."""

    def Reach(self):
        import MissionLib
        from Lamplight.Episode1.Mission1 import Mission1
        MissionLib.StopScenes()
        ship, snuffer = App.Game_GetCurrentPlayer(), Ship('Snuffer 1')
        ship.SetAlertLevel(ship.RED_ALERT)
        Mission1.Raid('Oatsheaf', 'Candlewether')
        snuffer.AddPythonFuncHandlerForInstance(App.ET_WEAPON_HIT, 'Tally.Count')
        yield self.GetShots, 10.0
        self.Engine().SetConditionPercentage(0.5)
        self.GetBehind(snuffer)
        ship.GetSensorSubsystem().ForceObjectIdentified(snuffer)
        ship.SetTarget('Snuffer 1')
        ship.GetPhaserSystem().StartFiring(snuffer)
        yield ship.GetPhaserSystem().IsFiring, 2.0
        yield 24
        self.GetBehind(snuffer)
        ship.GetTorpedoSystem().Fire()
        yield 4

    def GetBehind(self, other):
        import MissionLib
        place, forward = crewmen.Tuple(other.GetWorldLocation()), crewmen.Tuple(other.GetWorldForwardRK())
        MissionLib.Place(App.Game_GetCurrentPlayer(), [at - 10.0 * ahead for at, ahead in zip(place, forward)], forward)
        App.Game_GetCurrentPlayer().UpdateNodeOnly()

    def GetShots(self):
        return App.Game_GetCurrentPlayer().GetContainingSet().GetClassObjectList(App.CT_TORPEDO)

    def Engine(self):
        return App.Game_GetCurrentPlayer().GetImpulseEngineSubsystem().GetChildSubsystem(0)

    def Observe(self, tick):
        import Tally
        yield 'torpedo hits', Tally.g_iTorpedoHits
        ship = App.Game_GetCurrentPlayer()
        beams = ship.GetPhaserSystem()
        yield 'beams', [bool(beams.GetWeapon(index).IsFiring()) for index in range(beams.GetNumChildSubsystems())]
        shots = self.GetShots()
        yield 'own torpedoes', sum(shot.GetParentID() == ship.GetObjID() for shot in shots)
        yield 'shots', len(shots)
        if tick % 16 == 0:
            yield 'engine', [self.Engine().GetConditionPercentage()]

    def Report(self, entries):
        beams, engine = Values(entries, 'beams'), Values(entries, 'engine')
        yield 'a beam is out, and ends: %s' % any(all(side) for side in zip(beams[0], (not on for on in beams[1])))
        yield 'torpedoes of the player in flight: %s, hits: %s' % (Values(entries, 'own torpedoes'), Values(entries, 'torpedo hits'))
        yield 'the repair goes on from about half: %s' % (0.5 < engine[0][0] < 0.6 and engine[1] > engine[0])
        yield 'the Snuffer has a target and shoots: %s' % (bool(Values(entries, 'target of Snuffer 1')[0]) and
                                                           max(Values(entries, 'shots')) > 1)


class Warp(Moment):
    """Between two regions. A goal opens on arrival."""

    def Reach(self):
        import MissionLib
        MissionLib.StopScenes()
        button = App.SortedRegionMenu_GetWarpButton()
        button.SetDestination('Systems.Oriswell.Oriswell2')
        button.AddActionAfterWarp(MissionLib.Do(MissionLib.OpenGoal, 'LampRound'))
        button.SendActivationEvent()
        yield lambda: self.Region() == 'warp', 60.0
        yield 1.0

    def Region(self):
        return App.Game_GetCurrentPlayer().GetContainingSet().GetName()

    def Observe(self, tick):
        import MissionLib
        yield 'region', self.Region()
        yield 'stage of the warp', App.Game_GetCurrentPlayer().GetWarpEngineSubsystem().GetWarpState()
        yield 'goals', list(MissionLib.GetGoals())

    def Report(self, entries):
        yield 'regions: %s' % Values(entries, 'region')
        yield 'goals: %s' % Values(entries, 'goals')


class Conversation(Moment):
    """The first officer is one second into a line, and a second line waits."""
    LINES = ('FirstRoundAnswer', 'LampRoundAudio')

    def Reach(self):
        import MissionLib
        MissionLib.StopScenes()
        for line in self.LINES:
            MissionLib.PlayScene(MissionLib.Report('XO', line))
        yield lambda: self.stage.IsPlaying(self.LINES[0]), 5.0
        yield 1.0

    def Observe(self, tick):
        yield 'voice', [line for line in self.LINES if self.stage.IsPlaying(line)]
        if tick >= 8:   # a loaded face is at rest until the next phoneme
            yield 'mouth open', crewmen.Shows(self.stage, crewmen.Get('XO'), 'Speak')
        yield 'someone speaks', App.CharacterClass_IsSomeoneSpeaking()

    def Report(self, entries):
        yield 'the first line ends after %.1f s' % (entries['voice'][1][0] / 32)
        yield 'lines heard: %s' % [line for lines in Values(entries, 'voice') for line in lines]
        yield 'the subtitle is up, and changes with the line: %s' % (
            bool(entries['subtitles'][0][1]) and entries['subtitles'][-2][0] == entries['voice'][-2][0])
        mouth = Values(entries, 'mouth open')
        yield 'her mouth moves, and is closed at the end: %s' % (len(mouth) > 2 and not mouth[-1])


class Call(Moment):
    """The Cold Wick, who is far away, calls the bridge."""
    LINE = 'ColdWickHail'

    def Reach(self):
        import MissionLib
        MissionLib.StopScenes()
        Top().AbortCutscene()
        MissionLib.PlayScene(MissionLib.Say('Corl Desmayne', self.LINE))
        yield lambda: self.stage.IsPlaying(self.LINE), 5.0
        assert App.g_kSetManager.GetSet('RaiderCabin').GetObject('BackgroundModel'), 'his room has no walls'
        yield 1.0

    def Observe(self, tick):
        import LoadBridge
        screen = LoadBridge.GetViewScreen()
        yield 'screen', [screen.GetRemoteCam().GetContainingSet().GetName(), bool(screen.IsStaticOn())]

    def Report(self, entries):
        yield 'the screen shows him in static, and then space: %s' % Values(entries, 'screen')


MOMENTS = {'call': Call, 'freighter': Freighter, 'cutscene': Cutscene, 'fight': Fight, 'warp': Warp, 'conversation': Conversation}
