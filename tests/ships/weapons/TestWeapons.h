/*
 * Builds weapon systems by hand and lets tests follow their decisions through callbacks. AddSystem
 * attaches a system to a ship, and AddGun then fills it with weapons that decide by the game clock
 * and their target whether they shoot. Systems and guns belong to the ship, so the references that
 * these functions return end with her.
 */
#pragma once

#include "framework/GameClock.h"
#include "ships/ShipClass.h"
#include "ships/properties/WeaponProperty.h"
#include "ships/properties/WeaponSystemProperty.h"
#include "ships/weapons/WeaponSystem.h"

#include <functional>

// Weapons that only report their shots, for tests and benchmarks of the weapon systems.
namespace TestWeapons {

// Fires once and then reloads for a second of game time. As a beam it stays on instead.
class Gun : public Weapon {
public:
    bool CanFire() const override { return gameClock.gameTime >= readyAt; }
    bool Fire(float, bool) override
    {
        // Read before the callback, which may change the target list. Fire does not ask CanFire,
        // whereas FireDumb does.
        const ObjectClass* const object = GetTarget().object;
        if (object && object == outOfReach && onMiss)
            onMiss();
        return object && object != outOfReach && Shoot();
    }
    bool FireDumb(float, bool) override { return CanFire() && Shoot(); }
    void StopFiring() override
    {
        Weapon::StopFiring();
        const bool wasFiring = IsFiring();
        // Cleared before the callback runs, so that a script sees a stopped weapon and a second
        // stop reports nothing.
        SetFiring(false);
        if (wasFiring && onStop)
            onStop();
    }

    char name = '?';
    bool isBeam = false;
    const ObjectClass* outOfReach = nullptr;
    std::function<void()> onShot, onMiss, onStop;

private:
    bool Shoot()
    {
        SetFiring(isBeam);
        // A beam is ready at all times, so it can go on in every update.
        readyAt = isBeam ? 0 : gameClock.gameTime + 1;
        // The callback may delete the ship and this gun with her, so no member may be used after
        // it.
        if (onShot)
            onShot();
        return true;
    }

    float readyAt = 0;
};

// A plain weapon system that a ship takes for its principal one of that class type.
template <std::int32_t Type> class SystemOfType : public WeaponSystem {
public:
    static constexpr ClassRecord ms_RTTI = ClassRecordOf<SystemOfType, WeaponSystem>("TestSystem", Type);
    const ClassRecord& GetClass() const override { return ms_RTTI; }
};
using Phasers = SystemOfType<CT_PHASER_SYSTEM>;
using Torpedoes = SystemOfType<CT_TORPEDO_SYSTEM>;
using PulseWeapons = SystemOfType<CT_PULSE_WEAPON_SYSTEM>;
using TractorBeams = SystemOfType<CT_TRACTOR_BEAM_SYSTEM>;

template <class Property> Property& GiveProperty(ShipSubsystem& subsystem)
{
    auto* const property = new Property;
    subsystem.SetProperty(property);
    // Gives up the reference of the maker. The subsystem holds its own and keeps the property
    // alive.
    property->DecRefCount();
    return *property;
}

template <class System = WeaponSystem>
System& AddSystem(ShipClass& ship, bool singleFire = false, const char* chains = "")
{
    auto* const system = new System;
    GiveProperty<WeaponSystemProperty>(*system).singleFire = singleFire;
    system->BuildFiringChains(chains);
    ship.GetSubsystemTable().MakePrincipal(*system);
    ship.AddSubsystem(system);
    system->SetParentShip(&ship);
    return *system;
}

inline Gun& AddGun(WeaponSystem& system, char name = '?', std::int32_t groups = 0)
{
    auto* const gun = new Gun;
    gun->name = name;
    // One bit for each group: 1 is group 1, 2 is group 2, and 3 would be both.
    GiveProperty<WeaponProperty>(*gun).groups = groups;
    system.AddChildSubsystem(gun);
    return *gun;
}

} // namespace TestWeapons
