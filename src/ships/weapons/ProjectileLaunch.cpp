/*
 * Builds a torpedo at a weapon's muzzle, lets the caller set it up, and then hands it to the
 * ship's set. A failed construction leaves the launch empty, so callers must test it before they
 * use or release it. Release empties it as well and may succeed only once.
 */
#include "ships/weapons/ProjectileLaunch.h"

#include "ships/ShipClass.h"
#include "ships/weapons/LaunchMessage.h"
#include "ships/weapons/Weapon.h"
#include "world/sets/SetClass.h"

ProjectileLaunch::ProjectileLaunch(const Weapon& weapon_, const char* module, std::string& failedModule,
                                   std::uint8_t homingDelay)
    : weapon(weapon_)
{
    const ShipClass* const ship = weapon.GetParentShip();
    if (!ship || !ship->GetContainingSet() || !module || !*module || failedModule == module)
        return;
    projectile.reset(Torpedo::Create(module, weapon.GetMuzzleLocation(), homingDelay));
    if (!projectile->IsDefined()) {
        failedModule = projectile->GetModuleName();
        projectile.reset();
    }
}

Torpedo* ProjectileLaunch::Release()
{
    const ShipClass* const ship = weapon.GetParentShip();
    // On this return the launch still owns the projectile and destroys it with itself.
    if (!ship || !ship->GetContainingSet())
        return nullptr;
    projectile->SetParent(ship->GetObjID());
    projectile->UpdateNodeOnly();
    Torpedo* const launched = projectile.release();
    ship->GetContainingSet()->AddObjectToSet(launched, nullptr);
    return launched;
}

Torpedo* ProjectileLaunch::ReleaseAsCopy(const LaunchMessage& message)
{
    Torpedo* const copy = Release();
    if (!copy)
        return nullptr;
    copy->SetPlayerID(message.playerID);
    copy->SetTarget(message.targetID);
    copy->SetTargetOffset(message.targetOffset);
    // Lag is made up last, when the copy already has its player and target.
    copy->CompensateForLag();
    return copy;
}
