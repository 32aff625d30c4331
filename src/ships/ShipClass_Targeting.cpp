// The ship's target, the subsystem of it that is aimed at, and the aim point that the weapons get.

#include "ships/ShipClass.h"
#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "ships/subsystems/HullClass.h"
#include "ships/subsystems/PlayerSensorTracker.h"
#include "ships/weapons/WeaponSystem.h"
#include "world/sets/SetClass.h"

// Aiming at a ship without naming a subsystem means aiming at her hull. For any other target the
// null stays.
static ShipSubsystem* SubsystemOrHull(ShipSubsystem* subsystem, ObjectClass* target)
{
    const auto* const ship = Cast<ShipClass>(target);
    return subsystem || !ship ? subsystem : ship->GetHull();
}

// -- What the ship can see and target ---------------------------------------------------------------------------------

bool ShipClass::CanSee(const ObjectClass& other) const
{
    const SensorSubsystem* const sensors = GetSensorSubsystem();
    // A ship without sensors sees nothing, and so can target nothing, although `IsObjectKnown`
    // answers true for her.
    return sensors && sensors->IsObjectVisible(&other);
}

bool ShipClass::IsObjectKnown(const ObjectClass& other) const
{
    const SensorSubsystem* const sensors = GetSensorSubsystem();
    return !sensors || sensors->IsObjectKnown(&other); // without any she has nothing to learn
}

bool ShipClass::CanTargetObject(const ObjectClass* other) const
{
    return other && other != this && other->IsTargetable() && CanSee(*other);
}

void ShipClass::SetTargetable(bool on)
{
    targetable = on;
    ShipClass* const player = Game::GetCurrentPlayer();
    if (!player || player == this)
        return;
    // Only the current player's ship is made to drop the target here.
    if (!on && player->IsTargeting(*this))
        player->SetTargetObject(nullptr);
    PlayerSensorTracker::Get().ObjectTargetableChanged(*this);
}

// -- The target -------------------------------------------------------------------------------------------------------

ObjectClass* ShipClass::GetTarget() const
{
    if (!GetContainingSet())
        return nullptr;
    // The target is checked when it is asked for: one that is in another set or has no name is
    // forgotten for good. Outside a set the answer is null, but the stored target stays.
    if (!SharesSetWith(target) || !target->GetName())
        target = nullptr;
    return target;
}

void ShipClass::SetTarget(const char* name)
{
    // A null name clears the target. Outside a set the call does nothing.
    if (const SetClass* const set = GetContainingSet())
        SetTargetObject(name ? set->GetClassObjectByName<ObjectClass>(name) : nullptr);
}

void ShipClass::SetTargetByID(std::int32_t id)
{
    if (const SetClass* const set = GetContainingSet())
        SetTargetObject(set->GetClassObjectByID<ObjectClass>(id));
}

void ShipClass::SetTargetObject(ObjectClass* object, ShipSubsystem* subsystem)
{
    const ObjectInUse shipInUse(this), subsystemInUse(subsystem); // Stopping the weapons may run scripts.
    // Holds the old target by reference because the event below still needs it after `target` has
    // changed. Without an old target the branch is always taken.
    if (const ObjRef<RKObject> previous = GetTarget(); !previous || object != previous.Get()) {
        // An object without a name is refused, as `GetTarget` would drop it anyway.
        target = object && object->GetName() ? object : nullptr;
        StopFiringWeapons();
        g_kEventManager.AddEvent(NewEvent<RKObjPtrEvent>(ET_TARGET_WAS_CHANGED, subsystem, this, previous));
    }
    // Runs for an unchanged target too, so that the subsystem can change alone. It must follow the
    // assignment, because it looks up the hull of the new target.
    SetTargetSubsystem(subsystem);
}

ObjectClass* ShipClass::GetNextTarget()
{
    const SetClass* const set = GetContainingSet();
    if (!set)
        return nullptr;
    BaseObjectClass* candidate = GetTarget();
    // Counting the steps ends the search when nothing in the set can be targeted.
    for (int steps = set->GetObjects().GetCount(); steps > 0; --steps) {
        candidate = set->GetNextObject(candidate);
        if (auto* const object = Cast<ObjectClass>(candidate); CanTargetObject(object) && object->GetName()) {
            SetTargetObject(object);
            return object;
        }
    }
    return nullptr;
}

// Follows a change that was made elsewhere, so it neither stops the weapons nor announces anything.
void ShipClass::SetTargetHandler(RKEvent* event)
{
    if (const auto* const order = Cast<RKIntEvent>(event)) {
        // Set first, since the hull on the next line is that of the new target.
        target = GetObjectByID<ObjectClass>(order->GetValue());
        targetSubsystem = SubsystemOrHull(Cast<ShipSubsystem>(event->GetSource()), target);
    }
    CallNextHandler(event);
}

// -- The aim point ----------------------------------------------------------------------------------------------------

void ShipClass::SetTargetSubsystem(ShipSubsystem* subsystem)
{
    subsystem = SubsystemOrHull(subsystem, GetTarget());
    // A subsystem that no longer exists counts as a change even if the pointers compare equal.
    const bool changed = subsystem != targetSubsystem.Get() || targetSubsystem.IsGone();
    targetSubsystem = subsystem;
    // An offset chosen for the old subsystem would be wrong for the new one, so aiming returns to
    // the damage point.
    if (subsystem && changed)
        UseTargetOffsetRK(false);
    // Ships flown by an AI aim anew with their next `StartFiring`.
    if (subsystem && IsLocalPlayerShip())
        for (WeaponSystem* const system : GetPrincipalWeaponSystems())
            if (system)
                system->SetTargetOffset(subsystem->GetParentShip(), subsystem->GetDamagePoint());
    if (changed)
        g_kEventManager.AddEvent(NewEvent(ET_TARGETED_SUBSYSTEM_CHANGED, nullptr, this));
}

RKPoint3 ShipClass::GetTargetOffsetRK()
{
    // Worked out anew on each call, so the point follows the subsystem. A custom offset is left
    // alone, and with neither the result is a default point.
    if (!useTargetOffset)
        targetOffset = targetSubsystem ? targetSubsystem->GetDamagePoint() : RKPoint3();
    return targetOffset;
}

void ShipClass::UseTargetOffsetRK(bool use, const NiPoint3* offset)
{
    // A new offset goes through even if one is already in use. Otherwise there is work only when
    // the flag changes; switching on without a usable offset keeps the last point.
    if (use && offset && offset->IsFinite())
        targetOffset = *offset;
    else if (use == useTargetOffset)
        return;
    // Must be set before `GetTargetOffsetRK`, which decides by this flag whether to replace the
    // offset.
    useTargetOffset = use;

    const NiPoint3 aimPoint = GetTargetOffsetRK();
    for (const auto& subsystem : GetSubsystems())
        if (auto* const system = Cast<WeaponSystem>(subsystem.get()))
            system->MoveAimPoint(GetTarget(), aimPoint);
    g_kEventManager.AddEvent(NewEvent(ET_TARGET_OFFSET_CHANGED, nullptr, this));
}
