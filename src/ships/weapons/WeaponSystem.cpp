/*
 * Keeps the state that outlives a single firing pass: the last weapon and group, the chain in use
 * and the target list. It is stored in full in records, while the network state adds only the wish
 * to fire to that of the base class.
 */
#include "ships/weapons/WeaponSystem.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "ships/properties/WeaponSystemProperty.h"

WeaponSystem::WeaponSystem(std::int32_t id, DrawMode mode) : PoweredSubsystem(id, mode)
{
    if (id == 0) // The handler of a loaded system comes back with the event manager.
        g_kEventManager.AddBroadcastHandler(ET_EXITED_SET, this, HandlerName<&WeaponSystem::ObjectExitedSet>());
}

WeaponSystemProperty* WeaponSystem::GetProperty() const { return GetPropertyAs<WeaponSystemProperty>(); }

bool WeaponSystem::IsSingleFire() const { return ReadProperty(&WeaponSystemProperty::singleFire); }

bool WeaponSystem::ShouldBeAimed() const { return ReadProperty(&WeaponSystemProperty::aimedWeapon); }

void WeaponSystem::TurnOff()
{
    // A system that is already off keeps its list untouched.
    if (!IsOn())
        return;
    PoweredSubsystem::TurnOff();
    ClearTargetList();
}

Weapon* WeaponSystem::GetNextWeapon() const
{
    const std::int32_t count = GetNumChildSubsystems();
    // With four children, 3 is followed by 0, and NONE (-1) also leads to 0. The count is checked
    // first because a modulo by zero is undefined.
    return count > 0 ? GetWeapon((lastWeaponFired + 1) % count) : nullptr;
}

// -- Firing chains ----------------------------------------------------------------------------------------------------

FiringChain* WeaponSystem::GetFiringChain(std::int32_t index)
{
    // Clamping comes before the cast, which would turn a negative index into a huge one.
    const auto position = static_cast<std::size_t>(std::max(index, 0));
    return position < firingChains.size() ? &firingChains[position] : nullptr;
}

const char* WeaponSystem::GetFiringChainName(std::int32_t index)
{
    const FiringChain* const chain = GetFiringChain(index);
    return chain ? chain->GetName() : nullptr;
}

void WeaponSystem::SetFiringChainMode(std::int32_t index)
{
    // A negative index is accepted and later selects the first chain.
    if (index < GetNumFiringChains())
        firingChainMode = index;
}

// -- Records ----------------------------------------------------------------------------------------------------------

std::int32_t WeaponSystem::WriteNetState(RKFileStream& stream)
{
    PoweredSubsystem::WriteNetState(stream);
    stream.WriteBool(tryingToFire);
    return stream.GetPos();
}

std::int32_t WeaponSystem::ReadNetState(RKFileStream& stream)
{
    PoweredSubsystem::ReadNetState(stream);
    const bool trying = stream.ReadBool();
    // After a failed read the old value stays, as the one just read means nothing.
    if (!stream.GetError())
        tryingToFire = trying;
    return stream.GetPos();
}

void WeaponSystem::Fields(Record& record)
{
    PoweredSubsystem::Fields(record);
    // Holds a place in the record's layout. Whatever is loaded into it is dropped.
    bool reserved = false;
    record.Values(tryingToFire, firing, reserved, forceUpdate);
    record.Values(groupFireMode, lastWeaponFired, firingChainMode, lastGroupFired);
    record.List(targets, [&](TargetEntry& entry) { entry.Fields(record); }, 16);
    record.List(firingChains, [&](FiringChain& chain) { chain.Fields(record); }, 8);
    // An index without a child would start the next pass at the wrong place, so the turn begins
    // again at child 0.
    if (record.IsLoading() && !GetChildSubsystem(lastWeaponFired))
        lastWeaponFired = NONE;
}

ClassHandlers WeaponSystem::Handlers()
{
    return {Unbound<&WeaponSystem::ObjectExitedSet>("WeaponSystem::ObjectExitedSet")};
}
