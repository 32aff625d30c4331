"""True for a moment when a ship sees a torpedo coming that is worth dodging: the nearer it is and the weaker the shields, the more
so."""
import App
from AI.PlainAI.Dodge import FindTorpedo
from Conditions.TimedCondition import CHECK_INTERVAL, TimedCondition

NEAR, FAR, WEAK, STRONG, DODGE, CARRY_ON = range(6)     # sets of the fuzzy logic
SECONDS = 1.0, 5.0      # until the hit: where a torpedo is wholly near, and where it is wholly far
SHIELDS = 0.2, 0.8      # the shares of their strength at which they are wholly weak, and wholly strong
LONGEST_DODGE, PAUSE = 2.0, 10.0    # seconds; who only dodged would never fire at an enemy that launches torpedo after torpedo


class ConditionTorpedoComing(TimedCondition):
    fDodgeStart = -PAUSE    # game time. Older saved games lack it

    def __init__(self, pCodeCondition, sShip):
        super().__init__(pCodeCondition)
        self.sShip = sShip
        self.kLogic = App.FuzzyLogic()
        self.kLogic.SetMaxRules(4)
        for eInput, eOutput in ((NEAR, DODGE), (FAR, CARRY_ON), (WEAK, DODGE), (STRONG, CARRY_ON)):
            self.kLogic.AddRule(eInput, eOutput)

    def Check(self):
        self.CheckAfter(CHECK_INTERVAL)
        kShip = App.ShipClass_GetObject(None, self.sShip)
        kTorpedo, fSeconds = FindTorpedo(kShip) if kShip else (None, 0.0)
        fNow = App.g_kVeldanModule.GetGameTime()
        if kTorpedo and fNow >= self.fDodgeStart + PAUSE and self.IsWorthDodging(fSeconds, GetShieldShare(kShip)):
            self.fDodgeStart = fNow
        self.pCodeCondition.SetStatus(bool(kTorpedo and fNow < self.fDodgeStart + LONGEST_DODGE))

    def IsWorthDodging(self, fSeconds, fShields):
        for tSets, fValue, tBoundaries in (((NEAR, FAR), fSeconds, SECONDS), ((WEAK, STRONG), fShields, SHIELDS)):
            for eSet, fShare in zip(tSets, App.FuzzyLogic_BreakIntoSets(fValue, tBoundaries)):
                self.kLogic.SetPercentageInSet(eSet, fShare)
        return self.kLogic.GetResultBySet(DODGE) > self.kLogic.GetResultBySet(CARRY_ON)


def GetShieldShare(kShip):
    kShields = kShip.GetShields()
    return kShields.GetShieldPercentage() if kShields and kShields.IsOn() and not kShields.IsDisabled() else 0.0
