/*
 * Turns steering orders into accelerations for the physics. Thrust and turning each have a
 * standing order, `impulse` and `angularOrder`, which the setters only store; `UpdateMotion` later
 * works out from them the push that closes the gap to the wanted velocity. `SetAccelerationXYZ`
 * and the planned turns go the other way: they set an acceleration at once and cancel the matching
 * standing order, which would otherwise overwrite it in the next `UpdateMotion`. Input that is not
 * finite is mostly refused, and then the earlier order stays in force.
 */
#include "ships/ShipClass.h"
#include "framework/math/ClampLength.h"
#include "framework/math/Turn.h"
#include "ships/TurnPlan.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"

#include <algorithm>
#include <cmath>

// -- Speed ------------------------------------------------------------------------------------------------------------

void ShipClass::SetImpulse(float level, const NiPoint3& direction, DirectionType frame)
{
    // NaN has to be refused here because `std::clamp` would pass it on. An infinite level is
    // harmless, as it becomes 1 or -1.
    if (GetImpulseEngineSubsystem() && !std::isnan(level) && direction.IsFinite())
        impulse = {true, std::clamp(level, -1.0f, 1.0f), direction, frame};
}

// Stores a share of the top speed, not the speed itself: with a top speed of 6, an order for 3
// becomes level 0.5, and 9 becomes 1.5, which `SetImpulse` cuts to 1. If the top speed changes
// later, the ship's speed follows it.
void ShipClass::SetSpeed(float speed, const NiPoint3& direction, DirectionType frame)
{
    const ImpulseEngineSubsystem* engines = GetImpulseEngineSubsystem();
    if (!engines || std::isnan(speed))
        return;
    const float topSpeed = engines->GetCurMaxSpeed();
    // Without this test a top speed of 0 would divide by zero.
    SetImpulse(topSpeed > 0 ? speed / topSpeed : 0, direction, frame);
}

bool ShipClass::IsReverse() const
{
    // Compares the ordered direction with forward in the same frame, so nothing needs rotating. A
    // sideways or zero direction gives 0 and does not count as reverse.
    return impulse.direction.Dot(impulse.frame == Spin::MODEL_SPACE ? RKPoint3::GetModelForward() : GetWorldForward()) <
           0;
}

void ShipClass::SetAccelerationXYZ(float x, float y, float z)
{
    const ImpulseEngineSubsystem* engines = GetImpulseEngineSubsystem();
    const NiPoint3 wanted(x, y, z);
    if (!engines || !wanted.IsFinite())
        return;
    impulse.isSet = false;
    // Shortens the vector but keeps its direction: (3, 4, 0) with a maximum of 2.5 becomes (1.5,
    // 2, 0).
    SetAcceleration(ClampLength(wanted, engines->GetCurMaxAccel()));
}

void ShipClass::SetDisabledEngineDeceleration(float deceleration)
{
    if (std::isfinite(deceleration))
        disabledEngineDeceleration = deceleration;
}

void ShipClass::CompleteStop()
{
    SetSpeed(0, NiPoint3::ZERO, Spin::WORLD_SPACE);
    // Zero is a goal like any other here: the ship brakes over the following updates, within what
    // her engines allow.
    SetTargetAngularVelocityDirect(NiPoint3::ZERO);
    StopFiringWeapons();
    StopCloaking();
}

// -- Steady turning ---------------------------------------------------------------------------------------------------

void ShipClass::SetTargetAngularVelocityDirect(const NiPoint3& velocity)
{
    // The frame is stored with the velocity, since a planned turn may switch the ship to world
    // space before `UpdateMotion` reads the order.
    if (velocity.IsFinite())
        angularOrder = {true, velocity, GetAngularDirectionType()};
}

// Not of the current maximum: with empty batteries that is 0 for a part of every second, and an order from then would
// not turn the ship when she has power again.
void ShipClass::SetTargetAngularVelocityFraction(const NiPoint3& fraction)
{
    if (const ImpulseEngineSubsystem* engines = GetImpulseEngineSubsystem())
        SetTargetAngularVelocityDirect(fraction * engines->GetMaxAngularVelocity());
}

