"""The keys that fire the player's weapons. Beams, torpedoes and bolts fire for as long as their key is down, but beams so long
at least that a short tap is a shot. The tractor key takes the target in tow, and lets go of it."""
import App
import Camera
import Later
import PlayerOrders
from Bridge import Officers, Refusals

PRIMARY, SECONDARY, TERTIARY, TRACTOR = 1, 2, 3, 4     # weapon groups of a ship
EMBER, FLINT = 0, 1     # kinds of torpedoes

HANDLERS = (
    (App.ET_INPUT_FIRE_PRIMARY, "FirePrimary"),
    (App.ET_INPUT_FIRE_SECONDARY, "FireSecondary"),
    (App.ET_INPUT_FIRE_TERTIARY, "FireTertiary"),
    (App.ET_INPUT_FIRE_TRACTOR, "ToggleTractor"),
)

SHOT_TIME = 0.7         # seconds from an order in which a weapon fires, if any can
SLIPPING_TIME = 1.0     # seconds for which the tractor beam may lose what it tows, if something comes between
SHORTEST_BEAM = 1.2     # seconds from the press of the key; a beam needs half of them to charge and to reach its target

NonSerializedObjects = ("HANDLERS",)
g_lHeldKeys = []            # weapon groups
g_dTargets = {}             # by weapon group: the ID of what it was last told to fire at
g_fBeamStart = 0.0          # game time
g_iBeamEnd = App.NULL_ID    # the call that ends a beam whose key is up already
g_tTow = None               # the IDs of the player's ship and of what her tractor beam has to hold
g_iSlipping = App.NULL_ID   # the call that looks whether the beam has lost it
g_dLastShots = {}           # game times at which a weapon of the player's ship has fired, by whether it was the tractor beam


def Initialize():
    global g_tTow, g_iBeamEnd, g_iSlipping
    g_lHeldKeys.clear()
    g_dTargets.clear()
    g_dLastShots.clear()    # each match counts its objects anew, and its time
    g_tTow = None
    g_iBeamEnd = g_iSlipping = App.NULL_ID
    PlayerOrders.AddHandlers(__name__, HANDLERS)
    PlayerOrders.Watch(App.ET_AI_DONE, __name__ + ".HelmChangedHands")
    PlayerOrders.Watch(App.ET_WEAPON_FIRED, __name__ + ".WeaponFired")
    PlayerOrders.Watch(App.ET_OTHER_BEAM_TOGGLE_CLICKED, __name__ + ".NoteTow")
    PlayerOrders.Watch(App.ET_TARGET_WAS_CHANGED, __name__ + ".KeepTow")
    PlayerOrders.Watch(App.ET_TRACTOR_BEAM_STOPPED_FIRING, __name__ + ".BeamStopped")


# -- The keys -----------------------------------------------------------------------------------------------------------------

def Take(kEvent, iGroup):
    """Notes whether the key is down. Returns the player's ship, or None when it cannot take orders."""
    kPlayer = PlayerOrders.Take(kEvent)
    if iGroup in g_lHeldKeys:
        g_lHeldKeys.remove(iGroup)
    if kEvent.GetBool():
        if kPlayer:     # a key that goes down in the menu may come up unseen
            g_lHeldKeys.append(iGroup)
            PlayerOrders.Hold(__name__)
        return kPlayer
    return App.Game_GetCurrentPlayer()  # also in a pause, or the ship would fire on after it


def FirePrimary(kTop, kEvent):
    global g_fBeamStart, g_iBeamEnd
    kPlayer, fNow = Take(kEvent, PRIMARY), App.g_kVeldanModule.GetGameTime()
    Later.Cancel(g_iBeamEnd)
    if kEvent.GetBool():
        g_fBeamStart = fNow
    elif kPlayer and kPlayer.GetPhaserSystem() and fNow < g_fBeamStart + SHORTEST_BEAM:
        g_iBeamEnd = Later.Call(g_fBeamStart + SHORTEST_BEAM - fNow, EndBeam)
        return
    OrderShot(kPlayer, kEvent.GetBool(), PRIMARY)


