#pragma once

#include "ships/weapons/MirroredOrders.h"

// The weapon system of the tractor beam projectors. Its mode says what their beams do to the objects that they touch.
// It draws power only while a beam is out, and the strength that the beams spend is a load on the impulse engines.
class TractorBeamSystem : public MirroredOrders<TractorBeamSystem> {
    RK_CLASS(TractorBeamSystem, WeaponSystem, CT_TRACTOR_BEAM_SYSTEM, Creatable{}, OwnHandlers{})

    enum Mode : std::int32_t {
        TBS_HOLD,         // Brakes the object relative to the ship.
        TBS_TOW,          // Drags it to a point 10 units ahead of the projector.
        TBS_PULL,         // Accelerates it toward the projector.
        TBS_PUSH,         // Accelerates it away.
        TBS_DOCK_STAGE_1, // Tows it until it is lined up, then goes on to stage 2.
        TBS_DOCK_STAGE_2, // Draws it into the shuttle bay, posts ET_TRACTOR_TARGET_DOCKED and returns to TBS_TOW.
    };

    explicit TractorBeamSystem(std::int32_t id = 0) : MirroredOrders(id, DrawMode::BATTERIES) {}

    void SetParentShip(ShipClass* ship) override;
    void Update(float dt) override;
    void StopFiring() override; // Also returns to TBS_TOW.
    float GetNormalPowerWanted() const override { return IsFiring() ? WeaponSystem::GetNormalPowerWanted() : 0; }

    std::int32_t GetMode() const { return mode; }
    void SetMode(std::int32_t newMode) { mode = newMode; } // In any other mode beams move nothing.
    bool IsDocking() const { return mode == TBS_DOCK_STAGE_1 || mode == TBS_DOCK_STAGE_2; }
    NiPoint3 GetDockPoint() const; // The first shuttle bay in world space, or else the ship's location.

    float GetStrengthCapacity() const; // Of all projectors, per second.
    void AddStrengthUsed(float strength) { strengthUsed += strength; }
    float GetLoadFraction() const override { return strengthCapacity > 0 ? strengthUsed / strengthCapacity : 0; }

    std::int32_t WriteNetState(RKFileStream& stream) override;
    std::int32_t ReadNetState(RKFileStream& stream) override;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    std::int32_t mode = TBS_TOW;
    float strengthCapacity = 0, strengthUsed = 0; // As of the last update.
};
