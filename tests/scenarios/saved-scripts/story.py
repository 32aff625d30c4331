"""What scripts hold is saved by one program and is there in the next one, with everything that belongs together. What could
not be there is refused at the save."""
import importlib
import re

import App

NEXT = 'next'   # the first save of a new game, when that of the others has ended
CURSE = 'curse' # that game has left something that cannot be loaded again

# What a variable of a running game holds, and whether that can be loaded: the load has the game and its ships before the
# variables, but neither the player nor what belongs to a ship.
VARIABLES = {
    'campaign': "Reminder('App.Game_GetCurrentGame().GetScript()')",
    'ship': "Reminder('App.ShipClass_GetObject(None, \"Oatsheaf\").GetName()')",
    'song': "PlaySong() or Reminder('App.g_kSoundManager.GetSound(\"Song\").Play() > 0')",
    'mass': "Reminder('App.ShipClass_GetObject(None, \"Oatsheaf\").GetShipProperty().GetMass() > 0')",
    'lost': 'LoseAll()',
    'hull': "Reminder('App.ShipClass_GetObject(None, \"Oatsheaf\").GetHull().GetCondition()')",
    'player': "Reminder('App.Game_GetCurrentPlayer().GetName()')",
    'view': "Reminder('App.g_kSetManager.GetRenderedSet().GetName()')",
    'variable': "Reminder('g_dWatch[\"Oatsheaf\"]')",
    'file': "Reminder('nt.write(g_iLog, \"loaded\")')",
    'class': 'MakeOath()',
    'function': '[MakeSignal()]',
    'console': 'TypeOath()',
    'output': 'sys.stdout',
    'module': 'Muster()',
    'thought': "ThinkOf(Reminder('App.Game_GetCurrentPlayer().GetName()'))",
    'order': 'Order(i for i in ())',
    NEXT: 'None',
    CURSE: 'None',
    'cargo': 'Order(FetchCargo())',
    'raider': 'MeetRaider()',
    'sunk': 'SinkRaider()',
    'berth': 'SleepAboard()',
}
LOADABLE = ('cargo', 'campaign', 'ship', 'song', 'mass', 'lost', NEXT, CURSE, 'raider')


def direct(director):
    for part in ('save', 'load', 'play', 'resume', 'change'):
        program = director.Start(part, {'window': False})
        yield program.HasEnded, 60.0
        for line in program.ReadOutput().splitlines():
            if line and not line.startswith((' ', 'Traceback')):
                director.Log(part, 'printed:', re.sub(r" from '.*?'", '', line))     # Python 3.13 names the module's file, too
    program = director.Start('settings', {'window': False, 'environment': {'DEBUG_OUTPUT': '1'}})
    yield program.HasEnded, 60.0
    director.Log("a save is tried because of the player's settings:", 'because KeyConfig is no script' in program.ReadOutput())


def save(stage):
    import Ledger
    Ledger.Fill()
    yield stage.SaveGame('game')
    for line in Ledger.Describe():
        stage.Log(line)
    yield 1
    stage.Log('heard', Ledger.Heard())


def load(stage):
    yield stage.LoadGame('game')
    import Ledger
    for line in Ledger.Describe():
        stage.Log(line)
    yield 1
    stage.Log('heard', Ledger.Heard())


def play(stage):
    import nt
    yield 1
    App.Game_Create('Voyage')
    yield 1
    import Voyage
    nt.write(Voyage.g_iLog, 'set sail')
    App.g_kConfigMapping.SetStringValue('Voyage', 'Log', 'begun')
    App.g_kConfigMapping.SaveConfigFile('Custom/Voyage.cfg')
    print('The log has been begun.')
    for name, value in VARIABLES.items():
        if name == NEXT:
            stage.Log('log:', open('Custom/Log.txt').read(), 'Log=begun' in open('Custom/Voyage.cfg').read())
            Voyage.LeaveBehind()
            kCurse = Voyage.Reminder('App.ShipClass_GetObject(None, "Raider").GetName()')
            del Voyage
            App.Game_GetCurrentGame().Terminate()
            yield 2
            App.Game_Create('Voyage')
            yield 1
            import Voyage
        Voyage.g_kKept = kCurse if name == CURSE else eval(value, vars(Voyage))
        yield stage.SaveGame(name)


def resume(stage):
    for name in LOADABLE:
        yield stage.LoadGame(name)
        import Voyage
        if name == 'lost':
            lost = Voyage.g_kKept
        elif name in (NEXT, CURSE):
            import MissionLib
            first, *others = MissionLib.g_lWatch
            stage.Log('left behind:', first and first.pcOath, others == [first and first.Activate, first and type(first), 'oats'])
        elif Voyage.g_kKept:
            stage.Log('%s:' % name, Voyage.g_kKept.kSeen)
    for what, thing in lost.items():
        stage.Log(what, 'is nothing:' if thing == None else '=', len(thing) if hasattr(thing, '__len__') else thing)
    stage.Log(lost['cargo'][lost['ships'][2]], lost['ships'][2].pcCargo)


def change(stage):
    """A script of the game that somebody has changed is tried like his own."""
    with open('Scripts/AI/PlainAI/Stay.py', 'a') as file:
        file.write('import App\ng_pcHarbour = App.g_kSetManager.GetSet("Harbour").GetName()\n')
    yield 1
    App.g_kSetManager.AddSet(App.SetClass_Create(), 'Harbour')
    import AI.PlainAI.Stay
    App.g_kSetManager.DeleteSet('Harbour')
    yield stage.SaveGame('changed')


def settings(stage):
    import KeyConfig
    with open('Scripts/KeyConfig.py', 'a') as file:
        file.write("g_pcLayout = 'German'\n")
    importlib.reload(KeyConfig)
    yield stage.SaveGame('layout')
