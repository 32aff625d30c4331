// When torpedoes are held back, and which type is loaded.

#include "ai/preprocessors/OptimizedFireScript.h"

#include "ai/preprocessors/TorpedoRatings.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/weapons/Torpedo.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TorpedoTube.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <ranges>

static float GetIncomingDamage(const ObjectClass& target)
{
    float damage = 0;
    if (const SetClass* const set = target.GetContainingSet())
        for (const Torpedo* torpedo : set->GetClassObjects<Torpedo>())
            if (torpedo->GetTargetID() == target.GetObjID())
                damage += torpedo->GetDamage();
    return damage;
}

// What the tubes that face in that world direction deal when they are full.
static float GetVolleyDamage(const TorpedoSystem& torpedoes, const NiPoint3& direction)
{
    float count = 0;
    for (const auto& child : torpedoes.GetChildSubsystems())
        if (const TorpedoTube* const tube = Cast<TorpedoTube>(child.get());
            tube && tube->CalculateRoughDirection().Dot(direction) > 0)
            count += static_cast<float>(tube->GetMaxReady());
    const TorpedoAmmoType* const ammo = torpedoes.GetCurrentAmmoType();
    return ammo ? count * TorpedoRatings(*ammo).GetDamage() : 0;
}

// How well a torpedo that is good for `limit` copes with `demand`: the two middle memberships of
// FuzzyLogic::BreakIntoSets for the boundaries 0, 0, limit and 1.5 * limit.
static float GetSuitability(float demand, float limit)
{
    if (demand <= 0 || demand >= 1.5f * limit)
        return 0;
    return demand <= limit ? 1 : 1 - demand / (1.5f * limit);
}

static float ScoreForKill(const TorpedoRatings& torpedo, float distance, float targetSpeed)
{
    const float speed = torpedo.GetLaunchSpeed(), guidance = torpedo.GetGuidanceLifetime();
    const float agility = guidance > 0 || speed > 0 ? speed + 4 * torpedo.GetMaxAngularAccel() : 0;
    const float value = torpedo.GetDamage() - torpedo.GetPowerCost();
    return value * (0.25f * GetSuitability(distance, guidance * speed) + GetSuitability(targetSpeed, agility));
}

static float GetTopSpeed(ObjectClass& object)
{
    const ShipClass* const ship = Cast<ShipClass>(&object);
    return ship && ship->GetImpulseEngineSubsystem() ? ship->GetImpulseEngineSubsystem()->GetCurMaxSpeed() : 0;
}

// Returns whether they may fire.
bool OptimizedFireScript::PrepareTorpedoes(TorpedoSystem& torpedoes, const Shot& shot)
{
    const bool hold = ShouldHoldFire(torpedoes, shot);
    mustTellWeapons |= std::exchange(areTorpedoesHeld, hold) != hold;
    if (!hold && choosesTorpedoes)
        ChooseTorpedoType(torpedoes, shot);
    return !hold;
}

// A ship that only wants to disable its target fires no volley that would destroy the subsystem or the whole ship.
bool OptimizedFireScript::ShouldHoldFire(const TorpedoSystem& torpedoes, const Shot& shot) const
{
    if (shot.target.IsDeadOrDying())
        return true;
    if (attacksDisabled)
        return false;
    const float volley = GetVolleyDamage(torpedoes, shot.GetAimPoint() - shot.ship.GetWorldLocation());
    if (shot.subsystem && shot.subsystem->GetCondition() <= volley + GetIncomingDamage(shot.target))
        return true;
    const ShipClass* const target = Cast<ShipClass>(&shot.target);
    return target && std::ranges::any_of(target->GetSubsystems(), [volley](const auto& subsystem) {
               return subsystem->IsCritical() && subsystem->GetCondition() <= volley;
           });
}

// Takes the type that is most likely to do harm or, in order to disable, the weakest. A change empties all tubes.
void OptimizedFireScript::ChooseTorpedoType(TorpedoSystem& torpedoes, const Shot& shot) const
{
    const auto isInStock = [&](std::int32_t type) {
        return torpedoes.GetAmmoType(type) && torpedoes.GetNumAvailableTorpsToType(type) > 0;
    };
    constexpr auto types = std::views::iota(0, TorpedoSystemProperty::MAX_AMMO_TYPES);
    const bool hasChoice = std::ranges::count_if(types, isInStock) > 1;
    const float distance = (shot.GetAimPoint() - torpedoes.GetWorldLocation()).Length();
    const float targetSpeed = GetTopSpeed(shot.target);
    const auto rate = [&](const TorpedoRatings& ratings) {
        return attacksDisabled ? ScoreForKill(ratings, distance, targetSpeed) : -ratings.GetDamage();
    };

    std::optional<std::int32_t> best;
    float bestScore = 0;
    for (const std::int32_t type : types) {
        if (!isInStock(type))
            continue;
        const float score = hasChoice ? rate(TorpedoRatings(*torpedoes.GetAmmoType(type))) : 0;
        if (!best || score > bestScore) {
            best = type;
            bestScore = score;
        }
    }
    if (best && *best != torpedoes.GetCurrentAmmoTypeNumber())
        torpedoes.SetAmmoType(*best);
}
