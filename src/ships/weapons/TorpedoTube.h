#pragma once

#include "ships/weapons/Weapon.h"

#include <string>

struct LaunchMessage;
class Torpedo;
class TorpedoSystem;
class TorpedoTubeProperty;

// A launcher that holds a few torpedoes from its system's magazine. Each of its slots reloads on a timer of its own,
// which runs at the speed of the system's power.
//
// The tube receives ET_TORPEDO_RELOAD and ET_TORPEDO_FIRED; its ship receives ET_WEAPON_FIRED and ET_CANT_FIRE.
class TorpedoTube : public Weapon {
    RK_CLASS(TorpedoTube, Weapon, CT_TORPEDO_TUBE, Creatable{}, OwnHandlers{})

    using Weapon::Weapon;

    void SetParentSubsystem(ShipSubsystem* parent) override; // Reloads all tubes of that system with ammo type 0.
    void Update(float dt) override;

    // -- Property -----------------------------------------------------------------------------------------------------
    TorpedoTubeProperty* GetProperty() const;
    void SetProperty(SubsystemProperty* newProperty) override; // All slots become idle.
    RKPoint3 GetDirection() const;
    RKPoint3 GetRight() const;
    float GetImmediateDelay() const;
    float GetReloadDelay() const;
    std::int32_t GetMaxReady() const;

    // -- Loading ------------------------------------------------------------------------------------------------------
    std::int32_t GetNumReady() const { return numReady; }
    void SetNumReady(std::int32_t number); // Bypasses the system's counts, as do the next two.
    void IncNumReady() { SetNumReady(numReady + 1); }
    void DecNumReady() { SetNumReady(numReady - 1); }
    void ReloadTorpedo(); // At once, if there is room and the magazine has one.
    void UnloadTorpedo(); // Back into the magazine. It posts ET_TORPEDO_FIRED without a source.
    void ReloadAll();
    void UnloadAll(); // All slots then reload from the start.

    // -- Firing -------------------------------------------------------------------------------------------------------
    bool CanFire() const override;
    bool Fire(float dt, bool withSounds) override;
    bool FireDumb(float dt, bool withSounds) override;
    Torpedo* FireFromNetwork(const LaunchMessage& message);
    RKPoint3 CalculateRoughDirection() const override { return ToWorldDirection(GetDirection()); }
    float CalculateWeaponAppeal() const override { return CanFire() ? 1 : 0; }

    bool IsInArc(const NiPoint3& worldPoint) const; // Within 30 degrees of the tube's direction, across and up.
    bool CanHit(const NiPoint3& worldPoint) const;

    float GetLastFireTime() const { return lastFireTime; }
    void SetLastFireTime(float time) { lastFireTime = time; }
    // Spreads a volley: the torpedo leaves slightly to the tube's right, and homes only after two seconds.
    bool IsSkewFire() const { return skewFire; }
    void SetSkewFire(bool on) { skewFire = on; }

    void Fields(Record& record) override;

private:
    static constexpr float IDLE = -1;
    static constexpr std::int32_t MOST_SLOTS = 10000; // Bounds the work that a script's numbers can cause.

    TorpedoSystem* GetTorpedoSystem() const;
    const char* GetAmmoModule() const;
    void EmptySlot();
    bool IsBlockedByLastLaunch(const TorpedoSystem& system) const;
    NiPoint3 GetLaunchVelocity(float speed, bool skewed) const;
    Torpedo* LaunchTorpedo(bool withSound);
    bool Shoot(TargetEntry aim, bool withSound);
    void SendFireMessage(const Torpedo& torpedo, bool withSound) const;

    std::int32_t numReady = 0;
    std::vector<float> reloadTimers; // For each slot, the seconds that it has been reloading, or IDLE.
    float lastFireTime = -1000;
    bool skewFire = false;
    std::string failedModule;
};
