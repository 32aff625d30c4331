"""What the captain could do better when his ship is lost. He is told what beat her, but not the same thing again on his next try."""
import App
import Targeting
from Bridge import Remarks
from Distances import GetDistance
from Missions.Scenes import FIGHTING_RANGE

MANY_TORPEDOES = 20


def HadBrokenShields(kPlayer):
    return not kPlayer.GetShields() or kPlayer.GetShields().IsDisabled()


def FoughtMany(kPlayer):
    return sum(GetDistance(kPlayer, kEnemy) < FIGHTING_RANGE for kEnemy in Targeting.FindEnemies(kPlayer)) > 1


def KeptTorpedoes(kPlayer):
    kTubes = kPlayer.GetTorpedoSystem()
    return bool(kTubes) and kTubes.GetNumAvailableTorpsToType(0) > MANY_TORPEDOES


def FiresPairs(kPlayer):
    kTubes = kPlayer.GetTorpedoSystem()
    return bool(kTubes) and kTubes.GetFiringChainMode() > 0


def HadUsualPower(kPlayer):
    return bool(kPlayer.GetShields()) and kPlayer.GetShields().GetPowerPercentageWanted() <= 1.0


# By text key, when each of them holds. What weighs most comes first.
UNDER_FIRE = {
    "HintPairs": FiresPairs,
    "LostShields": HadBrokenShields,
    "LostToMany": FoughtMany,
    "LostUnderFire": lambda kPlayer: True,
    "LostWithPower": HadUsualPower,
    "LostWithTorpedoes": KeptTorpedoes,
}

g_lGiven = []   # stays in memory when a saved game is loaded
NonSerializedObjects = ("UNDER_FIRE", "g_lGiven")


def Choose(kWreck):
    """Returns a text key."""
    if not Remarks.IsUnderFire():
        return "LostAground"
    lFitting = [sKey for sKey, fnHolds in UNDER_FIRE.items() if fnHolds(App.ShipClass_Cast(kWreck))]
    if all(sKey in g_lGiven for sKey in lFitting):
        del g_lGiven[:]
    g_lGiven.append(next(sKey for sKey in lFitting if sKey not in g_lGiven))
    return g_lGiven[-1]
