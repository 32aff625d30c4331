#pragma once

#include "ships/subsystems/PoweredSubsystem.h"

class ImpulseEngineProperty;

// The impulse drive. It turns its property, the condition of its engines and its power into the four limits within
// which the helm flies the ship.
//
// The engines are its children, and each carries an equal share: a damaged engine loses the damaged part of its share,
// a disabled one all of it. A system without engines delivers the full values.
class ImpulseEngineSubsystem : public PoweredSubsystem {
    RK_CLASS(ImpulseEngineSubsystem, PoweredSubsystem, CT_IMPULSE_ENGINE_SUBSYSTEM, Creatable{}, OwnHandlers{})

    explicit ImpulseEngineSubsystem(std::int32_t id = 0) : PoweredSubsystem(id) {}

    ImpulseEngineProperty* GetProperty() const;
    void SetParentShip(ShipClass* ship) override; // The ship has full performance until the first update.
    void Update(float dt) override;

    // The limits if the system got all the power that it asks for. Units and radians, per second and per second
    // squared.
    float GetMaxSpeed() const { return ComputeLimits().speed; }
    float GetMaxAccel() const { return ComputeLimits().accel; }
    float GetMaxAngularVelocity() const { return ComputeLimits().angularVelocity; }
    float GetMaxAngularAccel() const { return ComputeLimits().angularAccel; }

    // The limits as of the last update, with the power that really arrived. The helm uses these, except for the angular
    // velocity: see `ShipClass::SetTargetAngularVelocityFraction`.
    float GetCurMaxSpeed() const { return current.speed; }
    float GetCurMaxAccel() const { return current.accel; }
    float GetCurMaxAngularVelocity() const { return current.angularVelocity; }
    float GetCurMaxAngularAccel() const { return current.angularAccel; }

    // The system whose load fraction is taken off all four limits.
    PoweredSubsystem* GetTractorBeamSystem() const { return tractorBeamSystem; }
    void SetTractorBeamSystem(PoweredSubsystem* system) { tractorBeamSystem = system; }

    void Fields(Record& record) override;

private:
    struct Limits {
        float speed = 0, accel = 0, angularVelocity = 0, angularAccel = 0;

        Limits operator*(float factor) const
        {
            return {speed * factor, accel * factor, angularVelocity * factor, angularAccel * factor};
        }
    };

    Limits GetRatedLimits() const;
    Limits ComputeLimits() const;
    float GetWorkingShare() const;

    ObjRef<PoweredSubsystem> tractorBeamSystem;
    Limits current;
};
