#pragma once

#include "ships/subsystems/PoweredSubsystem.h"
#include "ships/weapons/FiringChain.h"
#include "ships/weapons/Weapon.h"

#include <optional>
#include <span>

class WeaponSystemProperty;

// The powered subsystem that owns all weapons of one kind as its children. It keeps a list of targets, and while it is
// trying to fire, every update chooses which weapon fires at which of them:
//
//  - Weapons are offered a shot in turn, starting after the one that fired last. A weapon keeps its target while it can
//    hit it, and otherwise takes the first listed one that it can hit. Without any, dumb-fire weapons fire ahead.
//  - With single fire the turn starts at the weapon that fired last and ends with the first that fires. All others are
//    stopped.
//  - With a firing chain only one weapon group fires: the one that fired last or, if none of its weapons does, the next
//    group of the chain.
//
// The ship updates torpedo and pulse systems every 0.33 s; the set updates beam systems every frame. Hits run scripts,
// so during `Weapon::Fire` and `Weapon::StopFiring` the target list may change, and the ship may even be deleted. The
// system and its weapons then stay, without a ship, until the system's operation returns.
//
// The sources are split by subject: _Firing (the choice of weapons) and _Targets (the target and visible-target lists).
class WeaponSystem : public PoweredSubsystem {
    RK_CLASS(WeaponSystem, PoweredSubsystem, CT_WEAPON_SYSTEM, Creatable{}, OwnHandlers{})

    explicit WeaponSystem(std::int32_t id = 0, DrawMode mode = DrawMode::CONDUITS);

    WeaponSystemProperty* GetProperty() const;
    bool IsSingleFire() const;
    bool ShouldBeAimed() const;

    void Update(float dt) override;
    // Updates the system in the ship's next frame, and lets every weapon fire in that update whatever its timer says.
    void SetForceUpdate(bool on) { forceUpdate = on; }
    void TurnOff() override; // Empties the target list. The next update stops the weapons.

    // -- Orders -------------------------------------------------------------------------------------------------------
    // Adds the target to the list, or moves its aim point (see `TargetEntry::Of`). Without a target the weapons fire at
    // those already listed. Ignored while the system is off or disabled.
    virtual void StartFiring(ObjectClass* target = nullptr, const NiPoint3* offset = nullptr)
    {
        StartFiringAt(target, offset);
    }
    virtual void StartFiringAt(ObjectClass* target, const NiPoint3* offset);
    virtual void StopFiring();
    // Returns the number of targets left. With none left the system no longer tries to fire.
    std::int32_t StopFiringAtTarget(ObjectClass* target);
    // One volley at the ship's target, from the group of the group fire mode. Beams fire only if that target is listed.
    void Fire();

    bool IsTryingToFire() const { return tryingToFire; }
    bool IsFiring() const { return firing; } // A weapon fired in the last update.
    bool CanFire() const { return canFire; } // A weapon was ready in the last update.

    // -- Weapons ------------------------------------------------------------------------------------------------------
    // Null when out of range, and for a child that is no weapon.
    Weapon* GetWeapon(std::int32_t index) const { return Cast<Weapon>(GetChildSubsystem(index)); }
    Weapon* GetLastWeaponFired() const { return GetWeapon(lastWeaponFired); }
    Weapon* GetNextWeapon() const;

    struct PassResult {
        Weapon* lastHandled = nullptr;
        bool fired = false; // Shots without a target do not count.
    };
    PassResult UpdateWeapons(float dt); // The firing pass of `Update`.

    // -- Groups and firing chains -------------------------------------------------------------------------------------
    std::int32_t GetGroupFireMode() const { return groupFireMode; } // The group that `Fire` uses; each pass sets it.
    virtual void SetGroupFireMode(std::int32_t group) { groupFireMode = group; }
    std::int32_t GetLastGroupFired() const { return lastGroupFired; } // -1 for none.