RKPoint3 ShipClass::GetTargetAngularVelocityRK() const
{
    const ImpulseEngineSubsystem* engines = GetImpulseEngineSubsystem();
    const float maximum = engines ? engines->GetMaxAngularVelocity() : 0;
    // The reverse of `SetTargetAngularVelocityFraction`, and so divided by the same maximum.
    return maximum != 0 ? angularOrder.velocity / maximum : NiPoint3::ZERO;
}

// -- Planned turns ----------------------------------------------------------------------------------------------------

float ShipClass::TurnTowardLocation(const NiPoint3& location)
{
    return location.IsFinite() ? TurnTowardDirection((location - GetWorldLocation()).Unitized()) : 0;
}

float ShipClass::TurnTowardDirection(const NiPoint3& direction)
{
    // Zero for the up vectors means that only the nose matters, and the roll is left open.
    return TurnDirectionsToDirections(GetWorldForward(), direction, NiPoint3::ZERO, NiPoint3::ZERO);
}

float ShipClass::TurnTowardOrientation(const NiPoint3& forward, const NiPoint3& up)
{
    return TurnDirectionsToDirections(GetWorldForward(), forward, GetWorldUp(), up);
}

float ShipClass::TurnDirectionsToDirections(const NiPoint3& currentForward, const NiPoint3& wantedForward,
                                            const NiPoint3& currentUp, const NiPoint3& wantedUp)
{
    if (currentUp == NiPoint3::ZERO || wantedUp == NiPoint3::ZERO)
        return TurnTowardDifference(Turn::Between(currentForward, wantedForward, GetWorldUp()));
    return TurnTowardDifference(Turn::Between(currentForward, currentUp, wantedForward, wantedUp));
}

// Returns how long the turn will take, or 0 if none was started.
float ShipClass::TurnTowardDifference(const NiPoint3& rotation)
{
    const ImpulseEngineSubsystem* engines = GetImpulseEngineSubsystem();
    if (!engines || !rotation.IsFinite())
        return 0;
    SetAngularDirectionType(Spin::WORLD_SPACE); // Converts the present angular velocity into the frame of `rotation`.
    // The plan starts from the present angular velocity, which must be read after the change of
    // frame above to match `rotation`.
    const TurnPlan plan = TurnPlan::Make(rotation, GetAngularVelocity(), engines->GetCurMaxAngularAccel());
    angularOrder.isSet = false;
    SetAngularAccelerationLinear(plan.startAcceleration, plan.endAcceleration, plan.duration);
    return plan.duration;
}

// -- The motion step --------------------------------------------------------------------------------------------------

// Turns the standing orders into accelerations. Each closes the gap to its goal at a rate of once a second, or as fast
// as the engines allow.
void ShipClass::UpdateMotion()
{
    const ImpulseEngineSubsystem* engines = GetImpulseEngineSubsystem();
    if (!engines || IsDead())
        return;
    if (IsDying()) {
        SetAcceleration(NiPoint3::ZERO);
        SetAngularAcceleration(NiPoint3::ZERO);
        return;
    }
    // The orders are kept, so the ship takes them up again once the engines work. Until then she
    // only loses speed: at velocity 10 with a deceleration of 2, the gap of -10 is cut to -2.
    if (!engines->IsOn() || engines->IsDisabled()) {
        SetAcceleration(ClampLength(-GetVelocity(), disabledEngineDeceleration));
        return;
    }

    if (impulse.isSet) {
        const NiTransform& world = GetNode()->GetWorld();
        const NiPoint3 heading =
            impulse.frame == Spin::MODEL_SPACE ? world.rotation * (impulse.direction * world.scale) : impulse.direction;
        const NiPoint3 wanted = heading * (impulse.level * engines->GetCurMaxSpeed());
        // With level 0.5, a top speed of 6 and a present speed of 1 the same way, the gap is 3 - 1
        // = 2, so the acceleration is 2 or the engines' maximum if that is less.
        SetAcceleration(ClampLength(wanted - GetVelocity(), engines->GetCurMaxAccel()));
    }
    if (angularOrder.isSet) { // Renewed in every frame, because an angular acceleration lasts for one update only.
        // Must come before `GetAngularVelocity`, or the subtraction would mix two frames.
        SetAngularDirectionType(angularOrder.frame);
        SetAngularAcceleration(
            ClampLength(angularOrder.velocity - GetAngularVelocity(), engines->GetCurMaxAngularAccel()));
    }
}
