"""Script actions that the program puts into sequences for ships. They get object IDs: a ship may die before its turn comes."""
import App

BOOSTED_POWER = 1.25        # above 1.2 the sensors see the whole set


def BoostSubsystemAction(kAction, iShipID, iSubsystemID, fPower = BOOSTED_POWER):
    if kSubsystem := App.PoweredSubsystem_Cast(App.RKObject_GetRKObjectPtr(iSubsystemID)):
        kSubsystem.SetPowerPercentageWanted(fPower)


def ScanObject(kAction, iShipID, iObjectID):
    """Starts the identification and ends at once. The sequence waits out its time before it turns to the next object."""
    kShip = App.ShipClass_GetObjectByID(None, iShipID)
    kSensors = kShip and kShip.GetSensorSubsystem()
    kSet = kSensors and kShip.GetContainingSet()
    kObject = kSet and App.ObjectClass_GetObjectByID(kSet, iObjectID)
    if kObject and not kSensors.IsObjectKnown(kObject):
        kSensors.IdentifyObject(kObject)
