/*
 * Implements what a ship's subsystems have in common: a property with ratings, a condition, a tree
 * of children, and the events that report changes. SetCondition stores a new condition and lets
 * the watcher compare its percentage with the thresholds; Update repeats that check, recomputes
 * the percentage combined with the children, and reports when the subsystem becomes disabled or
 * works again. SetParentShip builds the threshold checks from the property held at that moment, so
 * the property should be set before the subsystem joins a ship or a parent. Many questions walk
 * the tree recursively and rely on AddChildSubsystem to keep it free of cycles.
 */
#include "ships/subsystems/ShipSubsystem.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "platform/Random.h"
#include "ships/ShipClass.h"
#include "ships/properties/SubsystemProperty.h"

#include <algorithm>
#include <cmath>
#include <utility>

// The accumulator starts at a random part of the interval, so that subsystems built together do
// not all fall due in the same frame.
ShipSubsystem::ShipSubsystem(std::int32_t id)
    : RKEventHandlerObject(id),
      updateAccumulator(static_cast<float>(Random::Draw()) * UPDATE_INTERVAL / Random::LARGEST)
{
    // SetParentShip removes the old range checks before it adds new ones; these IDs tell it at the
    // first call that there are none.
    std::ranges::fill(eventRanges, FloatRangeWatcher::RID_INVALID);

    // Every machine of a multiplayer game builds a ship's subsystems in the same order, so that their IDs agree.
    if (!id && localMachine.IsMultiplayer() && !localMachine.IsIgnoreClientIDForObjectCreation())
        if (const std::int32_t next = localMachine.TakeClientID())
            SetObjID(next);
}

ShipSubsystem::~ShipSubsystem() = default;

// -- Property ---------------------------------------------------------------------------------------------------------

SubsystemProperty* ShipSubsystem::GetProperty() const { return static_cast<SubsystemProperty*>(property.Get()); }

void ShipSubsystem::SetProperty(SubsystemProperty* newProperty)
{
    property.Reset(newProperty);
    // Must follow the new property, which supplies the maximum. The subsystem is then at full
    // condition, whatever it was before, and no damage event is sent.
    SetCondition(GetMaxCondition());
}

const char* ShipSubsystem::GetName() const
{
    if (!GetProperty())
        return nullptr;
    // The pointer leads into a copy held by this subsystem, and the next call of GetName on it
    // replaces that copy. Callers that keep the name longer must copy it.
    return nameCopy.emplace(GetProperty()->GetName().GetCString()).c_str();
}

RKString ShipSubsystem::GetDisplayName() const
{
    const char* name = GetName();
    if (!name)
        return {};
    const RKLocalizationDatabase* names = g_kLocalizationManager.Load("data/RKL/Subsystems.rkl", false);
    // The plain name stands in when the database or the entry is missing.
    return names && names->HasString(name) ? names->GetString(name) : RKString(name);
}

float ShipSubsystem::GetMaxCondition() const { return GetProperty() ? GetProperty()->maxCondition : 1; }
bool ShipSubsystem::IsCritical() const { return ReadProperty(&SubsystemProperty::critical); }
bool ShipSubsystem::IsTargetable() const { return ReadProperty(&SubsystemProperty::targetable); }
float ShipSubsystem::GetRepairComplexity() const { return ReadProperty(&SubsystemProperty::repairComplexity); }
float ShipSubsystem::GetDisabledPercentage() const { return ReadProperty(&SubsystemProperty::disabledPercentage); }
float ShipSubsystem::GetRadius() const { return ReadProperty(&SubsystemProperty::radius); }
RKPoint3 ShipSubsystem::GetPosition() const { return ReadProperty(&SubsystemProperty::position); }

// -- Condition --------------------------------------------------------------------------------------------------------

void ShipSubsystem::SetCondition(float value)
{
    const float maximum = GetMaxCondition();
    value = std::min(value, maximum);
    // NaN and negative infinity leave the condition as it was. Positive infinity has already been
    // cut to the maximum and counts as a full repair.
    if (!std::isfinite(value))
        return;
    condition = value;
    RefreshConditionPercentage();

    ShipClass* ship = GetParentShip();
    // Sent whenever the new condition is below the maximum, so a partial repair sends it too. A
    // dying ship no longer reports damage.
    if (condition < maximum && !(ship && ship->IsDying()))
        g_kEventManager.AddEvent(NewEvent<RKObjPtrEvent>(ET_SUBSYSTEM_DAMAGED, nullptr, ship, ObjRef<RKObject>(this)));
}

