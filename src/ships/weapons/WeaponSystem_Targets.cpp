// What a weapon system fires at, and which of those targets its ship can see.

#include "ships/weapons/WeaponSystem.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/SensorSubsystem.h"

#include <algorithm>

// -- The target list --------------------------------------------------------------------------------------------------

const TargetEntry* WeaponSystem::FindTargetEntry(const ObjectClass* target) const
{
    const auto found = std::ranges::find(targets, target, [](const TargetEntry& entry) { return entry.object.Get(); });
    return target && found != targets.end() ? &*found : nullptr;
}

TargetEntry* WeaponSystem::FindEntry(const ObjectClass* target)
{
    return const_cast<TargetEntry*>(FindTargetEntry(target));
}

void WeaponSystem::RemoveFromTargetList(const ObjectClass* target)
{
    if (const TargetEntry* const entry = FindTargetEntry(target))
        targets.erase(targets.begin() + (entry - targets.data()));
}

bool WeaponSystem::IsInShipsSet(const ObjectClass* object) const
{
    const ShipClass* const ship = GetParentShip();
    return ship && ship->SharesSetWith(object);
}

void WeaponSystem::UpdateTargetList()
{
    std::erase_if(targets, [this](const TargetEntry& entry) {
        const auto* const ship = Cast<ShipClass>(entry.object.Get());
        if (IsInShipsSet(entry.object))
            return ship && ship->IsCloaked();
        if (ship)
            departedTarget = ship;
        return true;
    });
    // Else a weapon that keeps firing would in the end fire through the hole that it has made.
    for (const TargetEntry& entry : targets)
        if (const auto* const object = Cast<DamageableObject>(entry.object.Get()))
            if (const auto point = object->FindPointOnHull(entry.offset); point && *point != entry.offset)
                MoveAimPoint(object, *point);
}

std::vector<ObjectClass*> WeaponSystem::GetTargetList() const
{
    std::vector<ObjectClass*> objects;
    for (const TargetEntry& entry : targets)
        if (IsInShipsSet(entry.object))
            objects.push_back(entry.object);
    return objects;
}

bool WeaponSystem::IsAimingAt(const ObjectClass& object) const
{
    bool aiming = IsInTargetList(&object);
    ForEachWeapon([&](const Weapon& weapon) { aiming = aiming || weapon.IsAimingAt(object); });
    return aiming;
}

// Other ships' departures must not end the firing of a system whose list is empty because it fires without a target.
void WeaponSystem::ObjectExitedSet(RKEvent* event)
{
    auto* const ship = Cast<ShipClass>(event->GetDestination());
    if (ship && ship == GetParentShip() && !ship->GetContainingSet()) {
        // A ship in no set gets no update that would end its beams, and they would stay behind in the old set.
        const ObjectInUse shipInUse(ship);
        return StopWeaponsThatFire();
    }
    if (!ship || (ship != departedTarget.Get() && !IsAimingAt(*ship)))
        return;
    departedTarget = nullptr;
    StopFiringAtTarget(ship);
}

// -- Aim points -------------------------------------------------------------------------------------------------------

void WeaponSystem::SetTargetOffset(const ObjectClass* target, const NiPoint3& offset)
{
    if (!target)
        return;
    if (TargetEntry* const entry = FindEntry(target))
        entry->offset = offset;
    ForEachWeapon([target](Weapon& weapon) {
        if (weapon.IsAimingAt(*target))
            weapon.SetTarget({});
    });
}

void WeaponSystem::MoveAimPoint(const ObjectClass* target, const NiPoint3& offset)
{
    if (!target)
        return;
    if (TargetEntry* const entry = FindEntry(target))
        entry->offset = offset;
    ForEachWeapon([&](Weapon& weapon) {
        if (weapon.IsAimingAt(*target))
            weapon.SetTarget({target, offset});
    });
}

std::optional<NiPoint3> WeaponSystem::GetTargetWorldPoint(const TargetEntry& entry) const
{
    if (!IsInShipsSet(entry.object))
        return std::nullopt;
    return entry.object->GetNode()->GetWorld().Apply(entry.offset);
}

// -- Visible targets --------------------------------------------------------------------------------------------------

namespace {

struct Sighting {
    ObjRef<ObjectClass> object;
    bool isVisible;
};

// One list serves all ships, one after the other.
struct {
    ObjRef<ShipClass> ship;
    std::vector<Sighting> sightings;

    const Sighting* Find(const ObjectClass* object) const
    {
        const auto found = std::ranges::find(sightings, object, [](const Sighting& seen) { return seen.object.Get(); });
        return found != sightings.end() ? &*found : nullptr;
    }
} visibleTargets;

} // namespace

void WeaponSystem::UpdateVisibleTargets(const ShipClass& ship)
{
    visibleTargets.ship = &ship;
    visibleTargets.sightings.clear();
    const SensorSubsystem* const sensors = ship.GetSensorSubsystem();
    if (!sensors)
        return;
    for (const WeaponSystem* const system : ship.GetPrincipalWeaponSystems()) {
        if (!system)
            continue;
        for (const TargetEntry& entry : system->targets)
            if (const ObjectClass* const object = entry.object; object && !visibleTargets.Find(object))
                visibleTargets.sightings.push_back({entry.object, sensors->IsObjectVisible(object)});
    }
}

void WeaponSystem::ForgetVisibleTargets() { visibleTargets.ship = nullptr; }

bool WeaponSystem::IsVisibleTarget(const ObjectClass* object) const
{
    const ShipClass* const ship = GetParentShip();
    if (!ship || !object)
        return false;
    if (visibleTargets.ship.Get() != ship) { // A script's volley. The list is good for this one question.
        UpdateVisibleTargets(*ship);
        ForgetVisibleTargets();
    }
    const Sighting* const sighting = visibleTargets.Find(object);
    return sighting && sighting->isVisible;
}
