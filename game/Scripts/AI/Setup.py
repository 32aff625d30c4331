"""Prepares the AI for a new game or match."""
import importlib

# A mission unloads the modules that it has imported, but ships can keep their trees beyond its end, and a saved game must
# find the classes of their leaves and conditions. Modules that are imported before the game starts stay.
SHARED_MODULES = (
    "AI.Fighter",
    "AI.PlainAI.AttackRun",
    "AI.PlainAI.CircleObject",
    "AI.PlainAI.Escape",
    "AI.PlainAI.Flee",
    "AI.PlainAI.FollowWaypoints",
    "AI.PlainAI.Intercept",
    "AI.PlainAI.Pursue",
    "AI.PlainAI.Stay",
    "AI.PlainAI.WarpOut",
    "AI.Preprocessors",
    "Conditions.ConditionBeaten",
    "Conditions.ConditionGroupInRange",
    "Conditions.ConditionInRange",
    "Conditions.ConditionTorpsReady",
)


def GameInit():
    for sModule in SHARED_MODULES:
        importlib.import_module(sModule)