def FireSecondary(kTop, kEvent):
    OrderShot(Take(kEvent, SECONDARY), kEvent.GetBool(), SECONDARY)


def FireTertiary(kTop, kEvent):
    OrderShot(Take(kEvent, TERTIARY), kEvent.GetBool(), TERTIARY)


def ToggleTractor(kTop, kEvent):
    kPlayer = PlayerOrders.Take(kEvent)
    if kPlayer and kEvent.GetBool() and (kSystem := kPlayer.GetTractorBeamSystem()):
        if kSystem.IsTryingToFire():
            EndTow()
        else:
            if kPlayer.GetTarget():     # or the beam would wait for one
                FireWeapons(kPlayer, 1, TRACTOR)
            AwaitShot(TRACTOR)
            NoteTow()
        RefreshPanel()


def NoteTow(kTop=None, kEvent=None):
    """Follows each order to the tractor beam, by key or in the panel."""
    global g_tTow
    kPlayer = App.Game_GetCurrentPlayer()
    kSystem = kPlayer and kPlayer.GetTractorBeamSystem()
    g_tTow = (kPlayer.GetObjID(), GetTargetID(kPlayer)) if kSystem and kSystem.IsTryingToFire() else None
    if kEvent and g_tTow:
        AwaitShot(TRACTOR)


def KeepTow(kTop, kEvent):
    """A new target stops all weapons of a ship. But the captain chooses it in order to tow something there, so the beam takes hold
    again, unless she has warped away from what it held."""
    kPlayer = App.Game_GetCurrentPlayer()
    if Camera.IsPlayer(kEvent.GetDestination()) and g_tTow and g_tTow[0] == kPlayer.GetObjID():
        if kTowed := App.ObjectClass_GetObjectByID(kPlayer.GetContainingSet(), g_tTow[1]):
            kPlayer.GetTractorBeamSystem().StartFiring(kTowed)
        else:
            NoteTow()


def RefreshPanel():
    """It hears of a beam, but not of one that waits for its target to come into reach."""
    if kPanel := App.TacWeaponsCtrl_GetTacWeaponsCtrl():
        kPanel.RefreshTractorToggle()


def BeamStopped(kTop, kEvent):
    """Each new target stops it for a moment."""
    global g_iSlipping
    if Camera.IsPlayer(kEvent.GetDestination()) and g_tTow:
        Later.Cancel(g_iSlipping)
        g_iSlipping = Later.Call(SLIPPING_TIME, GiveUpTow, *g_tTow)


def GiveUpTow(kAction, iShip, iTowed):
    """The captain hears why, most often that it has slipped off the beam, and the next press of the key takes hold of it again."""
    kPlayer = App.Game_GetCurrentPlayer()
    kSystem = kPlayer and kPlayer.GetTractorBeamSystem()
    if g_tTow == (iShip, iTowed) and kSystem and not kSystem.IsFiring():
        EndTow()
        RefreshPanel()
        kTowed = App.DamageableObject_Cast(App.RKObject_GetRKObjectPtr(iTowed))
        if kSystem.IsOn() and kTowed and not kTowed.IsDying() and not kTowed.IsDead():
            Officers.Warn(*(Refusals.Find(kSystem) or ("Tactical", "GunsSlipped")))


def EndTow():
    FireWeapons(App.Game_GetCurrentPlayer(), 0, TRACTOR)
    NoteTow()


def HelmChangedHands(kTop, kEvent):
    """A ship's weapons stop when an AI leaves her."""
    if Camera.IsPlayer(kEvent.GetDestination()):
        GiveOrders()


def GiveOrders():
    """Weapons forget an order while they are broken or have no power. So those whose keys are down get it again, but not for a target that
    was chosen since: it may be a friend. Returns whether any key is down."""
    kPlayer = App.Game_GetCurrentPlayer()
    for iGroup in g_lHeldKeys:
        kSystem = kPlayer and kPlayer.GetWeaponSystemGroup(iGroup)
        if kSystem and not kSystem.IsTryingToFire() and g_dTargets.get(iGroup) == GetTargetID(kPlayer):
            FireWeapons(kPlayer, 1, iGroup)
    return bool(g_lHeldKeys)


