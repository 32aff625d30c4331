// What a tractor beam does to the object that it touches.

#include "ships/weapons/TractorBeamProjector.h"
#include "ships/ShipClass.h"
#include "ships/properties/TractorBeamProperty.h"
#include "ships/weapons/TractorBeamSystem.h"

#include <algorithm>
#include <cmath>
#include <numbers>

constexpr float TOW_DISTANCE = 10;             // From the projector, in model units.
constexpr float TOW_SPEED = 3, DOCK_SPEED = 1; // Units a second.
constexpr float DOCKED_DISTANCE = 0.5f;
constexpr float SHOVE_SHARE = 0.7f; // Of the strength, for pulling and pushing.

static void ScaleSpin(DamageableObject& object, float factor)
{
    // The direction type is passed back unchanged, so that the scaled spin keeps its frame of
    // reference.
    object.SetAngularVelocity(object.GetAngularVelocity() * factor, object.GetAngularDirectionType());
}

static float Shove(DamageableObject& object, const NiPoint3& direction, float strength)
{
    // The mass plays no part in the price: of a strength of 100, 70 goes into the force and 30 is
    // returned, whether the object is light or heavy.
    object.ApplyForce({object.GetWorldLocation(), direction.Unitized() * (SHOVE_SHARE * strength), {}});
    return (1 - SHOVE_SHARE) * strength;
}

// Stops the object as far as the strength allows, and returns what is left of it.
static float Brake(DamageableObject& object, float strength)
{
    const float momentum = object.GetVelocity().Length() * object.GetMass();
    // A mass of 100 at speed 2 has a momentum of 200. A strength of 50 keeps 1 - 50 / 200 = 0.75
    // of the speed and leaves nothing; a strength of 250 stops the object and leaves 50.
    const float kept = momentum > strength && momentum > 0 ? 1 - strength / momentum : 0;
    object.SetVelocity(object.GetVelocity() * kept);
    // Spin shrinks by the same factor but costs nothing, so an object that only spins is stopped
    // for free.
    ScaleSpin(object, kept);
    return std::max(strength - momentum, 0.0f);
}

namespace {

struct Drag {
    NiPoint3 displacement;
    float strengthLeft;
};

} // namespace

// Moves the object `step` units toward the goal, or as far as the strength allows.
static Drag DragToward(DamageableObject& object, const NiPoint3& goal, float step, float strength)
{
    const NiPoint3 location = object.GetWorldLocation();
    // A mass of 50 moved by 0.2 costs 10. With a strength of only 4 it moves 4 / 50 = 0.08 and
    // nothing is left. An object without mass costs nothing, so the division by the mass is not
    // reached.
    const float cost = object.GetMass() * step;
    const NiPoint3 displacement = (goal - location).Unitized() * (cost > strength ? strength / object.GetMass() : step);
    object.SetTranslate(location + displacement);
    return {displacement, std::max(strength - cost, 0.0f)};
}

// Whether the object is nearer than the tow point, and roughly on the way from there to the emitter.
static bool IsLinedUp(const NiPoint3& location, const NiPoint3& emitter, const NiPoint3& towPoint)
{
    constexpr float widestAngle = std::numbers::pi_v<float> / 9;

    const NiPoint3 toObject = location - emitter, toTowPoint = towPoint - emitter;
    return toObject.SqrLength() <= toTowPoint.SqrLength() &&
           std::abs(toObject.Dot((location - towPoint).Unitized())) <
               std::sin(widestAngle) * toObject.Length() * toTowPoint.Length();
}

float TractorBeamProjector::MoveTarget(DamageableObject& object, float strength, float dt)
{
    using Self = TractorBeamProjector;
    // Indexed by TractorBeamSystem::Mode, so the order must match that enum. Towing appears twice
    // because the first docking stage is a tow that watches for its own end.
    constexpr decltype(&Self::HoldTarget) byMode[] = {&Self::HoldTarget, &Self::TowTarget, &Self::PullTarget,
                                                      &Self::PushTarget, &Self::TowTarget, &Self::DockTarget};
    const std::int32_t mode = GetTractorSystem()->GetMode();
    // The mode can be any number that a caller of SetMode or a network stream supplies. An unknown
    // one spends nothing.
    if (mode < 0 || mode >= std::ssize(byMode))
        return strength;
    // A static object cannot be moved, yet the beam strains at it: returning zero charges the
    // whole strength.
    return object.IsStatic() ? 0 : (this->*byMode[mode])(object, strength, dt);
}

