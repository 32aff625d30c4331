"""Regions, and what lies in them."""
import App
import loadspacehelper
from AI import Fighter
from CameraModes import Point
from ships import Asteroid


def PreLoadShip(sClass):
    """Asks for the model, which is then read in slices before the mission starts."""
    loadspacehelper.ClassModule(sClass).PreLoadModel()


def BuildRegion(kRegion):
    """Builds the set anew from its module."""
    kRegion.Initialize()
    return kRegion.GetSet()


def Place(kObject, tPlace, tForward):
    """Moves an object or a camera to a place; tForward is where its bow points."""
    kForward = Point(tForward)
    kForward.Unitize()
    kUp = Point((0.0, 0.0, 1.0)).GetPerpendicularComponent(kForward)
    kUp.Unitize()
    kObject.SetTranslateXYZ(*tPlace)
    kObject.AlignToVectors(kForward, kUp)


def PlaceShip(kSet, sClass, sName, tPlace, tForward=(0.0, 1.0, 0.0)):
    """Builds a ship in the set and returns it, or None when it cannot be built. In a match the host builds it for
    everybody, and clients get None."""
    if loadspacehelper.IsInMatch() and not App.g_kVeldanModule.IsHost():
        return None
    kShip = loadspacehelper.CreateShip(sClass, kSet, sName)
    if kShip:
        Place(kShip, tPlace, tForward)
        kShip.UpdateNodeOnly()
    return kShip


def PlaceShipAt(kSet, sClass, sName, sPlacement):
    """The same, on a placement of the set."""
    kShip = PlaceShip(kSet, sClass, sName, (0.0, 0.0, 0.0))
    if kShip:
        kShip.PlaceObjectByName(sPlacement)
        kShip.UpdateNodeOnly()
    return kShip


def LieInWait(kShip, tPlace):
    """She waits there, and does nothing until a mission gives her other orders."""
    Place(kShip, tPlace, (-1.0, 0.0, 0.0))
    kShip.SetVelocity(App.NiPoint3(0.0, 0.0, 0.0))
    kShip.UpdateNodeOnly()
    kShip.SetAI(Fighter.CreatePatrol(kShip, None))


def SetStrength(kShip, fFactor):
    """Has a ship withstand so many times what others of her class do."""
    for kSubsystem in loadspacehelper.AllSubsystems(kShip.GetSubsystems()):
        kSubsystem.GetProperty().SetMaxCondition(fFactor * kSubsystem.GetMaxCondition())
        kSubsystem.SetConditionPercentage(1.0)
    if kShields := kShip.GetShields():
        for eFacing in range(kShields.NUM_SHIELDS):
            loadspacehelper.ResizeFacing(kShields, eFacing, fFactor * kShields.GetMaxShields(eFacing))


def PlaceRock(kSet, sName, iShape, tPlace, fSize):
    """A rock of one of a few shapes, about fSize across. It can neither be targeted nor shot to pieces, since missions rely on it."""
    kRock = loadspacehelper.CreateShip("Asteroid", kSet, sName, sModel=Asteroid.GetModel(iShape))
    if kRock:
        kRock.SetTargetable(0)
        kRock.SetHurtable(0)
        kRock.SetScale(fSize / Asteroid.SIZE)
        Place(kRock, tPlace, (tPlace[1], tPlace[2], tPlace[0]))    # any attitude will do
        kRock.UpdateNodeOnly()
    return kRock


def AddNames(kGroup, *tNames):
    for sName in tNames:
        kGroup.AddName(sName)
    return kGroup


def SlowDown(*tObjects):
    """Called twice a second, it brings a buoy to rest that the player has rammed, or it would fly out of his reach."""
    for sObject in tObjects:
        if kBuoy := App.ShipClass_GetObject(None, sObject):
            kVelocity = kBuoy.GetVelocityRK()
            kVelocity.Scale(0.95)
            kBuoy.SetVelocity(App.NiPoint3(kVelocity.x, kVelocity.y, kVelocity.z))


def WatchAround(kObject, fRadius, kVisitor, eType, kReceiver):
    """Sends an event of that type to the receiver while the visitor is so near to the object. The check goes with it."""
    kCheck = App.ProximityCheck_Create(eType, kReceiver)
    kCheck.SetRadius(fRadius)
    kCheck.AddObjectToCheckList(kVisitor, App.ProximityCheck.TT_INSIDE)
    kObject.AttachObject(kCheck)
    kObject.GetContainingSet().GetProximityManager().AddObject(kCheck)
    return kCheck
