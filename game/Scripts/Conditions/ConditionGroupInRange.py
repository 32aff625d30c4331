"""True while any member of a group is near an object."""
import App
from Conditions.ConditionInRange import RangeCondition
from Distances import GetDistance


class ConditionGroupInRange(RangeCondition):
    def __init__(self, pCodeCondition, sObject, kGroup, fRange, fReleaseRange=None):
        super().__init__(pCodeCondition, sObject, fRange, fReleaseRange)
        self.iGroup = kGroup.GetObjID()     # a mission's groups end with it

    def IsNear(self, kObject, fRange):
        kGroup = App.ObjectGroup_Cast(App.RKObject_GetRKObjectPtr(self.iGroup))
        tMembers = kGroup.GetActiveObjectTupleInSet(kObject.GetContainingSet()) if kGroup else ()
        return any(kMember.GetName() != self.sObject and GetDistance(kObject, kMember) <= fRange for kMember in tMembers)
