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


class FireScript:
    """Keeps weapon systems firing at one object. As it is created, it shoots to kill."""

    def __init__(self, lWeapons, fRange, sTarget=None):
        """Below a SelectTarget the target may be left out. It is done when its target is not in the ship's set."""
        self.sTarget = sTarget
        self.lWeapons = list(lWeapons)
        self.fMaxFiringRange = float(fRange)
        self.bEnabled = 1
        self.bCallUsingWeaponTypeFunc = 1

        # What it aims at. The first of these that applies decides; without any, the ship's own target subsystem.
        self.lTargetSubsystems = []             # pairs of a class type and a weight, the most wanted first
        self.bChooseSubsystemTargets = 0        # whatever is most worthwhile
        self.bHullSelectedChooseAlternate = 1   # the same, but only while the ship's target subsystem is the hull
        self.bDisableFirst = 0                  # prefer subsystems that still work
        self.bAttackDisabledSubsystems = 1      # 0: disable but do not kill, with few and weak torpedoes
        self.bAttackIfNoSubsystemsLeft = 1

        self.fFireDotThreshold = 0.95           # for aimed weapons: the cosine of the largest error
        self.bChangePowerSetting = 0
        self.bHighPower = 0
        self.bSmartPhasers = 1                  # save the charge at long range
        self.bChooseTorpsWisely = 0             # every change of type empties the tubes
        self.bDumbFireTorps = 0
        self.eTractorBeamMode = App.TractorBeamSystem.TBS_HOLD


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
