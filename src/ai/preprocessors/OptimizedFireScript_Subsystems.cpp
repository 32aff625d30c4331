// Which subsystem of the target the weapons aim at.

#include "ai/preprocessors/OptimizedFireScript.h"

#include "framework/RKSystemWrapperClass.h"
#include "ships/ShipClass.h"

#include <algorithm>
#include <limits>

// With seven candidates a full round takes four choices, scoring 2, 2, 2 and 1 of them.
constexpr std::size_t SCORES_PER_CHOICE = 2; // each costs a ray against the target's hull

// Visits the subsystem if it can be targeted, and otherwise its children in the same way. A subsystem that is skipped
// hides those below it.
static void ForEachTargetable(ShipSubsystem& subsystem, const auto& isSkipped, const auto& visit)
{
    if (isSkipped(subsystem))
        return;
    if (subsystem.IsTargetable())
        return visit(subsystem);
    for (const auto& child : subsystem.GetChildSubsystems())
        ForEachTargetable(*child, isSkipped, visit);
}

static bool IsWrecked(const ShipSubsystem& subsystem) { return subsystem.GetCondition() <= 0; }

// Takes the first in the parent's order. The caller passes a disabled subsystem, so it cannot get
// the same one back. Null when there is no parent or no sibling works.
static ShipSubsystem* FindWorkingSibling(const ShipSubsystem& subsystem)
{
    if (const ShipSubsystem* const parent = subsystem.GetParentSubsystem())
        for (const auto& sibling : parent->GetChildSubsystems())
            if (!sibling->IsDisabled())
                return sibling.get();
    return nullptr;
}

// The first matching row wins, so a more specific class must stand above its base. A hull that is
// critical and in reach still gets at most -200 + 6 + 1 = -193, while a class not listed starts at
// 0.
static float GetClassAppeal(const ShipSubsystem& subsystem)
{
    constexpr std::pair<std::int32_t, float> appeals[] = {
        {CT_WEAPON_SYSTEM, 5},
        {CT_WEAPON, 5},
        {CT_SHIELD_SUBSYSTEM, 5},
        {CT_CLOAKING_SUBSYSTEM, 4},
        {CT_IMPULSE_ENGINE_SUBSYSTEM, 3},
        {CT_HULL_SUBSYSTEM, -200},
    };
    for (const auto& [classType, appeal] : appeals)
        if (subsystem.IsTypeOf(classType))
            return appeal;
    return 0;
}

ShipSubsystem* OptimizedFireScript::ChooseSubsystemTarget(const ShipClass& ship, const ShipClass& target)
{
    // The list outranks the scores, and both outrank the ship's own selection. When the list
    // offers nothing the result is null, with no fallback to the others.
    if (HasSubsystemTargets())
        return PickListedSubsystem(target);
    ShipSubsystem* const selected = ship.GetTargetSubsystem();
    if (choosesSubsystems || (choosesInPlaceOfHull && selected && selected->IsTypeOf(CT_HULL_SUBSYSTEM)))
        return AutoChooseSubsystem(ship, target);
    return selected && IsSpared(*selected) ? FindWorkingSibling(*selected) : selected;
}

bool OptimizedFireScript::IsSpared(const ShipSubsystem& subsystem) const
{
    return !attacksDisabled && subsystem.IsDisabled();
}

// The first that the list offers or, in order to disable, the first that still works.
ShipSubsystem* OptimizedFireScript::PickListedSubsystem(const ShipClass& target) const
{
    ShipSubsystem* best = nullptr;
    const auto isSkipped = [this](const ShipSubsystem& subsystem) {
        return IsWrecked(subsystem) || IsSpared(subsystem);
    };
    const auto consider = [&](ShipSubsystem& subsystem) {
        // With disablesFirst, a disabled pick gives way to the first working one and then stays.
        // This matters only with attacksDisabled, since disabled subsystems are otherwise skipped
        // before they get here.
        if (!best || (disablesFirst && best->IsDisabled() && !subsystem.IsDisabled()))
            best = &subsystem;
    };
    // Classes form the outer loop, so every subsystem of an earlier class is considered before
    // those of a later one.
    for (const std::int32_t classType : subsystemTargets)
        for (const auto& subsystem : target.GetSubsystems())
            if (subsystem->IsTypeOf(classType))
                ForEachTargetable(*subsystem, isSkipped, consider);
    return best;
}

