"""Script actions that the program puts into sequences for ships. They get object IDs: a ship may die before its turn comes."""
import App
import Camera

BOOSTED_POWER = 1.25        # above 1.2 the sensors see the whole set


def BoostSubsystemAction(kAction, iShipID, iSubsystemID, fPower = BOOSTED_POWER):
    if kSubsystem := App.PoweredSubsystem_Cast(App.RKObject_GetRKObjectPtr(iSubsystemID)):
        kSubsystem.SetPowerPercentageWanted(fPower)


def ScanObject(kAction, iShipID, iObjectID):
    """Starts the identification of an object that the sensors can see, and ends at once. The sequence waits out its time before it
    turns to the next object."""
    kShip = App.ShipClass_GetObjectByID(None, iShipID)
    kSensors = kShip and kShip.GetSensorSubsystem()
    kSet = kSensors and kShip.GetContainingSet()
    kObject = kSet and App.ObjectClass_GetObjectByID(kSet, iObjectID)
    if kObject and kSensors.IsObjectVisible(kObject) and not kSensors.IsObjectKnown(kObject):
        kSensors.IdentifyObject(kObject)


def MoveBetweenSetsAction(kAction, iShipID, sSet):
    """The player's camera goes along, and so does the view if it showed the old set. Without a set, any other ship leaves the
    game."""
    kShip = App.ShipClass_GetObjectByID(None, iShipID)
    if not kShip:
        return
    kOld, kNew = kShip.GetContainingSet(), sSet and App.g_kSetManager.GetSet(sSet)
    bPlayer = Camera.IsPlayer(kShip)
    if not sSet and kOld and not bPlayer:
        kShip.SetDeleteMe(1)
    if not kNew or not kNew.AddObjectToSet(kShip, kShip.GetName()) or not bPlayer:
        return
    Camera.FollowPlayer()
    kRendered = App.g_kSetManager.GetRenderedSet()
    if kOld and kRendered and kRendered.GetObjID() == kOld.GetObjID():
        App.g_kSetManager.MakeRenderedSet(sSet)     # this chooses the camera of the space view
        if App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_CINEMATIC).IsWindowActive():
            Camera.PlayerCameraAsCinematic()
