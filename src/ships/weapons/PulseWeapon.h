#pragma once

#include "ships/weapons/EnergyWeapon.h"

struct LaunchMessage;
class ProjectileLaunch;
class PulseWeaponProperty;
class Torpedo;

// A cannon that fires bolts from its charge. A bolt is a Torpedo, defined by the script module that the property names.
// The weapon leads its target, and fires only if the bolt lives long enough to get there.
//
// The ship receives ET_WEAPON_FIRED for each bolt. The firing flag is set by the first one and stays set.
class PulseWeapon : public EnergyWeapon {
    RK_CLASS(PulseWeapon, EnergyWeapon, CT_PULSE_WEAPON, Creatable{}, OwnHandlersAlone{})

    using EnergyWeapon::EnergyWeapon;

    PulseWeaponProperty* GetProperty() const;
    void SetProperty(SubsystemProperty* newProperty) override; // Asks the module for launch speed and sound.
    void Update(float dt) override;

    float GetCooldownTime() const;
    float GetLaunchSpeed() const { return launchSpeed; }
    float GetLastFireTime() const { return lastFireTime; }
    // Both follow the power setting: the charge that a shot costs, and the share of its damage that the bolt carries.
    float GetPowerScaled() const;
    float GetDamageScale() const;

    bool CanFire() const override;
    bool Fire(float dt, bool withSounds) override;
    bool FireDumb(float dt, bool withSounds) override;
    Torpedo* FireFromNetwork(const LaunchMessage& message);
    RKPoint3 CalculateRoughDirection() const override;
    float CalculateWeaponAppeal() const override { return CanFire() ? 1 : 0; }

    bool IsInArc(const NiPoint3& worldPoint) const;
    // The direction in which a bolt must leave to meet that point of the moving object, if there is one. Runs a script.
    std::optional<NiPoint3> CanHit(const PhysicsObjectClass& mover, const NiPoint3& worldPoint) const;
    // The same for the weapon's own target, which it has only while it is ordered to fire.
    std::optional<NiPoint3> CanHitTarget(const NiPoint3& worldPoint) const;

    void Fields(Record& record) override;

private:
    const char* GetModuleName() const;
    void PrepareBolt(ProjectileLaunch& launch, const NiPoint3& direction) const;
    bool Shoot(const NiPoint3& direction, TargetEntry aim, bool withSound);
    void SendFireMessage(const Torpedo& bolt, bool withSound, const NiPoint3& direction) const;

    float lastFireTime = -100000;
    float launchSpeed = 1;
    OptionalText launchSound;
    std::string failedModule;
};
