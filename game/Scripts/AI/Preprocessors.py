"""Preprocessors that the program replaces with built-in ones of the same name.

Their methods never run. The program reads the attributes once, when the node is added to its parent or given to a ship, and
only if they have exactly the right type: 200 is not a float."""
import App

PS = App.PreprocessingAI


def Wrap(kPreprocessor, kContainedAI):
    """Returns a node that runs the preprocessor before the contained AI."""
    kNode = App.PreprocessingAI_Create(kContainedAI.GetObject(), type(kPreprocessor).__name__)
    kNode.SetPreprocessingMethod(kPreprocessor, "Update")
    kNode.SetContainedAI(kContainedAI)
    return kNode


class AvoidObstacles:
    """Takes over the helm while the ship is about to hit something. Put it innermost, around the flying only."""


class ManagePower:
    """Shares out the ship's power according to the charge of its main battery."""

    def __init__(self, bConservePower=0):
        self.bConservePower = bConservePower


class SelectTarget:
    """Chooses a member of the group, makes it the ship's target and passes its name to "SetTarget" of the nodes below."""

    def __init__(self, kTargetGroup):
        self.pTargetGroup = kTargetGroup
        self.bSetShipTarget = 1
        self.bCallSetTargetFunctions = 1
        self.bCallSetTargetFuncsWithNoTarget = 0
        self.bIgnoreSensors = 0
        self.eNoTargetPreprocessStatus = PS.PS_SKIP_DORMANT
        self.eNoTargetNoShipTargetPreprocessStatus = PS.PS_SKIP_DORMANT

        # What counts for a candidate. A negative factor counts against it.
        self.fDistanceFactor = 1.0      # 1 within 30 units, 0.5 at 60
        self.fInFrontFactor = 1.0       # 1 ahead, -1 astern
        self.fIsTargetFactor = 0.0      # 1 for the present target
        self.fShieldFactor = 0.0        # these three are 1 for an undamaged ship
        self.fWeaponsFactor = 0.0
        self.fHullFactor = 0.0
        self.fDamageFactor = 2.0        # 1 when it has dealt as much damage as this ship's hull can take
        self.fPriorityFactor = 0.0      # the item "Priority" in an ObjectGroupWithInfo
        self.fPopularityFactor = 0.0    # the number of other ships that target it
