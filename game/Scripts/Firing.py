"""The keys that fire the player's weapons. Beams, torpedoes and bolts fire for as long as their key is down; the tractor
key switches its beam on and off."""
import App
import PlayerOrders

PRIMARY, SECONDARY, TERTIARY, TRACTOR = 1, 2, 3, 4     # weapon groups of a ship

HANDLERS = (
    (App.ET_INPUT_FIRE_PRIMARY, "FirePrimary"),
    (App.ET_INPUT_FIRE_SECONDARY, "FireSecondary"),
    (App.ET_INPUT_FIRE_TERTIARY, "FireTertiary"),
    (App.ET_INPUT_FIRE_TRACTOR, "ToggleTractor"),
)

NonSerializedObjects = ("HANDLERS",)


def Initialize():
    PlayerOrders.AddHandlers(__name__, HANDLERS)


def FirePrimary(kTop, kEvent):
    FireWeapons(PlayerOrders.Take(kEvent), kEvent.GetBool(), PRIMARY)


def FireSecondary(kTop, kEvent):
    FireWeapons(PlayerOrders.Take(kEvent), kEvent.GetBool(), SECONDARY)


def FireTertiary(kTop, kEvent):
    FireWeapons(PlayerOrders.Take(kEvent), kEvent.GetBool(), TERTIARY)


def ToggleTractor(kTop, kEvent):
    kPlayer = PlayerOrders.Take(kEvent)
    if kPlayer and kEvent.GetBool() and (kSystem := kPlayer.GetTractorBeamSystem()):
        FireWeapons(kPlayer, not kSystem.IsTryingToFire(), TRACTOR)


def FireWeapons(kShip, bFire, iGroup):
    """Without a target, torpedoes and bolts fly straight ahead."""
    kSystem = kShip and kShip.GetWeaponSystemGroup(iGroup)
    if not kSystem:
        return
    if bFire:
        kSystem.StartFiring(kShip.GetTarget(), kShip.GetTargetOffsetRK())
        kSystem.SetForceUpdate(1)   # or a short tap could fall between two updates
    else:
        kSystem.StopFiring()


def CeaseFire():
    """For when the keys will not be seen coming up. A tractor beam stays on."""
    for iGroup in (PRIMARY, SECONDARY, TERTIARY):
        FireWeapons(App.Game_GetCurrentPlayer(), 0, iGroup)
