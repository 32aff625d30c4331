"""A proximity check in a ship's way, and a remark when she reaches it."""
import App

g_iRemarks = 0


def Lay(kMission, kShip, fSeconds):
    """She is to reach it after so many seconds at her present velocity."""
    kPlace, kVelocity = kShip.GetWorldLocation(), kShip.GetVelocity()
    eNear = App.Mission_GetNextEventType()
    kMission.AddPythonFuncHandlerForInstance(eNear, __name__ + ".Near")
    kCheck = App.ProximityCheck_Create(eNear, kMission)
    fAhead = 2.0 * fSeconds
    kCheck.SetTranslateXYZ(kPlace.x + kVelocity.x * fAhead, kPlace.y + kVelocity.y * fAhead, kPlace.z + kVelocity.z * fAhead)
    kCheck.UpdateNodeOnly()
    kCheck.SetRadius(kVelocity.Length() * fSeconds)
    kCheck.SetIgnoreObjectSize(1)
    kCheck.AddObjectToCheckList(kShip, App.ProximityCheck.TT_INSIDE)
    kShip.GetContainingSet().GetProximityManager().AddObject(kCheck)


def Near(kMission, kEvent):
    global g_iRemarks
    g_iRemarks += 1
    App.ProximityCheck_Cast(kEvent.GetProximityCheck()).RemoveAndDelete()
    kLine = App.SubtitleAction_CreateC("She passes the buoy.")
    kLine.SetDuration(2.0)
    kLine.Play()
