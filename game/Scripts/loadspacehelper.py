"""Builds ships from their modules: ships.<Class> has the model, ships.Hardpoints.<Class> the properties."""
import importlib

import App
import WarpSequence

HARDPOINT = "Scene Root"    # the node of the model that all properties are attached to
# A subsystem is lost with the hull around it. With holes of full size, the first torpedo would take a power plant away.
HOLE_STRENGTH = 0.25
FULL_HOLE_RADIUS = 3.0      # ships with a smaller radius get smaller holes, or a few hits would cut them in two


def ClassModule(sClass):
    return importlib.import_module("ships." + sClass)


def HardpointModule(sClass):
    return ImportHardpoints("ships.Hardpoints." + sClass)


def ImportHardpoints(sModule):
    """It makes its properties once for all games, and anew after a script has deleted one of them."""
    kModule = importlib.import_module(sModule)
    try:
        for kProperty in kModule.Properties:
            kProperty.GetObjID()
    except TypeError:
        importlib.reload(kModule)
    return kModule


def CreateShip(sClass, kSet, sName, sPlacement = None, iWarpIn = 0, bDecloak = 0, sModel = None):
    """Returns a new ship of that class. With a set, the ship enters it under that name, at the placement if one is named.

    If the class cannot be loaded or the set refuses the ship, this prints one line and returns None. With iWarpIn the ship
    drops out of warp onto the placement, and with bDecloak it fades in. sModel names a loaded model in place of the class's."""
    try:
        kClass = ClassModule(sClass)
        HardpointModule(sClass).Properties
        kClass.LoadModel()
    except Exception as kError:
        print("Cannot create a ship of class %s: %s: %s" % (sClass, type(kError).__name__, kError))
        return None

    kShip = App.ShipClass_Create(sModel or kClass.MODEL)
    Equip(kShip, sClass)
    if IsInMatch():     # all machines get the ship, and the host flies it unless it is a player's
        kShip.SetNetType(importlib.import_module("Multiplayer.SpeciesToShip").GetNetType(sClass))
    if not kSet:
        return kShip

    if not kSet.AddObjectToSet(kShip, sName):
        print("Cannot add the ship %s to the set %s" % (sName, kSet.GetName()))
        App.delete_ShipClass(kShip)
        return None
    if sPlacement:
        kShip.PlaceObjectByName(sPlacement)
        kShip.UpdateNodeOnly()
    if iWarpIn:
        WarpSequence.WarpIn(kShip, sPlacement)
    if bDecloak and (kCloak := kShip.GetCloakingSubsystem()):
        kCloak.InstantCloak()
        kCloak.StopCloaking()
    return kShip


def Equip(kShip, sClass):
    """Gives a new ship the subsystems of its class."""
    kShip.SetScript(ClassModule(sClass).__name__)
    for kProperty in HardpointModule(sClass).Properties:
        kShip.GetPropertySet().AddToSet(HARDPOINT, kProperty)
    kShip.SetupProperties()
    ScaleHoles(kShip, min(kShip.GetRadius() / FULL_HOLE_RADIUS, 1.0), HOLE_STRENGTH)
    kShip.DisableCollisionDamage(1)     # the module `Collisions` does it instead
    if IsInMatch():
        kShip.AddPythonFuncHandlerForInstance(App.ET_HOST_OBJECT_COLLISION, "Collisions.TakeReport")


def ScaleHoles(kShip, fRadius, fStrength):
    """The factors apply to all further damage to its hull's shape, also to that which scripts add."""
    kShip.SetVisibleDamageRadiusModifier(fRadius)
    kShip.SetVisibleDamageStrengthModifier(fStrength)


def IsInMatch():
    return bool(App.MultiplayerGame_Cast(App.Game_GetCurrentGame()))


def AdjustShipForDifficulty(kPlayer, sHardpoints):
    """Scales the player's ship by the difficulty multipliers. sHardpoints names its hardpoint module; None: that of its class.

    The same ship comes here at the start of every mission, so this always starts from the module's values."""
    if not sHardpoints:
        if not kPlayer.GetScript():
            return
        sHardpoints = kPlayer.GetScript().replace("ships.", "ships.Hardpoints.", 1)
    dOriginals = {NameOf(kProperty): kProperty for kProperty in ImportHardpoints(sHardpoints).Properties}
    for kSubsystem in AllSubsystems(kPlayer.GetSubsystems()):
        if kSubsystem.GetName() in dOriginals:
            AdjustSubsystem(kSubsystem, dOriginals[kSubsystem.GetName()])


def AdjustSubsystem(kSubsystem, kOriginal):
    fDefensive = App.Game_GetDefensiveDifficultyMultiplier()
    kProperty = kSubsystem.GetProperty()

    fPercentage = kSubsystem.GetConditionPercentage()
    kProperty.SetMaxCondition(kOriginal.GetMaxCondition() * fDefensive)
    kSubsystem.SetConditionPercentage(fPercentage)

    if kShields := App.ShieldClass_Cast(kSubsystem):
        for eFacing in range(kShields.NUM_SHIELDS):
            ResizeFacing(kShields, eFacing, kOriginal.GetMaxShields(eFacing) * fDefensive)
    if kWeapon := App.EnergyWeaponProperty_Cast(kProperty):     # the program scales torpedoes itself
        kWeapon.SetMaxDamage(kOriginal.GetMaxDamage() * App.Game_GetOffensiveDifficultyMultiplier())


def ResizeFacing(kShields, eFacing, fMaximum):
    """The facing stays as full as it was."""
    fOldMaximum = kShields.GetMaxShields(eFacing)
    fFraction = kShields.GetCurShields(eFacing) / fOldMaximum if fOldMaximum > 0 else 1.0
    kShields.GetProperty().SetMaxShields(eFacing, fMaximum)
    kShields.SetCurShields(eFacing, fMaximum * fFraction)


def AllSubsystems(tSubsystems):
    for kSubsystem in tSubsystems:
        yield kSubsystem
        yield from AllSubsystems(kSubsystem.GetChildSubsystems())


def NameOf(kProperty):
    return kProperty.GetName().GetCString()
