"""The order and timing of a warp. The program makes the pieces, and calls SetupSequence when the warp is played."""
import importlib

import App
import Camera

STRETCH_TIME = 0.3          # seconds
LEAP_TIME = 2.0
SHRINK_TIME = 0.5
BERTH_SPACING = 8.0         # between the points at which the players of a match arrive


def SetupSequence(kWarp):
    """Links nothing if the destination cannot be built or cannot take the ship. The ship then stays where it is."""
    sRegion = kWarp.GetDestination()
    BuildRegion(None, sRegion)
    CheckNameIsFree(kWarp.GetShip(), kWarp.GetDestinationSet())
    if App.g_kVeldanModule.IsMultiplayer():
        ChooseExitPoint(kWarp)
    Piece = kWarp.GetWarpSequencePiece
    for kAction, fDelay in (
            (Piece(kWarp.WARP_BEGIN_ACTION), 0.0),
            (Piece(kWarp.WARP_END_ACTION), STRETCH_TIME),
            (Piece(kWarp.MOVE_ACTION_1), LEAP_TIME),
            (Piece(kWarp.WARP_ENTER_ACTION), 0.0),
            (App.RKScriptAction_Create(__name__, "PlayPassage", kWarp.GetObjID()), 0.0),
            (Piece(kWarp.DURING_WARP_SEQUENCE), 0.0),
            (Piece(kWarp.POST_DURING_WARP_SEQUENCE), kWarp.GetTimeToWarp()),
            (App.RKScriptAction_Create(__name__, "BuildRegion", sRegion), 0.0),     # a new mission may have deleted it
            (Piece(kWarp.MOVE_ACTION_2), 0.0),
            (App.RKScriptAction_Create(__name__, "AimArrival", kWarp.GetObjID()), 0.0),
            (Piece(kWarp.DEWARP_BEGIN_ACTION), 0.0),
            (Piece(kWarp.DEWARP_END_ACTION), App.WarpEngineSubsystem_GetWarpEffectTime()),
            (Piece(kWarp.DEWARP_FINISH_ACTION), SHRINK_TIME),
            (Piece(kWarp.POST_WARP_SEQUENCE), 0.0)):
        kWarp.AppendAction(kAction, fDelay)


def BuildRegion(kAction, sRegion):
    if not sRegion:
        return
    kRegion = importlib.import_module(sRegion)
    if not kRegion.GetSet():
        kRegion.Initialize()
    if not kRegion.GetSet():
        raise RuntimeError("%s has built no set" % sRegion)


def PlayPassage(kAction, iWarpID):
    """For those aboard. The warp set hides all ships; the player sees her own travelling, in the trails' cold light."""
    kShip = App.WarpSequence_Cast(App.RKObject_GetRKObjectPtr(iWarpID)).GetShip()
    if not Camera.IsPlayer(kShip):
        return
    App.g_kSoundManager.PlaySound("Warp Passage")
    kSet = App.WarpSequence_GetWarpSet()
    if not kSet.GetLight("Ambient"):
        kSet.CreateAmbientLight(0.6, 0.75, 1.0, 0.35, "Ambient")
        kSet.CreateDirectionalLight(0.75, 0.85, 1.0, 0.9, 0.3, 0.7, -0.6, "Trails")
    kShip.SetHidden(0)


def CheckNameIsFree(kShip, kSet):
    """A set refuses a second object of one name, which would leave the ship in the warp set for good."""
    kNamesake = kShip and kSet and kSet.GetObject(kShip.GetName())
    if kNamesake and kNamesake.GetObjID() != kShip.GetObjID():
        raise RuntimeError("%s already holds an object named %s" % (kSet.GetName(), kShip.GetName()))


def ChooseExitPoint(kWarp):
    """In a match the other machines are told a point, not a placement. A warp that comes from one of them has it already."""
    kSet = kWarp.GetDestinationSet()
    kPlacement = kSet and App.PlacementObject_GetObject(kSet, kWarp.GetPlacementName())
    if kPlacement and kWarp.GetExitPoint().Length() == 0.0:
        kPoint = kPlacement.GetWorldLocation()
        kPoint.z += BERTH_SPACING * App.g_kVeldanModule.GetPlayerNumber()
        kWarp.SetExitPoint(kPoint)


def AimArrival(kAction, iWarpID):
    kWarp = App.WarpSequence_Cast(App.RKObject_GetRKObjectPtr(iWarpID))
    kShip = kWarp.GetShip()
    if not kShip:
        return
    kEngines = kShip.GetWarpEngineSubsystem()
    if kEngines:
        kEngines.SetExitPoint(kWarp.GetExitPoint())
    if App.g_kVeldanModule.IsMultiplayer():
        return
    if kEngines:
        kEngines.SetPlacement(FindPlacement(kShip, kWarp.GetPlacementName()))
    else:
        kShip.PlaceObjectByName(kWarp.GetPlacementName())


def FindPlacement(kShip, sPlacement):
    kSet = kShip.GetContainingSet()
    return App.PlacementObject_GetObject(kSet, sPlacement) if kSet and sPlacement else None


def WarpIn(kShip, sPlacement):
    """The arrival alone, for a ship that has just been put into its set."""
    kEngines = kShip.GetWarpEngineSubsystem()
    if not kEngines:
        return
    kEngines.SetPlacement(FindPlacement(kShip, sPlacement))
    kEngines.SetExitPoint(kShip.GetWorldLocation())
    kArrival = App.RKSequence_Create()
    for eStage, fDelay in ((kEngines.WES_WARP_INITIATED, 0.0),
                           (kEngines.WES_DEWARP_INITIATED, 0.0),
                           (kEngines.WES_DEWARP_ENDING, App.WarpEngineSubsystem_GetWarpEffectTime()),
                           (kEngines.WES_NOT_WARPING, SHRINK_TIME)):
        kStep = App.RKScriptAction_Create("Actions.EffectScriptActions", "SetWarpStage", kShip.GetObjID(), eStage)
        kArrival.AppendAction(kStep, fDelay)
    kArrival.Play()
