#pragma once

#include "ships/subsystems/ShipSubsystem.h"
#include "ships/weapons/TargetEntry.h"

#include <optional>

class PhysicsObjectClass;
class WeaponProperty;
class WeaponSystem;

// One emitter or launcher: a phaser bank, pulse weapon, torpedo tube or tractor beam projector. Its weapon system
// decides when it fires and at what, and updates it. A subclass supplies what a shot does by overriding the six virtual
// functions; this base class never fires.
class Weapon : public ShipSubsystem {
    RK_CLASS(Weapon, ShipSubsystem, CT_WEAPON, Creatable{}, OwnHandlersAlone{})

    explicit Weapon(std::int32_t id = 0);

    // -- Firing. `dt` is the time step in seconds ---------------------------------------------------------------------
    // Fires at the weapon's target. Returns whether the weapon is firing afterwards; false makes the system try its
    // other targets. A weapon that is firing is called on every update of its system, an idle one at most every 0.33 s.
    virtual bool Fire(float /*dt*/, bool /*withSounds*/) { return false; }
    // Fires without a target. Returns whether a shot left.
    virtual bool FireDumb(float /*dt*/, bool /*withSounds*/) { return false; }
    // Forgets the target; overrides also clear the firing flag. Idle weapons are stopped too, as often as once a frame.
    virtual void StopFiring() { ClearTarget(); }
    virtual bool CanFire() const { return false; }

    virtual RKPoint3 CalculateRoughDirection() const { return {}; } // Where it generally fires, in world space.
    virtual float CalculateWeaponAppeal() const { return 0; }       // How worthwhile a shot is now, 0 to 1.

    bool IsFiring() const { return firing; } // A beam or a burst is on. Subclasses that can resume it save it.
    void SetFiring(bool on) { firing = on; }

    // -- Target -------------------------------------------------------------------------------------------------------
    const TargetEntry& GetTarget() const { return target; }
    std::int32_t GetTargetID() const { return target.object.GetID(); } // 0 for none, and for one that has died.
    bool IsAimingAt(const ObjectClass& object) const;
    void SetTarget(const TargetEntry& entry) { target = entry; }
    void ClearTarget() { target.object = ObjRef<ObjectClass>(); }

    // -- Property and system ------------------------------------------------------------------------------------------
    WeaponProperty* GetProperty() const;
    bool IsMemberOfGroup(std::int32_t group) const; // Every weapon is in group 0.
    bool IsDumbFire() const;
    float GetDamageRadiusFactor() const;

    WeaponSystem* GetWeaponSystem() const;       // Null if its ship has no system for it.
    float GetOverallConditionPercentage() const; // Its own condition percentage times that of its system.

    NiPoint3 GetMuzzleLocation() const; // Its position in world space. Unlike `GetWorldLocation` it ignores the scale.

    void Fields(Record& record) override;

protected:
    bool IsFitToFire() const;                    // It is not too damaged, and its ship is not cloaked.
    std::optional<NiPoint3> GetAimPoint() const; // In world space. Nothing if the target is not in the ship's set.
    std::optional<NiPoint3> GetVisibleAimPoint() const;      // Nothing also if the sensors do not see it.
    const PhysicsObjectClass* GetMovingTarget() const;       // The target, if it is a physics object in the ship's set.
    NiPoint3 GetSightLine(const NiPoint3& worldPoint) const; // From the muzzle, along the ship's axes.
    NiPoint3 ToWorldDirection(const NiPoint3& modelDirection) const;

    void PostToShip(std::int32_t eventType, const RKObject* value);
    float GetSoundPriority(float onOtherShips) const { return IsOnLocalPlayerShip() ? 0.9f : onOtherShips; }

private:
    friend class WeaponSystem;

    // Advances the fire timer and returns whether the weapon is offered a shot now.
    bool TakeTurn(float dt, bool forced);

    bool firing = false;
    float fireTimer; // Seconds since the last offer. Starts at a random phase, so that weapons do not fire in unison.
    TargetEntry target;
};
