"""Script actions that the program puts into sequences for effects. They get object IDs: a ship may die before its turn comes."""
import App
import Camera


def SetWarpStage(kAction, iShipID, eStage):
    kShip = App.ShipClass_GetObjectByID(None, iShipID)
    if not kShip:
        return
    if kEngines := kShip.GetWarpEngineSubsystem():
        kEngines.TransitionToState(eStage)
    if eStage in (App.WarpEngineSubsystem.WES_WARP_ENDING, App.WarpEngineSubsystem.WES_DEWARP_INITIATED):
        App.WarpFlash_Create(kShip)
    if eStage == App.WarpEngineSubsystem.WES_DEWARP_INITIATED and Camera.IsPlayer(kShip):
        Camera.Cut()