def FireOn(kPlayer):
    """A new target stops the weapons. This fires those at it whose keys are still down."""
    for iGroup in g_lHeldKeys:
        FireWeapons(kPlayer, 1, iGroup)


def OrderShot(kPlayer, bFire, iGroup):
    """Does what the key says."""
    FireWeapons(kPlayer, bFire, iGroup)
    if kPlayer and bFire:
        AwaitShot(iGroup)


def AwaitShot(iGroup):
    """If nothing fires, there is a gong, and an officer tells the captain why."""
    Later.Call(SHOT_TIME, CheckShot, App.g_kVeldanModule.GetGameTime(), iGroup)


def CheckShot(kAction, fOrderTime, iGroup=PRIMARY):
    if g_dLastShots.get(iGroup == TRACTOR, 0.0) < fOrderTime:
        App.g_kSoundManager.PlaySound("UIBeep")
        if kPlayer := App.Game_GetCurrentPlayer():
            Refusals.Explain(FindRefusal(kPlayer, kPlayer.GetWeaponSystemGroup(iGroup)))


def FindRefusal(kShip, kSystem):
    """Returns the officer and the line that tell why she fires no torpedo or beam, unless the weapons are only being loaded."""
    kTubes, kTarget = App.TorpedoSystem_Cast(kSystem), kShip.GetTarget()
    if not kSystem:
        return "Tactical", "GunsNone"
    if kTubes and not kTubes.GetNumAvailableTorpsToType(kTubes.GetCurrentAmmoTypeNumber()):
        return "Tactical", "GunsEmpty"
    bNeedsTarget = not kSystem.IsOn() or not any(kWeapon.IsDumbFire() for kWeapon in kSystem.GetChildSubsystems())
    if not kTarget and bNeedsTarget:
        return Refusals.Find(kShip.GetSensorSubsystem()) or Refusals.NO_TARGET
    if tReason := Refusals.Find(kSystem):
        return tReason
    if kTarget and not any(Bears(kWeapon, kTarget.GetWorldLocation()) for kWeapon in Refusals.GetWorking(kSystem)):
        return "Tactical", "GunsNotBearing" if kTubes else "GunsNoHold" if App.TractorBeamSystem_Cast(kSystem) else "GunsNoReach"
    return None


def Bears(kWeapon, kPoint):
    """A tractor beam that works and still holds nothing does not. Bolts are not looked at."""
    kTube, kLance = App.TorpedoTube_Cast(kWeapon), App.PhaserBank_Cast(kWeapon)
    if kTube:
        return kTube.IsInArc(kPoint)
    return kLance.CanHit(kPoint) if kLance else not App.TractorBeamProjector_Cast(kWeapon)


def WeaponFired(kTop, kEvent):
    if Camera.IsPlayer(kEvent.GetDestination()):
        g_dLastShots[bool(App.TractorBeamProjector_Cast(kEvent.GetSource()))] = App.g_kVeldanModule.GetGameTime()


# -- The weapons --------------------------------------------------------------------------------------------------------------

def EndBeam(kAction):
    FireWeapons(App.Game_GetCurrentPlayer(), 0, PRIMARY)


def GetTargetID(kShip):
    kTarget = kShip.GetTarget()
    return kTarget.GetObjID() if kTarget else App.NULL_ID


def FireWeapons(kShip, bFire, iGroup):
    """Without a target, torpedoes and bolts fly straight ahead."""
    kSystem = kShip and kShip.GetWeaponSystemGroup(iGroup)
    if not kSystem:
        return
    if bFire:
        g_dTargets[iGroup] = GetTargetID(kShip)
        kSystem.StartFiring(kShip.GetTarget(), kShip.GetTargetOffsetRK())
        kSystem.SetForceUpdate(1)   # or a short tap could fall between two updates
    else:
        kSystem.StopFiring()


def CeaseFire():
    """For when the keys will not be seen coming up. What a script has fired goes on."""
    lFiring = g_lHeldKeys + [PRIMARY] * Later.Cancel(g_iBeamEnd)
    g_lHeldKeys.clear()
    for iGroup in lFiring:
        FireWeapons(App.Game_GetCurrentPlayer(), 0, iGroup)
