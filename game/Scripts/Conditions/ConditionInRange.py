"""True while two objects are near each other in the same set."""
import App
from Conditions.TimedCondition import TimedCondition

CHECK_INTERVAL = 0.25  # seconds of game time


class ConditionInRange(TimedCondition):
    def __init__(self, pCodeCondition, sObject, sOther, fRange, fReleaseRange=None):
        """The condition turns true within fRange and false again beyond fReleaseRange, which keeps a ship from changing its
        mind over and over at the border. The external function "SetTarget" replaces sOther."""
        super().__init__(pCodeCondition)
        self.sObject = sObject
        self.sOther = sOther
        self.fRange = fRange
        self.fReleaseRange = fReleaseRange or fRange

    def RegisterExternalFunctions(self, pAI):
        pAI.RegisterExternalFunction("SetTarget", {"CodeID": self.pCodeCondition.GetObjID(), "FunctionName": "SetTarget"})

    def SetTarget(self, sName):
        self.sOther = sName

    def GetStatusInfo(self):
        return "%s is %s" % (self.sOther, "in range" if self.pCodeCondition.GetStatus() else "out of range")

    def Check(self):
        self.CheckAfter(CHECK_INTERVAL)
        self.pCodeCondition.SetStatus(self.IsWithin(self.fReleaseRange if self.pCodeCondition.GetStatus() else self.fRange))

    def IsWithin(self, fRange):
        kObject = App.ObjectClass_GetObject(None, self.sObject)
        kOther = kObject and App.ObjectClass_GetObject(kObject.GetContainingSet(), self.sOther)
        if not kOther:
            return False
        kOffset = kOther.GetWorldLocation()
        kOffset.Subtract(kObject.GetWorldLocation())
        return kOffset.Length() <= fRange
