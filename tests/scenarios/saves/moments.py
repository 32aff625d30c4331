"""The moments that are saved. They ask as little of the campaign as they can, so that its missions are free to change."""
import App

FIRST_MISSION = 'Lamplight.Episode1.Mission1.Mission1'
OTHER_MISSION = 'Lamplight.Episode1.Mission2.Mission2'


def Top():
    return App.TopWindow_GetTopWindow()


def Mission():
    game = App.Game_GetCurrentGame()
    episode = game and game.GetCurrentEpisode()
    return episode and episode.GetCurrentMission()


def WaitForMission(stage, script):
    yield lambda: Mission() and Mission().GetScript() == script and Mission().AreAssetsLoaded(), 60.0
    yield 2


def StartCampaign(stage):
    yield 1
    event = App.RKStringEvent_Create()
    event.SetEventType(App.ET_NEW_GAME)
    event.SetDestination(Top().FindMainWindow(App.MWT_OPTIONS))
    event.SetString('Lamplight.Lamplight')
    App.g_kEventManager.AddEvent(event)
    yield from WaitForMission(stage, FIRST_MISSION)


class Moment:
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
    """The Oatsheaf is under way during the briefing, two seconds before she passes a buoy."""

    def Reach(self):
        import Buoy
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

    def Reach(self):
        import MissionLib
        MissionLib.StopScenes()
        Top().AbortCutscene()
        Top().AbortFade()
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


MOMENTS = {'freighter': Freighter, 'cutscene': Cutscene}
