#pragma once

#include "ships/weapons/BeamContact.h"
#include "ships/weapons/EnergyWeapon.h"

class PhaserGraphic;
class PhaserProperty;

// A strip of beam emitters along an ellipse on the hull. A shot charges for 0.35 s and extends for 0.25 s; from then on
// the beam damages the first shield or hull in its way, in portions of half a second.
//
// The ship receives ET_PHASER_STARTED_FIRING, ET_WEAPON_FIRED and ET_PHASER_STOPPED_FIRING; the object that the beam
// touches receives ET_PHASER_STARTED_HITTING and ET_PHASER_STOPPED_HITTING. `Fire`, `StopFiring` and `Update` deal
// damage, and so can run scripts.
//
// The sources are split by subject: _Arc (what the bank can reach) and _Beam (a shot from start to end).
class PhaserBank : public EnergyWeapon {
    RK_CLASS(PhaserBank, EnergyWeapon, CT_PHASER_BANK, Creatable{}, OwnHandlersAlone{})

    explicit PhaserBank(std::int32_t id = 0);
    ~PhaserBank() override;

    PhaserProperty* GetProperty() const;
    void SetProperty(SubsystemProperty* newProperty) override;
    void SetPowerSetting(std::int32_t setting) override; // At EW_LOW the damage radius is halved.

    void Update(float dt) override;
    void UpdateCharge(float dt, float powerFraction); // Drains while the beam is out, and recharges while idle.
    float GetDischargeRate() const;

    bool CanFire() const override;
    bool Fire(float dt, bool withSounds) override;
    void StopFiring() override;

    // -- Reach --------------------------------------------------------------------------------------------------------
    // The length of every beam. A more distant target is refused, but does not end a beam that is already out.
    static float GetMaxPhaserRange() { return maxPhaserRange; }
    static void SetMaxPhaserRange(float range) { maxPhaserRange = range; }

    struct Emitter {
        NiPoint3 point;  // On the strip, in the ship's model space.
        float angle = 0; // Around the ellipse: 0 at its forward tip, positive to the right.
    };
    // Where a beam to that point would leave. Nothing if the point is out of arc or range or behind a planet, or if the
    // power plant is too weak for a beam.
    std::optional<Emitter> CanHitLocal(const NiPoint3& modelPoint) const;
    bool CanHit(const NiPoint3& worldPoint) const;

    RKPoint3 GetPosition() const override { return arcPosition; } // The middle of the strip.
    RKPoint3 CalculateRoughDirection() const override;

    void Fields(Record& record) override;

private:
    enum class BeamState : std::int32_t { OFF, CHARGING, EXTENDING, HITTING };

    // _Arc
    void ComputeArcPosition();
    bool IsInRange(const NiPoint3& modelPoint, const NiPoint3& emitter) const;
    bool IsBehindPlanet(const NiPoint3& modelPoint) const;

    // _Beam
    void StartBeam(bool withSounds);
    void ResumeBeam();
    void ShowCharge();
    void ShowBeam();
    void PlayBeamSounds();
    void AdvanceBeam(float dt, float firingAngle);
    void HideBeam();
    void UpdateHit(float dt);
    void ApplyHitDamage();
    float CalculateDamage(float seconds, float distance) const;

    static inline float maxPhaserRange = 700;

    NiPoint3 arcPosition;
    BeamContact beam;
    BeamState beamState = BeamState::OFF;
    float phaseStartTime = 0;         // The game time at which the beam began to charge, or to extend.
    NiPointer<PhaserGraphic> graphic; // Made by `Fire`, so a shot from a saved game has none at first.
    NiPoint3 hitPoint, hitNormal;
    std::int32_t hitFacing = -1; // The shield facing at that point; -1 for the hull.
    float hitTime = 0;           // Seconds of contact that have not been turned into damage yet.
};
