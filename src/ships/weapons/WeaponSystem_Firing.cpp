// Which weapon fires, and when.

#include "ships/weapons/WeaponSystem.h"
#include "ships/ShipClass.h"

constexpr bool WITH_SOUNDS = true;

namespace {

// A copy of a target list that survives changes to the original. The copies of nested calls are stacked in one buffer,
// so none allocates once it has grown.
class TargetSnapshot {
public:
    // The slice starts at the buffer's present end. If an outer snapshot holds three targets, a
    // nested one starts at 3, and its destructor cuts the buffer back to 3. Snapshots must
    // therefore end in the reverse order of their creation.
    explicit TargetSnapshot(std::span<const TargetEntry> entries) : first(buffer.size()), count(entries.size())
    {
        for (const TargetEntry& entry : entries)
            buffer.push_back(entry.object);
    }
    ~TargetSnapshot() { buffer.resize(first); }
    // A copy would cut the same slice off the buffer a second time.
    TargetSnapshot(const TargetSnapshot&) = delete;
    TargetSnapshot& operator=(const TargetSnapshot&) = delete;

    std::size_t size() const { return count; }
    // Goes through the index each time, because a nested snapshot may have moved the buffer's
    // memory.
    ObjectClass* operator[](std::size_t i) const { return buffer[first + i]; }

private:
    static inline std::vector<ObjRef<ObjectClass>> buffer;
    const std::size_t first, count;
};

} // namespace

// -- Orders -----------------------------------------------------------------------------------------------------------

void WeaponSystem::StartFiringAt(ObjectClass* target, const NiPoint3* offset)
{
    if (!IsOperating())
        return;
    tryingToFire = true;
    if (!target)
        return;
    // A listed target is replaced in place. It keeps its rank in the order in which weapons try
    // targets, and is never listed twice.
    if (TargetEntry* const listed = FindEntry(target))
        *listed = TargetEntry::Of(target, offset);
    else
        targets.push_back(TargetEntry::Of(target, offset));
}

void WeaponSystem::StopFiring()
{
    const ObjectInUse inUse(this);
    // Flag and list are reset before the weapons stop, so an order that a script gives during the
    // stops is not wiped out afterwards.
    tryingToFire = false;
    ClearTargetList();
    ForEachWeapon([](Weapon& weapon) { weapon.StopFiring(); });
}

std::int32_t WeaponSystem::StopFiringAtTarget(ObjectClass* target)
{
    // The target is held as well, since it is still needed for the list after scripts may have
    // run.
    const ObjectInUse systemInUse(this), targetInUse(target);
    if (target) {
        ForEachWeapon([target](Weapon& weapon) {
            if (weapon.IsAimingAt(*target))
                weapon.StopFiring();
        });
        RemoveFromTargetList(target);
    }
    // This also applies to a null target, which stops no weapon and merely returns the count.
    if (targets.empty())
        tryingToFire = false;
    return static_cast<std::int32_t>(targets.size());
}

void WeaponSystem::StopWeaponsThatFire()
{
    // Unlike StopFiring this leaves the targets and the wish to fire alone, so firing can resume
    // by itself.
    ForEachWeapon([](Weapon& weapon) {
        if (weapon.IsFiring())
            weapon.StopFiring();
    });
}

bool WeaponSystem::IsShipInSystemWarp() const
{
    const ShipClass* const ship = GetParentShip();
    return ship && ship->IsDoingInSystemWarp();
}

// -- The update -------------------------------------------------------------------------------------------------------

void WeaponSystem::Update(float dt)
{
    const ObjectInUse inUse(this);
    PoweredSubsystem::Update(dt);

    PassResult pass;
    if (!IsOperating())
        StopFiring();
    else if (tryingToFire)
        pass = UpdateWeapons(dt);
    else if (firing)
        StopWeaponsThatFire();
    // Set only now, because the last branch above needs the result of the previous update.
    firing = pass.fired;

    const bool singleFire = IsSingleFire();
    canFire = false;
    ForEachWeapon([&](Weapon& weapon) {
        // If no pass ran, lastHandled is null and every weapon is stopped.
        if (singleFire && &weapon != pass.lastHandled)
            weapon.StopFiring();
        canFire = canFire || weapon.CanFire();
        weapon.UpdateWhenDue(dt);
    });
    // Cleared after the pass, in which TryFireWeapon hands it to each weapon's timer.
    forceUpdate = false;
}

WeaponSystem::PassResult WeaponSystem::UpdateWeapons(float dt)
{
    const ObjectInUse inUse(this);
    // Targets stay listed during the warp, so the weapons take them up again afterwards.
    if (IsShipInSystemWarp()) {
        StopWeaponsThatFire();
        return {};
    }
    UpdateTargetList();

    // With single fire, a weapon that is firing goes first so that its beam does not break off.
    const bool resume = lastWeaponFired != NONE && IsSingleFire();
    // With four children and weapon 1 last, the order is 2, 3, 0, 1. When resuming it is 1, 2, 3,
    // 0, 1. With NONE it runs from 0 to 3.
    const FiringOrder order{resume ? lastWeaponFired : lastWeaponFired + 1, lastWeaponFired + GetNumChildSubsystems()};
    const FiringChain* const chain = GetFiringChain(firingChainMode);
    if (!chain)
        return FireGroup(WeaponGroups::ALL, order, dt);

    const std::int32_t groups = chain->GetWeaponGroups(); // A copy: scripts may change the chain meanwhile.
    const std::int32_t startGroup = chain->HasGroup(lastGroupFired) ? lastGroupFired : chain->GetFirstGroup();
    std::int32_t group = startGroup;
    PassResult pass;
    do {
        // Starting at group 2 of the groups 1, 2 and 3, the loop tries 2, 3 and then 1. A zero
        // from Next means the end of the chain and wraps to its first group.
        pass = FireGroup(group, order, dt);
        if (pass.fired)
            return pass;
        const std::int32_t next = WeaponGroups::Next(groups, group);
        group = next ? next : WeaponGroups::First(groups);
    } while (group != startGroup);
    // Reached when no group had an aimed shot. It also erases the group that a dumb shot may have
    // noted.
    lastGroupFired = NONE;
    return pass;
}

