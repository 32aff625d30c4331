"""Flies to where the target is going to be. Done within the intercept distance."""
import App
from AI.PlainAI import BaseAI

LONGEST_LEAD = 10.0  # seconds; the target will have changed course by then


class Intercept(BaseAI.TargetedAI):
    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.fInterceptDistance = 60.0

    def SetInterceptDistance(self, fDistance):
        """The distance is between the centres of the two objects."""
        self.fInterceptDistance = fDistance

    def FlyAt(self, kShip, kTarget):
        kDirection, fDistance = BaseAI.GetBearing(kShip, kTarget)
        if fDistance <= self.fInterceptDistance:
            return BaseAI.US_DONE

        fSpeed = 1.0 + BaseAI.GetApproachSpeed(kShip, fDistance - self.fInterceptDistance)
        kMoving = App.PhysicsObjectClass_Cast(kTarget)
        if kMoving:
            fSpeed += max(kMoving.GetVelocityRK().Dot(kDirection), 0.0)
            kDirection = self.GetCourse(kShip, kMoving)
        BaseAI.Approach(kShip, kDirection, fSpeed)
        return BaseAI.US_ACTIVE

    def GetCourse(self, kShip, kTarget):
        """Returns the unit direction that leads ahead of a moving target."""
        kCourse, fDistance = BaseAI.GetBearing(kShip, kTarget)
        kCourse.Scale(fDistance)
        kCourse.Add(self.GetLead(kShip, kTarget, fDistance))
        kCourse.Unitize()
        return kCourse

    def GetLead(self, kShip, kTarget, fDistance):
        kLead = kTarget.GetVelocityRK()
        kLead.Scale(min(0.5 * fDistance / max(kShip.GetVelocity().Length(), kLead.Length(), 1.0), LONGEST_LEAD))
        return kLead