void ShipSubsystem::RefreshConditionPercentage()
{
    const float maximum = GetMaxCondition();
    // A maximum of 0 gives 0 percent instead of a division by zero.
    conditionPercentage = maximum > 0 ? condition / maximum : 0;
    conditionWatcher.CheckValue();
}

void ShipSubsystem::Repair(float points)
{
    const float complexity = GetRepairComplexity();
    // Complexity divides the effect: 100 points at complexity 4 restore 25. At complexity 0
    // nothing is restored, which also avoids the division.
    SetCondition(condition + (complexity != 0 ? points / complexity : 0));
}

float ShipSubsystem::GetCombinedConditionPercentage() const
{
    if (children.empty())
        return combinedPercentage = conditionPercentage;
    // A subsystem that cannot be targeted leaves its own condition out of the average. With 1.0
    // itself and children at 0.5 and 0.6 the result is 2.1 / 3 = 0.7 if it is targetable, else 1.1
    // / 2 = 0.55. Each child counts once, however many children it has itself.
    const bool countsItself = IsTargetable();
    float sum = countsItself ? conditionPercentage : 0;
    for (const auto& child : children)
        sum += child->GetCombinedConditionPercentage();
    return combinedPercentage = sum / static_cast<float>(children.size() + countsItself);
}

bool ShipSubsystem::IsDisabled() const
{
    // Without the test for empty, a subsystem that has no children would always be disabled,
    // because all_of is true for an empty list.
    return conditionPercentage < GetDisabledPercentage() ||
           (!children.empty() && std::ranges::all_of(children, &ShipSubsystem::IsDisabled));
}

void ShipSubsystem::SetInvincible(bool on)
{
    invincible = on;
    for (const auto& child : children)
        child->SetInvincible(on);
}

// -- Tree -------------------------------------------------------------------------------------------------------------

ShipClass* ShipSubsystem::GetParentShip() const { return parentShip; }

bool ShipSubsystem::IsOnLocalPlayerShip() const { return parentShip && parentShip->IsLocalPlayerShip(); }

RKObject* ShipSubsystem::GetOwningObject() { return parentShip ? static_cast<RKObject*>(parentShip) : this; }

// There are so many that a saved game leaves them out, and the fix-up makes them anew.
RKFloatEvent* ShipSubsystem::MakeConditionEvent(int i)
{
    // The order must match the ranges in SetParentShip, which pairs event and threshold by index.
    static constexpr std::int32_t types[NUM_CONDITION_EVENTS] = {
        ET_SUBSYSTEM_DISABLED, ET_SUBSYSTEM_OPERATIONAL, ET_SUBSYSTEM_DESTROYED, ET_SUBSYSTEM_COMPLETELY_DESTROYED,
        ET_SUBSYSTEM_REBUILT};
    auto* const event = NewEvent<RKFloatEvent>(types[i], this, parentShip.Get());
    event->SetNotSaved(true);
    return event;
}

void ShipSubsystem::SetParentShip(ShipClass* ship)
{
    // Slightly above 0, so that a condition of exactly 0 lies below it.
    constexpr float nothingLeft = 1e-6f;
    constexpr auto above = FloatRangeWatcher::FRW_ABOVE, below = FloatRangeWatcher::FRW_BELOW;
    const float disabled = GetDisabledPercentage();
    const std::pair<float, FloatRangeWatcher::Kind> ranges[NUM_CONDITION_EVENTS] = {
        {disabled, below}, {disabled, above}, {nothingLeft, below}, {nothingLeft, below}, {nothingLeft, above}};

    // Set before the loop, because MakeConditionEvent addresses the events by this member.
    parentShip = ship;
    for (int i = 0; i < NUM_CONDITION_EVENTS; ++i) {
        const auto [threshold, direction] = ranges[i];
        // Without this a second call would leave the checks whose events were made for the
        // previous ship.
        GetEventWatcher(i).RemoveRangeCheck(eventRanges[i]);
        eventRanges[i] = GetEventWatcher(i).AddRangeCheck(threshold, direction, MakeConditionEvent(i));
    }
}