WeaponSystem::PassResult WeaponSystem::FireGroup(std::int32_t group, FiringOrder order, float dt)
{
    SetGroupFireMode(group);
    const std::int32_t count = GetNumChildSubsystems();
    const bool singleFire = IsSingleFire();
    PassResult pass;
    // The order was fixed before the loop, so updating lastWeaponFired inside does not shift it. A
    // dumb shot does not end a single-fire turn, as only aimed shots set the result.
    for (std::int32_t i = order.first; i <= order.last && !(singleFire && pass.fired); ++i) {
        const std::int32_t index = i % count;
        Weapon* const weapon = GetWeapon(index);
        if (!weapon || !weapon->IsMemberOfGroup(group))
            continue;
        // Noted before the attempt, so that with single fire Update does not stop a weapon that
        // was merely waiting for its timer.
        pass.lastHandled = weapon;
        const bool aimed = TryFireWeapon(*weapon, dt);
        if (aimed || TryDumbShot(*weapon, dt)) {
            lastWeaponFired = index;
            lastGroupFired = group;
        }
        pass.fired = pass.fired || aimed;
    }
    return pass;
}

bool WeaponSystem::TryDumbShot(Weapon& weapon, float dt)
{
    // Runs for each weapon that had no aimed shot, so it lets go of its target even while others
    // are listed.
    weapon.ClearTarget();
    return targets.empty() && weapon.IsDumbFire() && weapon.FireDumb(dt, WITH_SOUNDS);
}

bool WeaponSystem::TryFireWeapon(Weapon& weapon, float dt)
{
    if (!weapon.TakeTurn(dt, forceUpdate))
        return false;
    if (!weapon.CanFire()) {
        weapon.StopFiring();
        return false;
    }
    // The present target is tried first, and the list is searched only if that fails. This keeps a
    // weapon from switching targets needlessly.
    return weapon.Fire(dt, WITH_SOUNDS) || FireAtListedTargets(weapon, dt);
}

bool WeaponSystem::FireAtListedTargets(Weapon& weapon, float dt)
{
    weapon.ClearTarget();
    // Firing can run scripts that change the list, which would invalidate a direct loop over it.
    const TargetSnapshot snapshot(targets);
    for (std::size_t i = 0; i < snapshot.size(); ++i) {
        // Looked up afresh, so a target dropped meanwhile is skipped and a moved aim point is
        // used.
        const TargetEntry* const entry = FindTargetEntry(Cast<DamageableObject>(snapshot[i]));
        if (!entry)
            continue;
        weapon.SetTarget(*entry);
        if (weapon.Fire(dt, WITH_SOUNDS))
            return true;
    }
    // The weapon still holds the last target tried. FireGroup then clears it through TryDumbShot.
    return false;
}

// -- A single volley --------------------------------------------------------------------------------------------------

void WeaponSystem::Fire()
{
    if (!GetParentShip() || !IsOperating() || IsShipInSystemWarp())
        return;
    const ObjectInUse inUse(this);
    UpdateTargetList();
    // The start is stored because lastWeaponFired changes in the loop. With three children and
    // weapon 2 last, i runs from 3 to 5, which gives 0, 1, 2.
    const std::int32_t count = GetNumChildSubsystems(), first = lastWeaponFired + 1;
    for (std::int32_t i = first; i < first + count; ++i) {
        Weapon* const weapon = GetWeapon(i % count);
        if (!weapon || !weapon->IsMemberOfGroup(groupFireMode) || !FireInVolley(*weapon))
            continue;
        // Unless the system is trying to fire, this makes the next Update stop the weapons that
        // are still firing.
        firing = true;
        lastWeaponFired = i % count;
        if (IsSingleFire())
            return;
    }
}

// Without any target the weapon counts as fired, whether or not a shot left.
bool WeaponSystem::FireInVolley(Weapon& weapon)
{
    if (!weapon.CanFire()) {
        weapon.StopFiring();
        return false;
    }
    if (weapon.GetTargetID() == 0) {
        ShipClass* const ship = GetParentShip();
        // The ship is checked again for each weapon, since the hit of an earlier one may have
        // deleted it.
        ObjectClass* const target = ship ? ship->GetTarget() : nullptr;
        if (!target) {
            weapon.FireDumb(0, WITH_SOUNDS);
            return true;
        }
        weapon.SetTarget({target, ship->GetTargetOffsetRK()});
    }
    return weapon.Fire(0, WITH_SOUNDS);
}
