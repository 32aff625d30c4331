/*
 * Picks the best target from the group and keeps count of the damage that others have done to the
 * ship. SelectBestTarget gathers the group's active objects in the ship's set, drops those that
 * IsCandidate refuses, and lets ScoreTarget add up factor times property for the rest.
 * RememberDamage fills the list of attackers from which GetDamageDoneBy supplies one of these
 * properties.
 */
#include "ai/preprocessors/OptimizedSelectTarget.h"

#include "ai/ScriptDictionary.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/HullClass.h"
#include "ships/subsystems/ShieldClass.h"
#include "world/objects/ObjectGroup.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <limits>

constexpr float FULL_SCORE_DISTANCE = 30;

static float GetMeanWeaponCondition(const ShipClass& ship)
{
    float sum = 0, count = 0;
    for (const auto& subsystem : ship.GetSubsystems())
        if (subsystem->IsTypeOf(CT_WEAPON_SYSTEM)) {
            sum += subsystem->GetCombinedConditionPercentage();
            ++count;
        }
    // A ship without weapon systems counts like one whose weapons are all at 0, and the division
    // by zero is avoided.
    return count > 0 ? sum / count : 0;
}

// Yields 0 for a group without info and for a member whose info holds no number under that key.
static float GetGroupPriority(ObjectGroup* group, const ObjectClass& member)
{
    const ObjectGroupWithInfo* const withInfo = Cast<ObjectGroupWithInfo>(group);
    return withInfo ? ScriptDictionary::GetNumber(withInfo->GetInfo(member.GetName()), "Priority").value_or(0) : 0;
}

ObjectClass* OptimizedSelectTarget::SelectBestTarget() const
{
    const ShipClass* const ship = GetShip();
    const SetClass* const set = ship ? ship->GetContainingSet() : nullptr;
    if (!set || !targetGroup)
        return nullptr;
    // Both keep their memory between calls.
    static std::vector<ObjectClass*> candidates;
    // Being static, they are shared by all ships that choose a target. Their contents mean nothing
    // after the call, and a nested call would overwrite them.
    static std::vector<const ObjectClass*> targetsOfOthers;

    targetGroup->CollectActiveObjectsInSet(set, candidates);
    std::erase_if(candidates, [&](ObjectClass* member) { return !IsCandidate(*ship, *member); });
    // A lone candidate wins whatever its score, which spares the walk over all ships of the set.
    if (candidates.size() < 2)
        return candidates.empty() ? nullptr : candidates.front();

    // Collected once for all candidates. If three other ships target the same candidate, it is
    // listed three times and its popularity is 3.
    targetsOfOthers.clear();
    for (const ShipClass* other : set->GetClassObjects<ShipClass>())
        if (const ObjectClass* const target = other != ship ? other->GetTarget() : nullptr)
            targetsOfOthers.push_back(target);

    ObjectClass* best = candidates.front();
    // Scores can be negative, for instance for a candidate astern, so 0 would not do as a start.
    float bestScore = std::numeric_limits<float>::lowest();
    for (ObjectClass* candidate : candidates) {
        const auto popularity = static_cast<std::int32_t>(std::ranges::count(targetsOfOthers, candidate));
        if (const float score = ScoreTarget(*ship, *candidate, popularity); score > bestScore) {
            best = candidate;
            bestScore = score;
        }
    }
    return best;
}

bool OptimizedSelectTarget::IsCandidate(const ShipClass& ship, ObjectClass& object) const
{
    const ShipClass* const otherShip = Cast<ShipClass>(&object);
    // The group may contain the ship itself, which must not become its own target.
    return &object != &ship && !object.IsDeadOrDying() && !(otherShip && otherShip->IsCloaked()) &&
           (ignoresSensors || ship.CanSee(object));
}

float OptimizedSelectTarget::ScoreTarget(const ShipClass& ship, ObjectClass& candidate, std::int32_t popularity) const
{
    float score = factors.popularity * static_cast<float>(popularity) + factors.damage * GetDamageDoneBy(candidate);
    // The script dictionary is searched only if the result can matter.
    if (factors.priority != 0)
        score += factors.priority * GetGroupPriority(targetGroup, candidate);
    // If this node sets the ship's target, the ship's actual target counts, even when something
    // else has set it since. Otherwise it is the name last chosen.
    if (setsShipTarget ? ship.IsTargeting(candidate) : IsCurrentTarget(candidate))
        score += factors.isTarget;

    NiPoint3 direction = candidate.GetWorldLocation() - ship.GetWorldLocation();
    // At distance 0 there is no direction, and neither term is added. At 120 units the distance
    // term is 30 / 120, a quarter of its factor.
    if (const float distance = direction.Unitize(); distance > 0)
        score += factors.distance * std::min(FULL_SCORE_DISTANCE / distance, 1.0f) +
                 factors.inFront * direction.Dot(ship.GetWorldForward());

    if (const ShipClass* const other = Cast<ShipClass>(&candidate)) {
        score += factors.weapons * GetMeanWeaponCondition(*other);
        if (const ShieldClass* const shields = other->GetShields())
            score += factors.shield * shields->GetShieldPercentage();
        if (const HullClass* const hull = other->GetHull())
            score += factors.hull * hull->GetCombinedConditionPercentage();
    }
    return score;
}

void OptimizedSelectTarget::RememberDamage(const ObjectClass& attacker, float share)
{
    // References to deleted attackers have become null and are dropped here, so the list does not
    // grow with every ship that is gone.
    std::erase_if(attackers, [](const Attacker& known) { return !known.object; });
    const auto known = std::ranges::find(attackers, ObjRef<ObjectClass>(&attacker), &Attacker::object);
    if (known != attackers.end())
        known->damage += share;
    else
        attackers.push_back({&attacker, share});
}

float OptimizedSelectTarget::GetDamageDoneBy(const ObjectClass& object) const
{
    const auto known = std::ranges::find(attackers, ObjRef<ObjectClass>(&object), &Attacker::object);
    return known != attackers.end() ? known->damage : 0;
}
