"""A game with a ship, and what a mission may keep in its variables."""
import sys

import App
import nt

sys.path.append('Scripts/Hold')

# Each load begins these anew, but no save may.
g_iLog = nt.open('Custom/Log.txt', nt.O_WRONLY | nt.O_CREAT | nt.O_TRUNC)
App.g_kConfigMapping.SetStringValue('Voyage', 'Log', 'empty')
App.g_kConfigMapping.SaveConfigFile('Custom/Voyage.cfg')
print(' ', flush=True)

g_kKept = None
g_dWatch = None
Oath = None


def Initialize(kGame):
    global g_dWatch
    import MissionLib
    kSet = App.SetClass_Create()
    App.g_kSetManager.AddSet(kSet, 'Roads')
    kGame.SetPlayer(MissionLib.PlaceShip(kSet, 'Taper', 'Oatsheaf', (0, 0, 0)))
    g_dWatch = {'Oatsheaf': 'Pim'}


def Terminate(kGame):
    pass


class Reminder:
    """Looks at the game again when it is loaded."""

    def __init__(self, pcWhat):
        self.pcWhat = pcWhat

    def __setstate__(self, dState):
        self.pcWhat = dState['pcWhat']
        self.kSeen = eval(self.pcWhat)


def MakeOath():
    global Oath
    from collections import namedtuple
    Oath = namedtuple('Oath', 'pcWords')
    return Oath('by the Great Light')


def MakeSignal():
    global Signal

    def Signal():
        pass
    return Signal


def TypeOath():
    """As in the console."""
    import __main__
    exec('class Oath: pass', vars(__main__))
    return __main__.Oath()


def Muster():
    import Muster
    return Muster.g_pcCaptain


def MeetRaider():
    import MissionLib
    MissionLib.PlaceShip(App.g_kSetManager.GetSet('Roads'), 'Taper', 'Raider', (0, 500, 0))
    import Chase


def SinkRaider():
    App.g_kSetManager.GetSet('Roads').DeleteObjectFromSet('Raider')


def SleepAboard():
    import Mate
    return Mate.Berth.Sleeper()


def FetchCargo():
    """Its module lies in a folder that only this one leads to, and a load needs it before."""
    import Cargo
    return Cargo.Cargo()


def ThinkOf(kThing):
    """Has the player's ship steered by somebody who keeps it."""
    kShip = App.ShipClass_GetObject(None, 'Oatsheaf')
    kAI = App.PlainAI_Create(kShip, 'Stay')
    kAI.SetScriptModule('Stay')
    kAI.GetScriptInstance().kThought = kThing
    kShip.SetAI(kAI)


def Order(kThing):
    """Has it waiting in a scene."""
    kScene = App.RKSequence_Create()
    kScene.AddAction(App.RKScriptAction_Create('Voyage', 'Obey', kThing), None, 1000.0)
    kScene.Play()


class Watch:
    """Stays behind in modules that outlive the mission, and as a condition that nobody ends."""

    def __init__(self, kCondition=None):
        self.kCondition = kCondition
        self.pcOath = 'by the Great Light'

    def Activate(self):
        pass


def LeaveBehind():
    import MissionLib
    kWatch = Watch()
    MissionLib.g_lWatch = [kWatch, kWatch.Activate, Watch, 'oats']
    App.ConditionScript_Create('Voyage', 'Watch')


def PlaySong():
    """Its file is still being decoded when the game is saved."""
    App.RKSound_Create('data/Sounds/Music/Watch.flac', 'Song', 0).Load()


def LoseAll():
    """Objects that have gone since, kept in every way."""
    import MissionLib
    kSet = App.SetClass_Create()
    App.g_kSetManager.AddSet(kSet, 'Shoals')
    lShips = [MissionLib.PlaceShip(kSet, 'Taper', 'Wreck %d' % i, (0, 0, 100 * i)) for i in range(3)]
    lShips[2].pcCargo = 'oats'
    lShips[0].SetAI(App.PlainAI_Create(lShips[0], 'Drift'))
    kSong = App.RKSound_Create('data/Sounds/Music/Dawn.flac', 'Dirge', 0)
    kAction = App.RKSequence_Create()
    dLost = {
        'a set': kSet, 'a ship': lShips[0], 'her hull': lShips[0].GetHull(),
        'her AI': lShips[0].GetAI(), 'a sound': kSong, 'an action': kAction,
        'a call': lShips[0].GetName, 'ships': tuple(lShips), 'sunk': set(lShips), 'cargo': {lShips[2]: 'oats'},
    }
    App.g_kSetManager.DeleteSet('Shoals')
    App.g_kSoundManager.DeleteSound('Dirge')
    kAction.Completed()
    return dLost
