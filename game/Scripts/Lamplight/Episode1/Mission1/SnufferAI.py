"""A Snuffer that prowls around its prey, runs when a warship comes near, and returns when that has gone."""
import App

PROWL_RADIUS = 60.0
ALARM_RANGE = 30.0      # less than the radius, or it would never dare to circle a prey that has an escort
ALL_CLEAR_RANGE = 150.0


def CreateAI(kShip, sPrey, sThreat):
    kBuilder = App.BuilderAI_Create(kShip, "Snuffer", __name__)
    kBuilder.AddAIBlock("Prowl", "BuildProwl")
    kBuilder.AddDependencyObject("Prowl", "Prey", sPrey)
    kBuilder.AddAIBlock("Run", "BuildRun")
    kBuilder.AddDependencyObject("Run", "Threat", sThreat)
    kBuilder.AddAIBlock("WhenThreatened", "BuildWhenThreatened")
    kBuilder.AddDependency("WhenThreatened", "Run")
    kBuilder.AddDependencyObject("WhenThreatened", "Threat", sThreat)
    kBuilder.AddAIBlock("Choose", "BuildChoose")
    kBuilder.AddDependency("Choose", "WhenThreatened")
    kBuilder.AddDependency("Choose", "Prowl")
    return kBuilder


def BuildProwl(kShip, sPrey):
    kLeaf = App.PlainAI_Create(kShip, "Prowl")
    kLeaf.SetScriptModule("CircleObject")
    kLeaf.GetScriptInstance().SetTarget(sPrey)
    kLeaf.GetScriptInstance().SetRadius(PROWL_RADIUS)
    return kLeaf


def BuildRun(kShip, sThreat):
    kLeaf = App.PlainAI_Create(kShip, "Run")
    kLeaf.SetScriptModule("Flee")
    kLeaf.GetScriptInstance().SetTarget(sThreat)
    return kLeaf


def BuildWhenThreatened(kShip, kRun, sThreat):
    kConditional = App.ConditionalAI_Create(kShip, "WhenThreatened")
    kConditional.SetContainedAI(kRun)
    kConditional.AddCondition(App.ConditionScript_Create("Conditions.ConditionInRange", "ConditionInRange",
                                                         kShip.GetName(), sThreat, ALARM_RANGE, ALL_CLEAR_RANGE))
    kConditional.SetEvaluationFunction(
        lambda bNear: App.ArtificialIntelligence.US_ACTIVE if bNear else App.ArtificialIntelligence.US_DORMANT)
    return kConditional


def BuildChoose(kShip, kWhenThreatened, kProwl):
    kList = App.PriorityListAI_Create(kShip, "Choose")
    kList.AddAI(kWhenThreatened, 1)
    kList.AddAI(kProwl, 2)
    return kList
