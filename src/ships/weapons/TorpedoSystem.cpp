/*
 * Keeps the torpedo counts per ammo type and switches the tubes from one type to another. A count
 * goes down when a torpedo is launched, not when it is loaded, so a second total tracks the ready
 * ones, and the difference is what can still be loaded. `SetAmmoType` empties the tubes, changes
 * the type and lets them reload, at once or by their own timers. In multiplayer the machine that
 * decides for the ship also announces a new type.
 */
#include "ships/weapons/TorpedoSystem.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/weapons/TorpedoTube.h"

#include <algorithm>

static bool IsAmmoIndex(std::int32_t type) { return type >= 0 && type < TorpedoSystemProperty::MAX_AMMO_TYPES; }

template <class Visit> void TorpedoSystem::ForEachTube(Visit visit) const
{
    for (const auto& child : GetChildSubsystems())
        if (auto* const tube = Cast<TorpedoTube>(child.get()))
            visit(*tube);
}

void TorpedoSystem::SetProperty(SubsystemProperty* newProperty)
{
    WeaponSystem::SetProperty(newProperty);
    for (std::int32_t type = 0; const TorpedoAmmoType* const ammo = GetAmmoType(type); ++type)
        CountOf(type) = ammo->GetMaxTorpedoes();
}

// -- Ammo types -------------------------------------------------------------------------------------------------------

TorpedoAmmoType* TorpedoSystem::GetAmmoType(std::int32_t type) const
{
    // A property with two types gives null for type 2, though `counts` has room for it. A non-null
    // result also shows that the number is in range for `CountOf`, which checks nothing itself.
    return IsAmmoIndex(type) && type < GetNumAmmoTypes() ? GetProperty()->GetAmmoType(type) : nullptr;
}

void TorpedoSystem::SetAmmoType(std::int32_t type, bool reloadOverTime)
{
    if (!GetAmmoType(type))
        return;
    const bool isChange = type != currentType;
    ForEachTube([](TorpedoTube& tube) { tube.UnloadAll(); });
    // The type must change between unloading and reloading, because a tube loads only if the count
    // of the current type exceeds the number ready.
    currentType = type;
    if (!reloadOverTime)
        ForEachTube([](TorpedoTube& tube) { tube.ReloadAll(); });

    PostCountChanged();
    // Loading at once, as when a tube gets its parent, reports no type change here.
    if (reloadOverTime && IsOnLocalPlayerShip())
        g_kEventManager.AddEvent(NewEvent(ET_PLAYER_TORPEDO_TYPE_CHANGED, this, GetParentShip()));
    // `isChange` was taken before the type was replaced, so choosing the same type again announces
    // nothing.
    if (isChange && localMachine.IsMultiplayer() && DecidesAmmoType())
        g_kEventManager.AddEvent(
            NewEvent<RKCharEvent>(ET_NET_TORPEDO_TYPE_CHANGED_NOTIFY, this, this, static_cast<char>(type)));
}

// Each player decides for his own ship, and the host for those that no player flies.
bool TorpedoSystem::DecidesAmmoType() const
{
    const ShipClass* const ship = GetParentShip();
    return ship && Game::GetCurrentPlayer() &&
           (ship->IsLocalPlayerShip() || (localMachine.IsHost() && !ship->IsPlayerShip()));
}

void TorpedoSystem::TorpedoTypeChangedHandler(RKEvent* event)
{
    // Sets the number directly rather than through `SetAmmoType`, which could announce it again.
    if (const auto* const change = Cast<RKCharEvent>(event); change && GetAmmoType(change->GetValue()))
        currentType = change->GetValue();
    CallNextHandler(event);
}

// -- The magazine -----------------------------------------------------------------------------------------------------

std::int32_t TorpedoSystem::GetNumAvailableTorpsToType(std::int32_t type) const
{
    return IsAmmoIndex(type) ? counts[static_cast<std::size_t>(type)] : -1;
}

std::int32_t TorpedoSystem::LoadAmmoType(std::int32_t type, std::int32_t number)
{
    const TorpedoAmmoType* const ammo = GetAmmoType(type);
    if (!ammo)
        return 0;
    // The sum needs 64 bits, as `FillAmmoType` passes the largest 32-bit number. With 3 of at most
    // 10 left, that gives 10 and returns 7, while -5 gives 0 and returns -3.
    const std::int64_t before = CountOf(type);
    CountOf(type) =
        static_cast<std::int32_t>(std::clamp<std::int64_t>(before + number, 0, std::max(ammo->GetMaxTorpedoes(), 0)));
    PostCountChanged();
    return static_cast<std::int32_t>(CountOf(type) - before);
}

void TorpedoSystem::FillAmmoType(std::int32_t type) { LoadAmmoType(type, std::numeric_limits<std::int32_t>::max()); }

void TorpedoSystem::RemoveAmmoType(std::int32_t type)
{
    if (GetAmmoType(type))
        CountOf(type) = 0;
}

void TorpedoSystem::PostCountChanged()
{
    if (IsOnLocalPlayerShip())
        g_kEventManager.AddEvent(NewEvent(ET_PLAYER_TORPEDO_COUNT_CHANGED, this, this));
}

// -- Tubes ------------------------------------------------------------------------------------------------------------

bool TorpedoSystem::IsTubeReady(std::int32_t index) const
{
    const auto* const tube = Cast<TorpedoTube>(GetChildSubsystem(index));
    return tube && tube->GetNumReady() > 0;
}

void TorpedoSystem::SetSkewFire(bool on)
{
    ForEachTube([on](TorpedoTube& tube) { tube.SetSkewFire(on); });
}

// Skewed tubes of the group that fired last are exempt from the wait between launches, so a group
// can fire close together.
void TorpedoSystem::SetGroupFireMode(std::int32_t group)
{
    SetSkewFire(group != WeaponGroups::ALL);
    WeaponSystem::SetGroupFireMode(group);
}

// -- Records ----------------------------------------------------------------------------------------------------------

std::int32_t TorpedoSystem::WriteNetState(RKFileStream& stream)
{
    WeaponSystem::WriteNetState(stream);
    stream.WriteChar(static_cast<std::int8_t>(currentType));
    return stream.GetPos();
}

std::int32_t TorpedoSystem::ReadNetState(RKFileStream& stream)
{
    WeaponSystem::ReadNetState(stream);
    StopTryingToFire(); // Its launches arrive as messages.
    // A failed read or a number without an ammo type leaves the current one in place.
    if (const std::int32_t type = stream.ReadChar(); !stream.GetError() && GetAmmoType(type))
        currentType = type;
    return stream.GetPos();
}

void TorpedoSystem::Fields(Record& record)
{
    WeaponSystem::Fields(record);
    // A load must still read this value to stay in step with the record, but the local is then
    // dropped.
    std::int32_t parentID = GetParentSubsystem() ? GetParentSubsystem()->GetObjID() : 0; // The base restores it.
    record.Values(lastFireTime, parentID);
    for (std::int32_t& count : counts)
        record.Values(count);
    record.Values(currentType, numReady);
    if (record.IsLoading()) {
        currentType = IsAmmoIndex(currentType) ? currentType : 0;
        numReady = std::max(numReady, 0);
    }
}

ClassHandlers TorpedoSystem::Handlers()
{
    return {On<&TorpedoSystem::TorpedoTypeChangedHandler>(ET_NET_TORPEDO_TYPE_CHANGED,
                                                          "TorpedoSystem::TorpedoTypeChangedHandler")};
}
