/*
 * Keeps three views of a ship's subsystems: the owning top-level list, the update schedule and one
 * slot per `Principal`. `Add` fills the first two, `MoveUnder` changes only the first, and
 * `MakePrincipal` fills the slots, so a principal subsystem need not be at the top level. `Fields`
 * both saves and loads, which keeps the two orders alike.
 */
#include "ships/ShipSubsystemTable.h"

#include "framework/objects/Record.h"
#include "ships/ShipClass.h"

#include <algorithm>
#include <utility>

// In the order of `Principal`.
constexpr std::int32_t PRINCIPAL_TYPES[] = {
    CT_POWER_SUBSYSTEM,       CT_HULL_SUBSYSTEM,      CT_SHIELD_SUBSYSTEM, CT_TORPEDO_SYSTEM,
    CT_PHASER_SYSTEM,         CT_PULSE_WEAPON_SYSTEM, CT_SENSOR_SUBSYSTEM, CT_IMPULSE_ENGINE_SUBSYSTEM,
    CT_WARP_ENGINE_SUBSYSTEM, CT_TRACTOR_BEAM_SYSTEM, CT_REPAIR_SUBSYSTEM, CT_CLOAKING_SUBSYSTEM,
};
// Catches a missing type, but not two that are swapped.
static_assert(std::size(PRINCIPAL_TYPES) == static_cast<std::size_t>(Principal::COUNT));

// The last two have their own steps in `Update`.
constexpr std::int32_t UNSCHEDULED_TYPES[] = {
    CT_PHASER_SYSTEM,          CT_TRACTOR_BEAM_SYSTEM, CT_PHASER_BANK,           CT_TORPEDO_TUBE,
    CT_TRACTOR_BEAM_PROJECTOR, CT_PULSE_WEAPON,        CT_WARP_ENGINE_SUBSYSTEM, CT_CLOAKING_SUBSYSTEM,
};

void ShipSubsystemTable::Add(ShipSubsystem* subsystem)
{
    if (!subsystem || subsystem->IsOwned())
        return;
    topLevel.emplace_back(subsystem);
    if (std::ranges::none_of(UNSCHEDULED_TYPES, [subsystem](std::int32_t type) { return subsystem->IsTypeOf(type); }))
        updateList.emplace_back(subsystem);
}

void ShipSubsystemTable::MoveUnder(ShipSubsystem& subsystem, ShipSubsystem& parent)
{
    const auto entry = std::ranges::find(topLevel, &subsystem, &ShipSubsystem::List::value_type::get);
    // A parent from below the subsystem itself is refused, as the two would then own each other.
    if (entry == topLevel.end() || subsystem.Contains(&parent))
        return;
    // Releasing comes before erasing, because an entry that still owned the subsystem would delete
    // it.
    parent.AddChildSubsystem(entry->release());
    topLevel.erase(entry);
}

void ShipSubsystemTable::MakePrincipal(ShipSubsystem& subsystem)
{
    for (std::size_t i = 0; i < principals.size(); ++i)
        if (subsystem.IsTypeOf(PRINCIPAL_TYPES[i]))
            principals[i] = &subsystem;
}

void ShipSubsystemTable::Update(float dt, const ObjRef<ShipClass>& ship)
{
    // The warp engine and the cloaking device go first and run every frame while they change state, else last.
    ObjRef<ShipSubsystem> selfTimed[] = {GetPrincipal(Principal::WARP_ENGINE), GetPrincipal(Principal::CLOAK)};
    // The exchange empties the local entry, so the last loop skips what has already run in this
    // frame.
    for (ObjRef<ShipSubsystem>& subsystem : selfTimed)
        if (subsystem && subsystem->NeedsUpdateEveryFrame())
            std::exchange(subsystem, nullptr)->UpdateNow(dt);

    // Goes by index and rereads the size, as scripts may alter the list. `ship` is tested first,
    // because the list dies with it.
    for (std::size_t i = 0; ship && i < updateList.size(); ++i)
        if (ShipSubsystem* subsystem = updateList[i])
            subsystem->UpdateWhenDue(dt);

    // Reads only the local references, since the table may be gone by now.
    for (ShipSubsystem* subsystem : selfTimed)
        if (subsystem)
            subsystem->UpdateWhenDue(dt);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void ShipSubsystemTable::Fields(Record& record)
{
    TopLevelFields(record);
    UpdateListFields(record);
    for (std::size_t i = 0; i < principals.size(); ++i) {
        record.NeededRef(principals[i]);
        // `GetPrincipal` casts without a check, so a slot must never keep another class.
        if (principals[i] && !principals[i]->IsTypeOf(PRINCIPAL_TYPES[i]))
            principals[i] = nullptr; // A damaged file named a subsystem of another class.
    }
}

void ShipSubsystemTable::TopLevelFields(Record& record)
{
    std::int32_t marker = 234; // Precedes each subsystem's record, and is not checked.
    // Two subsystems are written as true, 234, A, true, 234, B, false.
    if (record.IsSaving()) {
        for (const auto& subsystem : topLevel) {
            record.Flag(true);
            record.Values(marker);
            if (!subsystem->Serialize(record.GetStream()))
                record.Fail();
        }
        record.Flag(false);
    } else if (record.IsLoading()) {
        ShipSubsystem::List previous = std::exchange(topLevel, {});
        while (record.Flag(false) && !record.GetStream().GetError()) {
            record.Values(marker);
            ShipSubsystem::LoadInto(topLevel, previous, record.GetStream());
        }
    }
}

void ShipSubsystemTable::UpdateListFields(Record& record)
{
    if (record.IsLoading())
        updateList.clear();
    // The flag is also the loop condition: when loading, the value read decides, as the list
    // starts empty.
    for (std::size_t i = 0; record.Flag(i < updateList.size()); ++i)
        record.NeededRef(record.IsLoading() ? updateList.emplace_back() : updateList[i]);
}
