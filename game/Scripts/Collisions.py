"""What a collision costs a ship. The program's own blow would cripple a cruiser at the least bump, so `loadspacehelper` turns it
off for all ships. This one follows the energy: a bump leaves a scratch, and full speed into a station is the end.

`DisableCollisionDamage` is about the program's blow, and does not spare a ship this one. `SetHurtable(0)` does, and spares her that
of weapons, too."""
import App
from loadspacehelper import AllSubsystems

GENTLEST = 0.1              # the least change of speed that does harm; hulls that push each other apart stay below it
DAMAGE_PER_ENERGY = 0.25    # for each unit of mass times the square of the change of speed
REACH = 0.25                # of the ship's radius, around each point of contact


def Collide(kShip, kEvent):
    """In a match the host decides. What he sees of other players' ships does not count: their own machines see it better, and
    report it."""
    kPlayer = App.Game_GetCurrentPlayer()
    tShips = kShip, App.ShipClass_Cast(kEvent.GetSource())
    bReported = any(kMet and kMet.IsPlayerShip() and kMet != kPlayer for kMet in tShips)
    if App.g_kVeldanModule.IsHost() and (kShip == kPlayer or not bReported):
        Strike(kShip, kEvent)


def TakeReport(kShip, kEvent):
    Strike(kShip, kEvent)
    kShip.CallNextHandler(kEvent)


def Strike(kShip, kEvent):
    fForce, fMass = kEvent.GetCollisionForce(), kShip.GetMass()
    if fForce <= GENTLEST * fMass or not kShip.IsCollisionDamageDisabled():
        return
    lPoints = [kEvent.GetPoint(iPoint) for iPoint in range(kEvent.GetNumPoints())]
    for kPoint in lPoints:
        for kSubsystem in FindStruck(kShip, kPoint):
            kShip.DamageSystem(kSubsystem, DAMAGE_PER_ENERGY * fForce ** 2 / fMass / len(lPoints), kEvent.GetSource())


def FindStruck(kShip, kPoint):
    """All that can be hit around the point, and always the hull, which so comes last in the list of repairs."""
    def IsNear(kSubsystem):
        kOffset = kSubsystem.GetWorldLocation()
        kOffset.Subtract(kPoint)
        return kOffset.Length() < kSubsystem.GetRadius() + REACH * kShip.GetRadius()
    kHull = kShip.GetHull()
    return [kSubsystem for kSubsystem in AllSubsystems(kShip.GetSubsystems()) if kSubsystem != kHull
            and kSubsystem.IsTargetable() and kSubsystem.GetCondition() > 0.0 and IsNear(kSubsystem)] + [kHull]