bool ShipSubsystem::Contains(const ShipSubsystem* other) const
{
    return this == other ||
           std::ranges::any_of(children, [other](const auto& child) { return child->Contains(other); });
}

void ShipSubsystem::AddChildSubsystem(ShipSubsystem* child)
{
    // Contains is also true for the subsystem itself, so neither itself nor one of its ancestors
    // can become its child; such a cycle would make the recursive methods run forever. A refused
    // child changes nothing.
    if (!child || child->IsOwned() || child->Contains(this))
        return;
    children.emplace_back(child);
    child->SetParentSubsystem(this);
    child->SetParentShip(GetParentShip());
}

ShipSubsystem* ShipSubsystem::GetChildSubsystem(std::int32_t index) const
{
    return index >= 0 && index < GetNumChildSubsystems() ? children[static_cast<std::size_t>(index)].get() : nullptr;
}

std::int32_t ShipSubsystem::GetChildSubsystemIndex(const ShipSubsystem* child) const
{
    const auto found = std::ranges::find(children, child, &List::value_type::get);
    // A null child is not found, so the first test keeps it from being dereferenced.
    if (found == children.end() || child->GetParentSubsystem() != this)
        return -1;
    return static_cast<std::int32_t>(found - children.begin());
}

bool ShipSubsystem::HasTargetableChildSubsystem() const
{
    return std::ranges::any_of(
        children, [](const auto& child) { return child->IsTargetable() || child->HasTargetableChildSubsystem(); });
}

ShipSubsystem* ShipSubsystem::GetNextTargetableChildSubsystem(const ShipSubsystem* current) const
{
    // The search begins behind the current child and wraps around: of four children with the
    // current one at index 2, it tries 3, 0, 1 and 2, and skips the last as the current one. A
    // null or foreign subsystem has index -1, so the search starts at 0. Without children the loop
    // never runs, so the remainder by a count of 0 is never taken.
    const std::int32_t start = GetChildSubsystemIndex(current) + 1, count = GetNumChildSubsystems();
    for (std::int32_t step = 0; step < count; ++step) {
        ShipSubsystem* child = GetChildSubsystem((start + step) % count);
        if (child != current && child->IsTargetable() && child->GetCondition() > 0)
            return child;
    }
    return nullptr;
}

// -- Updating ---------------------------------------------------------------------------------------------------------

void ShipSubsystem::Update(float dt)
{
    lastUpdateLength = dt;
    RefreshConditionPercentage();
    // Must come before the watcher's check, as the call also stores the percentage in
    // combinedPercentage.
    const float combined = GetCombinedConditionPercentage();
    combinedWatcher.CheckValue();

    // The member holds the state last reported, so an event goes out only when the state changes
    // and not on every update.
    if (IsDisabled() == completelyDisabled)
        return;
    completelyDisabled = !completelyDisabled;
    const std::int32_t type =
        completelyDisabled ? ET_SUBSYSTEM_COMPLETELY_DISABLED : ET_SUBSYSTEM_PARTIALLY_OPERATIONAL;
    g_kEventManager.AddEvent(NewEvent<RKFloatEvent>(type, this, GetParentShip(), combined));
}

// Both set the accumulator first: a weapon's update can run scripts that delete the ship.
void ShipSubsystem::UpdateWholeIntervals()
{
    const float gathered = updateAccumulator;
    // Keeps the part beyond the last whole interval for later. If the interval were 0.25 seconds,
    // 0.6 gathered would give an update of 0.5 and leave 0.1.
    updateAccumulator = std::fmod(gathered, UPDATE_INTERVAL);
    Update(gathered - updateAccumulator);
}

// Spends the time gathered so far together with dt and leaves the accumulator empty, so no time is
// lost or counted twice.
void ShipSubsystem::UpdateNow(float dt) { Update(std::exchange(updateAccumulator, 0.0f) + dt); }
