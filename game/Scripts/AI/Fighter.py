"""The tree of every ship that fights. The first branch that applies has the helm:

    ManagePower
        1. when beaten:               Escape
        2. when an enemy is near:     SelectTarget
            1. able to fire:              FireScript
                1. hurt, and so ordered:      Ambush
                2. with torpedoes ready:      StandOff
                3. when a torpedo comes:      Dodge
                4. with tubes that work:      StandOff
                5. otherwise:                 CircleObject with beams, AttackRun with bolts
            2. otherwise:                 Escape, until its crew have mended something to fight with
        3. otherwise:                 CircleObject around its post, or Stay

Each leaf has an AvoidObstacles of its own, so that the ship goes on firing while it dodges."""
import dataclasses

import App
from AI import Preprocessors

FIRING_RANGE = 150.0
PATROL_RADIUS = 60.0
BROADSIDE_RADIUS = 25.0
AMBUSH_TIME = 16.0      # seconds, the first five of which it takes to fade out
PURSUIT_FACTOR = 1.5    # an enemy is given up at this multiple of the alarm range

# The blocks in building order, each with the blocks whose AIs it takes.
BLOCKS = (
    ("Escape", ()),
    ("Manoeuvres", ()),
    ("Attack", ("Manoeuvres",)),
    ("Patrol", ()),
    ("Root", ("Escape", "Attack", "Patrol")),
)


@dataclasses.dataclass
class Orders:
    kEnemies: App.ObjectGroup
    sPost: str = None           # the object that it circles while no enemy is near
    fAlarmRange: float = 250.0
    fBeatenHull: float = 0.15   # the share of its hull or its power plant below which it escapes, if it can cloak
    tAimAt: tuple = ()          # class types of subsystems; without any it chooses by itself
    tAmbushHulls: tuple = ()    # each time its hull falls below one of these shares, it vanishes and comes back from astern


def CreateAI(kShip, kEnemies, **dOrders):
    """The ship must be in a set. See Orders for the further arguments."""
    kBuilder = App.BuilderAI_Create(kShip, "Fighter", __name__)
    kOrders = Orders(kEnemies, **dOrders)
    for sBlock, tParts in BLOCKS:
        kBuilder.AddAIBlock(sBlock, "Build" + sBlock)
        for sPart in tParts:
            kBuilder.AddDependency(sBlock, sPart)
        kBuilder.AddDependencyObject(sBlock, "Orders", kOrders)
    return kBuilder


def CreatePatrol(kShip, sPost):
    """The last branch alone, for a ship that keeps the peace."""
    if not sPost:
        return Fly(kShip, "Patrol", "Stay")
    return Fly(kShip, "Patrol", "CircleObject", Target=sPost, Radius=PATROL_RADIUS)


def IsBeaten(sShip):
    """Whether the ship is dead, has left, or has vanished in order to escape."""
    kShip = App.ShipClass_GetObject(None, sShip)
    return bool(not kShip or kShip.IsDying() or kShip.IsCloaked() and kShip.GetCloakingSubsystem().IsTryingToCloak())


# -- Blocks -------------------------------------------------------------------------------------------------------------------

def BuildEscape(kShip, kOrders):
    return When("ConditionBeaten", (kShip.GetName(), kOrders.fBeatenHull), Fly(kShip, "Escape", "Escape"))


def BuildManoeuvres(kShip, kOrders):
    sShip, bTubes = kShip.GetName(), bool(kShip.GetTorpedoSystem())
    lManoeuvres = []
    if kOrders.tAmbushHulls:
        lManoeuvres.append(When("ConditionWornDown", (sShip, kOrders.tAmbushHulls, AMBUSH_TIME), Fly(kShip, "Ambush", "Ambush")))
    if bTubes:
        lManoeuvres.append(When("ConditionTorpsReady", (sShip, App.RKPoint3_GetModelForward()), Fly(kShip, "Volley", "StandOff")))
    lManoeuvres.append(When("ConditionTorpedoComing", (sShip,), Fly(kShip, "Dodge", "Dodge")))
    if bTubes:
        lManoeuvres.append(When("ConditionArmed", (sShip, App.CT_TORPEDO_SYSTEM), Fly(kShip, "Reload", "StandOff")))
    if kShip.GetPhaserSystem():
        lManoeuvres.append(Fly(kShip, "Broadside", "CircleObject", Radius=BROADSIDE_RADIUS))
    else:
        lManoeuvres.append(Fly(kShip, "Attack", "AttackRun"))
    return FirstOf(kShip, "Manoeuvres", *lManoeuvres)


