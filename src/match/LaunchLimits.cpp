/*
 * Holds each tube and cannon of a ship to the pace its own figures allow. The first request for a
 * weapon builds a RateLimit from them, and later ones draw on that same limit, found by object ID.
 * A tube needs a torpedo in its magazine as well.
 */
#include "match/LaunchLimits.h"

#include "ships/weapons/PulseWeapon.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TorpedoTube.h"

#include <algorithm>

constexpr double FULL_POWER = PoweredSubsystem::MAX_PERCENTAGE, SHORTEST_PAUSE = 0.1; // seconds

static RateLimit GetLimit(const TorpedoTube& tube)
{
    return {FULL_POWER / std::max<double>(tube.GetReloadDelay(), SHORTEST_PAUSE),
            static_cast<double>(tube.GetMaxReady())};
}

// At the low power setting a bolt costs half of the usual charge.
static RateLimit GetLimit(const PulseWeapon& cannon)
{
    const double cost = cannon.GetNormalDischargeRate() / 2;
    const double perSecond = 1 / std::max<double>(cannon.GetCooldownTime(), SHORTEST_PAUSE);
    // A bolt that costs nothing would divide by zero below, so only the cooldown counts.
    if (cost <= 0)
        return {perSecond, perSecond};
    return {std::min(perSecond, FULL_POWER * cannon.GetRechargeRate() / cost), cannon.GetMaxCharge() / cost};
}

bool LaunchLimits::Take(ShipSubsystem& weapon, double now)
{
    const auto mayLaunch = [&](const auto& launcher) {
        return weapons.try_emplace(weapon.GetObjID(), GetLimit(launcher)).first->second.Take(now);
    };
    if (const auto* const cannon = Cast<PulseWeapon>(&weapon))
        return mayLaunch(*cannon);
    const auto* const tube = Cast<TorpedoTube>(&weapon);
    auto* const magazine = tube ? Cast<TorpedoSystem>(tube->GetParentSubsystem()) : nullptr;
    // The limit is asked last, so a tube without torpedoes uses up nothing of it.
    if (!magazine || magazine->GetNumAvailableTorpsToType(magazine->GetCurrentAmmoTypeNumber()) <= 0 ||
        !mayLaunch(*tube))
        return false;
    magazine->DecNumAvailableTorps();
    return true;
}
