/*
 * Steers a torpedo by turning its velocity. Each guidance step predicts where the aim point will
 * be, then rotates the heading toward it by a limited angle and keeps the speed. The limit shrinks
 * with the guidance time that remains. The other methods correct a flight for network delay, point
 * the model along its path, or plan a timed spin.
 */
#include "ships/weapons/Torpedo.h"
#include "framework/math/Turn.h"
#include "ships/ShipClass.h"
#include "ships/TurnPlan.h"

#include <algorithm>
#include <cmath>

// Where a point of the target will be by the time that a projectile has covered the present distance to it.
static NiPoint3 LeadTarget(const PhysicsObjectClass& target, const NiPoint3& point, const NiPoint3& from, float speed)
{
    return PhysicsObjectClass::PredictPosition(point, target.GetVelocity(), target.GetAcceleration(),
                                               (point - from).Length() / speed);
}

void Torpedo::Guide(float dt)
{
    ObjectClass* const target = FindInSet(targetID);
    // The lifetime is a divisor further down, so zero has to end here.
    if (!target || guidanceLifetime <= 0)
        return;
    const auto* const ship = Cast<ShipClass>(target);
    const bool isCloaked = ship && ship->IsCloaked();
    // Under cloak the aim stays at the last point seen, and gets no lead.
    if (!isCloaked)
        lastAimPoint = target->GetNode()->GetWorld().Apply(targetOffset);

    NiPoint3 heading = GetVelocity();
    const float speed = heading.Unitize();
    if (speed == 0)
        return;
    const NiPoint3 position = GetWorldLocation();
    const auto* const mover = isCloaked ? nullptr : Cast<PhysicsObjectClass>(target);
    const NiPoint3 aim = mover ? LeadTarget(*mover, lastAimPoint, position, speed) : lastAimPoint;

    // The turn lies in the plane of the heading and `sideways`. There is none for an aim dead ahead or dead astern.
    const NiPoint3 wanted = (aim - position).Unitized();
    const float ahead = wanted.Dot(heading);
    NiPoint3 sideways = wanted - heading * ahead;
    const float aside = sideways.Unitize();
    // In radians: with half the guidance left, a limit of 0.4 and a dt of 0.05, it is 0.5 * 0.4 *
    // 0.05 = 0.01.
    const float maxTurn = remainingGuidance / guidanceLifetime * maxAngularAccel * dt;
    if (aside == 0 || maxTurn <= 0)
        return;
    // These are the sine and cosine of the angle to the aim, so angles beyond 90 degrees work too.
    // The minimum prevents overshooting.
    const float turn = std::min(std::atan2(aside, ahead), maxTurn);
    SetVelocity((heading * std::cos(turn) + sideways * std::sin(turn)) * speed);
}

void Torpedo::CompensateForLag()
{
    // The factors compound, so this should run once per torpedo: a second call would turn 1.5 into
    // 2.25.
    if (maxAngularAccel != 0 && guidanceLifetime != 0) {
        maxAngularAccel *= 1.5f;
        SetGuidanceLifetime(guidanceLifetime * 1.25f);
        return;
    }
    const auto* const target = GetObjectByID<ShipClass>(targetID);
    const NiPoint3 position = GetWorldLocation();
    const float speed = GetVelocity().Length();
    if (target && speed > 0 && NiPoint3(target->GetWorldLocation()) != position)
        SetVelocity((LeadTarget(*target, target->GetWorldLocation(), position, speed) - position).Unitized() * speed);
}

void Torpedo::OrientAlongVelocity()
{
    if (const NiPoint3 heading = GetVelocity().Unitized(); heading != NiPoint3::ZERO)
        SetMatrixRotation(Turn::ToMatrix(Turn::Between(RKPoint3::GetModelForward(), heading, RKPoint3::GetModelUp())));
}

float Torpedo::TurnTowardOrientation(const NiPoint3& forward, const NiPoint3& up)
{
    SetAngularDirectionType(Spin::WORLD_SPACE);
    const NiPoint3 rotation = Turn::Between(GetWorldForward(), GetWorldUp(), forward, up);
    const TurnPlan plan = TurnPlan::Make(rotation, GetAngularVelocity(), maxAngularAccel);
    SetAngularAccelerationLinear(plan.startAcceleration, plan.endAcceleration, plan.duration);
    return plan.duration;
}
