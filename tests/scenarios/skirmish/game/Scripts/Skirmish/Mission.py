"""Three Lampwrights and three Snuffers meet in a field of rocks."""
import random

import App
import MissionLib
from AI import Fighter

TRIMMERS = ("Candlewether", "Tallow", "Rushlight")
SNUFFERS = ("Snuffer 1", "Snuffer 2", "Cold Wick")
ROCK_COUNT, ROCK_SIZE = 40, 4.5
FIELD = (22.0, 22.0, 8.0)   # half the sides of a box
PARTING_TIME = 2.0          # seconds; two hulls that touch again sooner are still in the same blow

g_lBlows = []       # pairs of the names of a ship and of what it has hit
g_dLastTouch = {}   # game times, by such pairs


def PreLoadAssets(kMission):
    pass


def Initialize(kMission):
    kSet = App.SetClass_Create()
    App.g_kSetManager.AddSet(kSet, "Field")
    App.g_kSetManager.MakeRenderedSet("Field")
    kSet.SetProximityManagerActive(1)
    kSet.CreateAmbientLight(1.0, 1.0, 1.0, 1.0, "Light")

    kRandom = random.Random(1)
    for iRock in range(ROCK_COUNT):
        MissionLib.PlaceRock(kSet, "Rock %d" % iRock, iRock, [kRandom.uniform(-fHalf, fHalf) for fHalf in FIELD], ROCK_SIZE)
    kTrimmers = MissionLib.AddNames(kMission.GetFriendlyGroup(), *TRIMMERS)
    kSnuffers = MissionLib.AddNames(kMission.GetEnemyGroup(), *SNUFFERS)
    AddSide(kSet, "Lampwright", TRIMMERS, -1.0, kSnuffers)
    AddSide(kSet, "Snuffer", SNUFFERS, 1.0, kTrimmers)


def AddSide(kSet, sClass, tNames, fSide, kEnemies):
    """They start on either side of the field, and aim at hulls so that the beaten have time to flee."""
    for iShip, sName in enumerate(tNames):
        kShip = MissionLib.PlaceShip(kSet, sClass, sName, (20.0 * (iShip - 1), fSide * (FIELD[1] + 20.0), 0.0), (0.0, -fSide, 0.0))
        kShip.SetAI(Fighter.CreateAI(kShip, kEnemies, sPost="Rock 0", tAimAt=(App.CT_HULL_SUBSYSTEM,)))
        kShip.AddPythonFuncHandlerForInstance(App.ET_OBJECT_COLLISION, __name__ + ".NoteBlow")


def NoteBlow(kShip, kEvent):
    kOther = App.ObjectClass_Cast(kEvent.GetSource())
    tPair = (kShip.GetName(), kOther and kOther.GetName())
    if MissionLib.GetTime() > g_dLastTouch.get(tPair, -PARTING_TIME) + PARTING_TIME:
        g_lBlows.append(tPair)
    g_dLastTouch[tPair] = MissionLib.GetTime()
    kShip.CallNextHandler(kEvent)


def Terminate(kMission):
    pass