ShipSubsystem* OptimizedFireScript::AutoChooseSubsystem(const ShipClass& ship, const ShipClass& target)
{
    static std::vector<ShipSubsystem*> candidates; // keeps its memory between calls
    candidates.clear();
    for (const auto& subsystem : target.GetSubsystems())
        ForEachTargetable(*subsystem, IsWrecked, [this](ShipSubsystem& candidate) {
            // Tested here and not as a reason to skip, so a disabled group that cannot be targeted
            // itself still offers its children.
            if (!IsSpared(candidate))
                candidates.push_back(&candidate);
        });
    // Must precede the choice, which goes through all stored scores and could otherwise return a
    // wreck or a part of an earlier target. RefreshScores comes second because it uses up the
    // list.
    ForgetScoresExcept(candidates);
    RefreshScores(ship, candidates);

    std::int32_t bestID = 0;
    float bestValue = std::numeric_limits<float>::lowest();
    // Scores from earlier choices compete with the new ones. The comparison is strict, so the
    // first in the map's order wins a tie.
    for (const auto& [subsystemID, score] : scores)
        if (score.value > bestValue) {
            bestID = subsystemID;
            bestValue = score.value;
        }
    return RKObject::GetObjectByID<ShipSubsystem>(bestID);
}

void OptimizedFireScript::ForgetScoresExcept(const std::vector<ShipSubsystem*>& candidates)
{
    // The IDs are collected first, so that the map is not changed while it is being walked.
    static std::vector<std::int32_t> staleIDs; // keeps its memory between calls
    staleIDs.clear();
    for (const auto& [subsystemID, score] : scores)
        if (std::ranges::find(candidates, subsystemID, &ShipSubsystem::GetObjID) == candidates.end())
            staleIDs.push_back(subsystemID);
    for (const std::int32_t subsystemID : staleIDs)
        scores.Remove(subsystemID);
}

// Scores a few candidates, drawn from those that this generation has not reached yet. The list is used up.
void OptimizedFireScript::RefreshScores(const ShipClass& ship, std::vector<ShipSubsystem*>& candidates)
{
    const auto isUpToDate = [this](const ShipSubsystem* candidate) {
        const Score* const score = scores.Find(candidate->GetObjID());
        return score && score->generation == generation;
    };
    // all_of is true for an empty list, hence the first test: without candidates no new round
    // begins. The sum is unsigned because signed overflow is undefined; wrapping is acceptable as
    // generations are only compared for equality.
    if (!candidates.empty() && std::ranges::all_of(candidates, isUpToDate))
        generation = static_cast<std::int32_t>(static_cast<std::uint32_t>(generation) + 1);
    std::erase_if(candidates, isUpToDate);
    // Drops random candidates until two are left, so the order of the subsystems does not decide
    // which are scored first.
    while (candidates.size() > SCORES_PER_CHOICE)
        candidates.erase(candidates.begin() +
                         g_kSystemWrapper.GetRandomNumber(static_cast<std::int32_t>(candidates.size())));
    for (const ShipSubsystem* candidate : candidates)
        scores[candidate->GetObjID()] = {generation, ScoreSubsystem(ship, *candidate)};
}

// Prefers what is dangerous or vital, what takes little to disable, and what a shot from here can reach.
float OptimizedFireScript::ScoreSubsystem(const ShipClass& ship, const ShipSubsystem& subsystem) const
{
    const float condition = subsystem.GetCondition();
    // The damage still needed to disable it, or 0 once it is disabled. With a maximum of 1000, a
    // threshold of 0.25 and full condition this is 750, so a shield subsystem starts at 5 - 0.0005
    // * 1750 = 4.125. At condition 200 it is 0, and the score rises to 4.9.
    const float untilDisabled =
        std::max(condition - subsystem.GetDisabledPercentage() * subsystem.GetMaxCondition(), 0.0f);
    float score = GetClassAppeal(subsystem) - 0.0005f * (condition + untilDisabled);
    if (subsystem.IsCritical())
        score += 6;
    if (disablesFirst && subsystem.IsDisabled())
        score -= 3;
    if (subsystem.IsHittableFromLocation(ship.GetWorldLocation()))
        score += 1;
    return score;
}
