#pragma once

#include "ships/weapons/BeamContact.h"
#include "ships/weapons/EnergyWeapon.h"

class TractorBeamGraphic;
class TractorBeamProperty;
class TractorBeamSystem;

// The emitter of a tractor beam. It does no damage: its property's maximum damage is the strength that it can spend
// each second on moving what it touches, in the way that its system's mode says. Moving a mass by one unit, or changing
// its speed by one, costs that mass. The beam needs a clear line to its target, and ends when anything comes between.
//
// The ship receives ET_TRACTOR_BEAM_STARTED_FIRING, ET_WEAPON_FIRED, ET_TRACTOR_BEAM_STOPPED_FIRING and
// ET_TRACTOR_TARGET_DOCKED; the touched object receives ET_TRACTOR_BEAM_STARTED_HITTING and ..._STOPPED_HITTING.
class TractorBeamProjector : public EnergyWeapon {
    RK_CLASS(TractorBeamProjector, EnergyWeapon, CT_TRACTOR_BEAM_PROJECTOR, Creatable{}, OwnHandlersAlone{})

    explicit TractorBeamProjector(std::int32_t id = 0);
    ~TractorBeamProjector() override;

    TractorBeamProperty* GetProperty() const;
    void SetProperty(SubsystemProperty* newProperty) override;
    void Update(float dt) override; // A projector is always fully charged.

    bool CanFire() const override; // A beam needs 5 % of the main battery to start, and 1 % to go on.
    bool Fire(float dt, bool withSounds) override;
    void StopFiring() override;
    RKPoint3 CalculateRoughDirection() const override;

    void Fields(Record& record) override;
    void FixupPtrs() override;

private:
    TractorBeamSystem* GetTractorSystem() const;
    NiPoint3 GetWorldEmitter() const;
    bool HasClearShot() const;
    bool IsInReach(const NiPoint3& modelOffset) const;
    void StartBeam(bool withSounds);
    void UpdateHit(float dt);
    void SuspendCollisions(DamageableObject& object);
    void RestoreCollisions();

    // _Modes. Each step gets the strength of this update and returns what is left of it.
    float MoveTarget(DamageableObject& object, float strength, float dt);
    float HoldTarget(DamageableObject& object, float strength, float dt);
    float TowTarget(DamageableObject& object, float strength, float dt);
    float PullTarget(DamageableObject& object, float strength, float dt);
    float PushTarget(DamageableObject& object, float strength, float dt);
    float DockTarget(DamageableObject& object, float strength, float dt);
    NiPoint3 GetTowPoint() const;

    BeamContact beam;
    NiPointer<TractorBeamGraphic> graphic; // Made for the first beam.
    ObjRef<DamageableObject> docking;      // This projector has switched off its collisions with the ship.
};