float TractorBeamProjector::HoldTarget(DamageableObject& object, float strength, float)
{
    const NiPoint3 drift = object.GetVelocity() - GetParentShip()->GetVelocity();
    const float momentum = drift.Length() * object.GetMass();
    // A mass of 20 that drifts at 3 has a momentum of 60. A strength of 15 takes away a quarter of
    // the drift, and the spin keeps 0.75.
    const float applied = std::min(momentum, strength);
    if (momentum > 0)
        object.ApplyForce({object.GetWorldLocation(), drift.Unitized() * -applied, {}});
    ScaleSpin(object, momentum > 0 ? 1 - applied / momentum : 0);
    return strength - applied;
}

float TractorBeamProjector::PullTarget(DamageableObject& object, float strength, float)
{
    return Shove(object, GetWorldLocation() - object.GetWorldLocation(), strength);
}

float TractorBeamProjector::PushTarget(DamageableObject& object, float strength, float)
{
    return Shove(object, object.GetWorldLocation() - GetWorldLocation(), strength);
}

NiPoint3 TractorBeamProjector::GetTowPoint() const
{
    // Worked out in the ship's model space, so the point turns and moves with the ship. The
    // property is there, because the reach test in Fire has checked it.
    return GetParentShip()->GetNode()->GetWorld().Apply(GetDamagePoint() + GetProperty()->forward * TOW_DISTANCE);
}

float TractorBeamProjector::TowTarget(DamageableObject& object, float strength, float dt)
{
    // The object's own motion is stopped first, and only what that leaves can drag it.
    strength = Brake(object, strength);
    if (strength <= 0)
        return 0;

    TractorBeamSystem& system = *GetTractorSystem();
    const NiPoint3 location = object.GetWorldLocation(), towPoint = GetTowPoint();
    // With a dt of 0.1 this is at most 0.3 units, and it never goes past the tow point.
    const float step = std::min((towPoint - location).Length(), TOW_SPEED * dt);
    if (system.GetMode() == TractorBeamSystem::TBS_DOCK_STAGE_1 &&
        (step < DOCKED_DISTANCE || IsLinedUp(location, GetWorldEmitter(), towPoint))) {
        // Takes effect when MoveTarget next looks up the mode. This call has done no more than
        // brake the object.
        system.SetMode(TractorBeamSystem::TBS_DOCK_STAGE_2);
        return strength;
    }
    const Drag drag = DragToward(object, towPoint, step, strength);
    object.SetVelocity(drag.displacement);
    return drag.strengthLeft;
}

float TractorBeamProjector::DockTarget(DamageableObject& object, float strength, float dt)
{
    strength = Brake(object, strength);
    if (strength <= 0)
        return 0;

    TractorBeamSystem& system = *GetTractorSystem();
    const NiPoint3 bay = system.GetDockPoint();
    const float distance = (bay - object.GetWorldLocation()).Length();
    const float step = std::min(distance, DOCK_SPEED * dt);
    // The minimum returns one of its two arguments unchanged, so the exact comparison is sound. At
    // a distance of 0.04 and a dt of 0.05, the step covers the whole way, and a mass of 100 needs
    // a strength of 4 for it.
    const bool arrives = step == distance && object.GetMass() * step <= strength;
    const Drag drag = DragToward(object, bay, step, strength);
    // Uses the distance from before the move. Within half a unit the object counts as docked even
    // if the strength did not suffice for the step.
    if (arrives || distance < DOCKED_DISTANCE) {
        system.StopFiringAtTargetAndNotify(&object);
        PostToShip(ET_TRACTOR_TARGET_DOCKED, &object);
        system.SetMode(TractorBeamSystem::TBS_TOW);
    }
    return drag.strengthLeft;
}
