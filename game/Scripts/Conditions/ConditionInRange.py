"""True while two objects are near each other in the same set."""
import App
from Conditions.TimedCondition import CHECK_INTERVAL, TimedCondition
from Distances import GetDistance


class RangeCondition(TimedCondition):
    """Turns true within fRange and false again beyond fReleaseRange, which keeps a ship from changing its mind over and over
    at the border."""

    def __init__(self, pCodeCondition, sObject, fRange, fReleaseRange):
        super().__init__(pCodeCondition)
        self.sObject = sObject
        self.fRange = fRange
        self.fReleaseRange = fReleaseRange or fRange

    def Check(self):
        self.CheckAfter(CHECK_INTERVAL)
        kObject = App.ObjectClass_GetObject(None, self.sObject)
        fRange = self.fReleaseRange if self.pCodeCondition.GetStatus() else self.fRange
        self.pCodeCondition.SetStatus(bool(kObject and self.IsNear(kObject, fRange)))

    def IsNear(self, kObject, fRange):
        raise NotImplementedError


class ConditionInRange(RangeCondition):
    def __init__(self, pCodeCondition, sObject, sOther, fRange, fReleaseRange=None):
        """The external function "SetTarget" replaces sOther."""
        super().__init__(pCodeCondition, sObject, fRange, fReleaseRange)
        self.sOther = sOther

    def RegisterExternalFunctions(self, pAI):
        pAI.RegisterExternalFunction("SetTarget", {"CodeID": self.pCodeCondition.GetObjID(), "FunctionName": "SetTarget"})

    def SetTarget(self, sName):
        self.sOther = sName

    def GetStatusInfo(self):
        return "%s is %s" % (self.sOther, "in range" if self.pCodeCondition.GetStatus() else "out of range")

    def IsNear(self, kObject, fRange):
        kOther = App.ObjectClass_GetObject(kObject.GetContainingSet(), self.sOther)
        return kOther and GetDistance(kObject, kOther) <= fRange
