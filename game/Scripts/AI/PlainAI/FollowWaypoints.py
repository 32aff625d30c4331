"""Flies along a path of waypoints, each at its own speed. Done at the last one.

At every waypoint the ship receives ET_AI_REACHED_WAYPOINT, a WaypointEvent."""
import App
from AI.PlainAI import BaseAI


class FollowWaypoints(BaseAI.BaseAI):
    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.sFirst = self.sNext = None
        self.fCloseEnough = 15.0

    def SetFirstWaypoint(self, sName):
        self.sFirst = self.sNext = sName

    def SetCloseEnough(self, fDistance):
        self.fCloseEnough = fDistance

    def Reset(self):
        self.sNext = self.sFirst

    def GetStatusInfo(self):
        return "FollowWaypoints to %s" % self.sNext

    def Fly(self, kShip):
        kWaypoint = self.FindNext(kShip)
        if kWaypoint and BaseAI.GetBearing(kShip, kWaypoint)[1] <= self.fCloseEnough:
            AnnounceArrival(kShip, kWaypoint)
            kWaypoint = kWaypoint.GetNext()
            self.sNext = kWaypoint.GetName() if kWaypoint else None
        if not kWaypoint:
            return BaseAI.US_DONE

        kDirection, fDistance = BaseAI.GetBearing(kShip, kWaypoint)
        BaseAI.Approach(kShip, kDirection, min(kWaypoint.GetSpeed(), BaseAI.GetApproachSpeed(kShip, fDistance)))
        return BaseAI.US_ACTIVE

    def FindNext(self, kShip):
        kSet = kShip.GetContainingSet()
        if not kSet or not self.sNext:
            return None
        return App.Waypoint_Cast(App.PlacementObject_GetObject(kSet, self.sNext))


def AnnounceArrival(kShip, kWaypoint):
    kEvent = App.WaypointEvent_Create()
    kEvent.SetEventType(App.ET_AI_REACHED_WAYPOINT)
    kEvent.SetDestination(kShip)
    kEvent.SetPlacement(kWaypoint)
    App.g_kEventManager.AddEvent(kEvent)