def BuildAttack(kShip, kManoeuvres, kOrders):
    """No event wakes a SelectTarget when an enemy comes into sensor range, so it ignores the sensors and a condition decides."""
    tWeapons = (kShip.GetPhaserSystem(), kShip.GetTorpedoSystem(), kShip.GetPulseWeaponSystem())
    kFire = Preprocessors.FireScript(filter(None, tWeapons), FIRING_RANGE)
    kFire.bChooseTorpsWisely = 1
    kFire.fFireDotThreshold = 0.98
    kFire.lTargetSubsystems = [(eType, 1.0) for eType in kOrders.tAimAt]

    kSelect = Preprocessors.SelectTarget(kOrders.kEnemies)
    kSelect.bIgnoreSensors = 1
    kSelect.fInFrontFactor = 0.2        # or it would change its mind on every attack run
    kSelect.fIsTargetFactor = 0.3
    kSelect.fDamageFactor = 12.0        # whoever shoots at it soon has its attention
    kSelect.fPopularityFactor = -0.2

    kFight = When("ConditionArmed", (kShip.GetName(),), Preprocessors.Wrap(kFire, kManoeuvres))
    kAttack = Preprocessors.Wrap(kSelect, FirstOf(kShip, "Fight or flight", kFight, Fly(kShip, "Withdraw", "Escape")))
    fRange = kOrders.fAlarmRange
    return When("ConditionGroupInRange", (kShip.GetName(), kOrders.kEnemies, fRange, PURSUIT_FACTOR * fRange), kAttack)


def BuildPatrol(kShip, kOrders):
    """It stays where it is once its post has gone."""
    return FirstOf(kShip, "Wait", CreatePatrol(kShip, kOrders.sPost), CreatePatrol(kShip, None))


def BuildRoot(kShip, kEscape, kAttack, kPatrol, kOrders):
    return Preprocessors.Wrap(Preprocessors.ManagePower(), FirstOf(kShip, "Choose", kEscape, kAttack, kPatrol))


# -- Nodes --------------------------------------------------------------------------------------------------------------------

def Fly(kShip, sName, sLeaf, **dSettings):
    """A leaf of AI.PlainAI that avoids obstacles. A setting X is passed to its method SetX."""
    kLeaf = App.PlainAI_Create(kShip, sName)
    kLeaf.SetScriptModule(sLeaf)
    for sSetting, kValue in dSettings.items():
        getattr(kLeaf.GetScriptInstance(), "Set" + sSetting)(kValue)
    return Preprocessors.Wrap(Preprocessors.AvoidObstacles(), kLeaf)


def When(sCondition, tArguments, kAI):
    """Runs the AI while the condition of that name is true, and is dormant otherwise."""
    kNode = App.ConditionalAI_Create(kAI.GetObject(), sCondition)
    kNode.SetContainedAI(kAI)
    kNode.AddCondition(App.ConditionScript_Create("Conditions." + sCondition, sCondition, *tArguments))
    kNode.SetEvaluationFunction(lambda bTrue: kNode.US_ACTIVE if bTrue else kNode.US_DORMANT)
    return kNode


def FirstOf(kShip, sName, *tAIs):
    kList = App.PriorityListAI_Create(kShip, sName)
    for iPriority, kAI in enumerate(tAIs):
        kList.AddAI(kAI, iPriority)
    return kList
