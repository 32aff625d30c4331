"""The keys that fire the player's weapons. Beams, torpedoes and bolts fire for as long as their key is down, but beams so long
at least that a short tap is a shot. The tractor key switches its beam on and off."""
import App
import Camera
import PlayerOrders
from Bridge import Officers

PRIMARY, SECONDARY, TERTIARY, TRACTOR = 1, 2, 3, 4     # weapon groups of a ship

HANDLERS = (
    (App.ET_INPUT_FIRE_PRIMARY, "FirePrimary"),
    (App.ET_INPUT_FIRE_SECONDARY, "FireSecondary"),
    (App.ET_INPUT_FIRE_TERTIARY, "FireTertiary"),
    (App.ET_INPUT_FIRE_TRACTOR, "ToggleTractor"),
)

EXPLAINING_TIME = 10.0  # seconds; tactical says no more often than that why no torpedo is fired
SHORTEST_BEAM = 1.2     # seconds from the press of the key; a beam needs half of them to charge and to reach its target

NonSerializedObjects = ("HANDLERS",)
g_lHeldKeys = []            # weapon groups
g_dTargets = {}             # by weapon group: the ID of what it was last told to fire at
g_fExplained = -EXPLAINING_TIME     # game times
g_fBeamStart = 0.0
g_iBeamEnd = App.NULL_ID    # the sequence that ends a beam whose key is up already


def Initialize():
    g_lHeldKeys.clear()
    PlayerOrders.AddHandlers(__name__, HANDLERS)
    PlayerOrders.Watch(App.ET_AI_DONE, __name__ + ".HelmChangedHands")


# -- The keys -----------------------------------------------------------------------------------------------------------------

def Take(kEvent, iGroup):
    """Notes whether the key is down. Returns the player's ship, or None when it cannot take orders."""
    kPlayer = PlayerOrders.Take(kEvent)
    if iGroup in g_lHeldKeys:
        g_lHeldKeys.remove(iGroup)
    if kEvent.GetBool():
        g_lHeldKeys.append(iGroup)
        return kPlayer
    return App.Game_GetCurrentPlayer()  # also in a pause, or the ship would fire on after it


def FirePrimary(kTop, kEvent):
    global g_fBeamStart
    kPlayer, fNow = Take(kEvent, PRIMARY), App.g_kVeldanModule.GetGameTime()
    CancelBeamEnd()
    if kEvent.GetBool():
        g_fBeamStart = fNow
    elif kPlayer and kPlayer.GetPhaserSystem() and fNow < g_fBeamStart + SHORTEST_BEAM:
        EndBeamAfter(g_fBeamStart + SHORTEST_BEAM - fNow)
        return
    FireWeapons(kPlayer, kEvent.GetBool(), PRIMARY)


def FireSecondary(kTop, kEvent):
    kPlayer = Take(kEvent, SECONDARY)
    FireWeapons(kPlayer, kEvent.GetBool(), SECONDARY)
    if kPlayer and kEvent.GetBool():
        ExplainRefusal(FindRefusal(kPlayer))


def FireTertiary(kTop, kEvent):
    FireWeapons(Take(kEvent, TERTIARY), kEvent.GetBool(), TERTIARY)


def ToggleTractor(kTop, kEvent):
    kPlayer = PlayerOrders.Take(kEvent)
    if kPlayer and kEvent.GetBool() and (kSystem := kPlayer.GetTractorBeamSystem()):
        FireWeapons(kPlayer, not kSystem.IsTryingToFire(), TRACTOR)
        if kPanel := App.TacWeaponsCtrl_GetTacWeaponsCtrl():
            kPanel.RefreshTractorToggle()   # it hears of a beam, but not of one that waits for its target to come into reach


def HelmChangedHands(kTop, kEvent):
    """A ship's weapons stop when an AI leaves her. They go on, but not at a target that was chosen since: it may be a friend."""
    if not Camera.IsPlayer(kEvent.GetDestination()):
        return
    kPlayer = App.Game_GetCurrentPlayer()
    for iGroup in g_lHeldKeys:
        if g_dTargets.get(iGroup) == GetTargetID(kPlayer):
            FireWeapons(kPlayer, 1, iGroup)


def FireOn(kPlayer):
    """A new target stops the weapons. This fires those at it whose keys are still down."""
    for iGroup in g_lHeldKeys:
        FireWeapons(kPlayer, 1, iGroup)


# -- The weapons --------------------------------------------------------------------------------------------------------------

def EndBeamAfter(fSeconds):
    global g_iBeamEnd
    kEnd = App.RKSequence_Create()
    kEnd.AppendAction(App.RKScriptAction_Create(__name__, "EndBeam"), fSeconds)
    g_iBeamEnd = kEnd.GetObjID()
    kEnd.Play()


def CancelBeamEnd():
    """Returns whether a beam was still burning after its key had come up."""
    kEnd = App.RKAction_Cast(App.RKObject_GetRKObjectPtr(g_iBeamEnd))
    if kEnd:
        kEnd.Abort()
    return bool(kEnd)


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


def FindRefusal(kShip):
    """Returns the line that tells why she fires no torpedo, unless the tubes are only being loaded."""
    kSystem, kTarget = App.TorpedoSystem_Cast(kShip.GetWeaponSystemGroup(SECONDARY)), kShip.GetTarget()
    if not kSystem or kSystem.IsDisabled():
        return None
    if not kSystem.GetNumAvailableTorpsToType(kSystem.GetCurrentAmmoTypeNumber()):
        return "GunsEmpty"
    lTubes = [kTube for kTube in map(App.TorpedoTube_Cast, kSystem.GetChildSubsystems()) if kTube and not kTube.IsDisabled()]
    if kTarget and lTubes and not any(kTube.IsInArc(kTarget.GetWorldLocation()) for kTube in lTubes):
        return "GunsNotBearing"
    return None


def ExplainRefusal(sLine):
    global g_fExplained
    fNow = App.g_kVeldanModule.GetGameTime()
    if not sLine:
        return
    App.RKSoundAction_Create("UIBeep", App.RKSAF_RESTART).Play()
    if not 0.0 <= fNow - g_fExplained < EXPLAINING_TIME:
        g_fExplained = fNow
        Officers.Say("Tactical", sLine, App.CSP_SPONTANEOUS)


def CeaseFire():
    """For when the keys will not be seen coming up. What a script has fired goes on."""
    lFiring = g_lHeldKeys + [PRIMARY] * CancelBeamEnd()
    g_lHeldKeys.clear()
    for iGroup in lFiring:
        FireWeapons(App.Game_GetCurrentPlayer(), 0, iGroup)