    void BuildFiringChains(const RKString& text) { firingChains = FiringChain::Parse(text.GetCString()); }
    void ClearFiringChains() { firingChains.clear(); }
    std::int32_t GetNumFiringChains() const { return static_cast<std::int32_t>(firingChains.size()); }
    FiringChain* GetFiringChain(std::int32_t index); // The first for a negative index, null past the end.
    const char* GetFiringChainName(std::int32_t index);
    std::int32_t GetFiringChainMode() const { return firingChainMode; } // The index of the chain in use.
    void SetFiringChainMode(std::int32_t index);                        // Ignores an index past the end.

    // -- Target list --------------------------------------------------------------------------------------------------
    // In the order of `StartFiring`. An entry's object may be gone until `UpdateTargetList` has run.
    std::span<const TargetEntry> GetTargetEntries() const { return targets; }
    std::vector<ObjectClass*> GetTargetList() const; // Those that are in the ship's set.
    const TargetEntry* FindTargetEntry(const ObjectClass* target) const;
    bool IsInTargetList(const ObjectClass* target) const { return FindTargetEntry(target); }
    void RemoveFromTargetList(const ObjectClass* target);
    void ClearTargetList() { targets.clear(); }
    // Drops the targets that are cloaked or no longer in the ship's set. Moves aim points out of holes in the hull.
    void UpdateTargetList();

    // Both move the aim point on a listed target. With the first, weapons let go of it and choose again at their next
    // shot; with the second they keep it and follow at once.
    void SetTargetOffset(const ObjectClass* target, const NiPoint3& offset);
    void MoveAimPoint(const ObjectClass* target, const NiPoint3& offset);
    // Where the entry aims in world space. Nothing if its object is not in the ship's set.
    std::optional<NiPoint3> GetTargetWorldPoint(const TargetEntry& entry) const;

    // -- Visible targets ----------------------------------------------------------------------------------------------
    // Whether one of the ship's weapon systems lists the object and the ship's sensors see it. Beams fire only then.
    bool IsVisibleTarget(const ObjectClass* object) const;
    // `ShipClass::UpdateBeams` brackets the beams' update with these, so that the sensors are asked once for each
    // target.
    static void UpdateVisibleTargets(const ShipClass& ship);
    static void ForgetVisibleTargets();

    std::int32_t WriteNetState(RKFileStream& stream) override;
    std::int32_t ReadNetState(RKFileStream& stream) override;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    void StopTryingToFire() { tryingToFire = false; } // Leaves the targets and the weapons alone.

    template <class Visit> void ForEachWeapon(Visit visit) const
    {
        for (std::int32_t i = 0; i < GetNumChildSubsystems(); ++i)
            if (Weapon* const weapon = GetWeapon(i))
                visit(*weapon);
    }

private:
    static constexpr std::int32_t NONE = -1;

    // The child indices from `first` to `last`, each taken modulo the number of children.
    struct FiringOrder {
        std::int32_t first, last;
    };
    PassResult FireGroup(std::int32_t group, FiringOrder order, float dt);
    bool TryFireWeapon(Weapon& weapon, float dt);
    bool FireAtListedTargets(Weapon& weapon, float dt);
    bool TryDumbShot(Weapon& weapon, float dt);
    bool FireInVolley(Weapon& weapon);
    void StopWeaponsThatFire();
    bool IsShipInSystemWarp() const;

    bool IsInShipsSet(const ObjectClass* object) const;
    bool IsAimingAt(const ObjectClass& object) const;
    TargetEntry* FindEntry(const ObjectClass* target);
    void ObjectExitedSet(RKEvent* event);

    bool tryingToFire = false, firing = false, canFire = false;
    std::int32_t groupFireMode = WeaponGroups::ALL;
    std::int32_t lastWeaponFired = NONE; // A child index.
    std::int32_t lastGroupFired = NONE;
    std::int32_t firingChainMode = 0;
    std::vector<TargetEntry> targets;
    ObjRef<ShipClass> departedTarget; // Dropped from the list while its ET_EXITED_SET was still in the queue.
    std::vector<FiringChain> firingChains;
};
