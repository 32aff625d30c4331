"""First Round: the Candlewether lies off Helmsreach and gets her orders."""
import App
import MissionLib
import Oriswell1_P
import SnufferAI
import Systems.Oriswell.Oriswell1

MODELS = ("Chandler", "Lampwright", "Snuffer")
FREE_FLIGHT = 120.0     # seconds
BEATEN_HULL = 0.5       # the share of its hull below which the Snuffer gives up
ESCAPE_TIME = 20.0      # seconds until a fleeing Snuffer leaves the region


def PreLoadAssets(kMission):
    for sModel in MODELS:
        MissionLib.PreLoadShip(sModel)


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    Oriswell1_P.LoadPlacements(kSet.GetName())
    MissionLib.PlacePlayer(kSet, "Player Start")
    SendOatsheaf(kMission, kSet, kSet.GetObject("Helmsreach"))
    SendSnuffer(kMission, kSet)
    MissionLib.PlayScene(Briefing(kMission))


def SendOatsheaf(kMission, kSet, kStation):
    """The freighter passes Helmsreach and follows her path out to the lane. Somebody remarks on it when she comes near."""
    kFreighter = MissionLib.PlaceShipAt(kSet, "Chandler", "Oatsheaf", "Oatsheaf Start")
    kFreighter.SetVelocity(App.NiPoint3(-0.6, 0.0, 0.0))
    kAI = App.PlainAI_Create(kFreighter, "Leave")
    kAI.SetScriptModule("FollowWaypoints")
    kAI.GetScriptInstance().SetFirstWaypoint("Oatsheaf Harbour")
    kAI.GetScriptInstance().SetCloseEnough(5.0)
    kFreighter.SetAI(kAI)
    eNear = App.Mission_GetNextEventType()
    kMission.AddPythonFuncHandlerForInstance(eNear, __name__ + ".OatsheafNear")
    MissionLib.WatchAround(kStation, 2.0, kFreighter, eNear, kMission)


def SendSnuffer(kMission, kSet):
    """A raider prowls around the freighter, and keeps away from the Candlewether until she fires on it."""
    kSnuffer = MissionLib.PlaceShipAt(kSet, "Snuffer", "Snuffer 1", "Snuffer Start")
    kSnuffer.SetAI(SnufferAI.CreateAI(kSnuffer, "Oatsheaf", "Candlewether"))
    kSnuffer.AddPythonFuncHandlerForInstance(App.ET_WEAPON_HIT, __name__ + ".SnufferHit")


def SnufferHit(kSnuffer, kEvent):
    kSnuffer.CallNextHandler(kEvent)
    kSnuffer.RemoveHandlerForInstance(App.ET_WEAPON_HIT, __name__ + ".SnufferHit")
    kSnuffer.ClearAI()
    eFireBack = App.Mission_GetNextEventType()
    kSnuffer.AddPythonFuncHandlerForInstance(eFireBack, __name__ + ".SnufferFiresBack")
    MissionLib.CreateTimer(kSnuffer, eFireBack, App.g_kVeldanModule.GetGameTime() + 1.0, 1.0, -1.0)


def SnufferFiresBack(kSnuffer, kEvent):
    """Runs every second. A beaten Snuffer escapes if it can still cloak, and otherwise fights to the end."""
    kPlayer = App.Game_GetCurrentPlayer()
    if not kPlayer or kSnuffer.IsDying():
        return
    if kSnuffer.GetHull().GetConditionPercentage() < BEATEN_HULL and not kSnuffer.GetCloakingSubsystem().IsDisabled():
        kSnuffer.RemoveHandlerForInstance(kEvent.GetEventType(), __name__ + ".SnufferFiresBack")
        Escape(kSnuffer, kPlayer)
    else:
        kSnuffer.TurnTowardLocation(kPlayer.GetWorldLocation())
        kSnuffer.GetPulseWeaponSystem().StartFiring(kPlayer)


def Escape(kSnuffer, kPlayer):
    kSnuffer.GetPulseWeaponSystem().StopFiring()
    kSnuffer.SetAI(SnufferAI.BuildRun(kSnuffer, kPlayer.GetName()))
    kSnuffer.GetCloakingSubsystem().StartCloaking()
    eEscaped = App.Mission_GetNextEventType()
    kSnuffer.AddPythonFuncHandlerForInstance(eEscaped, __name__ + ".SnufferEscaped")
    MissionLib.CreateTimer(kSnuffer, eEscaped, App.g_kVeldanModule.GetGameTime() + ESCAPE_TIME)


def SnufferEscaped(kSnuffer, kEvent):
    kSnuffer.SetDeleteMe(1)


def OatsheafNear(kMission, kEvent):
    App.ProximityCheck_Cast(kEvent.GetProximityCheck()).RemoveAndDelete()
    MissionLib.PlayScene(MissionLib.Subtitle("OatsheafPasses", 4.0))


def Briefing(kMission):
    """The harbour master speaks, the first officer answers, and the player has the helm until the watch ends."""
    kBriefing = App.RKSequence_Create()
    kBriefing.AppendAction(MissionLib.Action("StartCutscene", 1.0), 2.0)
    kBriefing.AppendAction(MissionLib.Say(kMission, "FirstRoundBriefing", 7.5), 1.0)
    kBriefing.AppendAction(MissionLib.Say(kMission, "FirstRoundAnswer", 2.0))
    kBriefing.AppendAction(MissionLib.Action("EndCutscene", 1.0))
    kBriefing.AppendAction(MissionLib.Action("StartCutscene", 1.0), FREE_FLIGHT)
    kBriefing.AppendAction(MissionLib.Action("PlayFanfare", "Dawn"))
    kBriefing.AppendAction(MissionLib.Action("FadeOut", 2.0))
    kBriefing.AppendAction(MissionLib.Action("LoadMission", "Lamplight.Episode1.Mission2.Mission2"), 2.5)
    return kBriefing


def Terminate(kMission):
    MissionLib.StopScenes()
