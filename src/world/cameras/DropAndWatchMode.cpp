/*
 * Each update either drops the camera at a new point near the target's predicted position or lets
 * it orbit where it is, and then aims it at the target. A drop draws random angles until the
 * target can be seen, and stores the distance at which the next drop falls due. The orbit speed
 * carries over from one update to the next in an attribute, and a drop sets it back to zero.
 */
#include "world/cameras/DropAndWatchMode.h"

#include "framework/GameClock.h"
#include "platform/Random.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/PhysicsObjectClass.h"
#include "world/sets/SetClass.h"

#include <numbers>

namespace drop_and_watch {

constexpr float PI = std::numbers::pi_v<float>;
constexpr float RADIANS_PER_DEGREE = PI / 180;
constexpr int MAX_DRAWS = 100; // scripts can ask for angles that are never drawn

static float DrawFraction() { return static_cast<float>(Random::Draw()) / Random::LARGEST; }
// Covers two full turns, from -360 to 360 degrees: a fraction of 0.5 gives 0.
static float DrawAngle() { return (2 * DrawFraction() - 1) * 2 * PI; }

// Tries the given angle first, then fresh draws. If none fits, it picks a point between the limits
// directly: 370 to 400 degrees is never drawn, but is still served this way. With limits that are
// equal or in the wrong order, the result falls back to `from`.
static float RedrawIntoRange(float angle, float fromDegrees, float toDegrees)
{
    const float from = fromDegrees * RADIANS_PER_DEGREE, to = toDegrees * RADIANS_PER_DEGREE;
    for (int draws = 0; draws < MAX_DRAWS; ++draws, angle = DrawAngle())
        if (angle >= from && angle <= to)
            return angle;
    return from < to ? std::lerp(from, to, DrawFraction()) : from;
}

static float RedrawOffAxes(float angle, float marginDegrees)
{
    const auto isNear = [&](float axis) { return std::abs(angle - axis) < marginDegrees * RADIANS_PER_DEGREE; };
    // When the draws run out, the last angle is taken even if it is near an axis, so a very wide
    // margin cannot hang the game.
    for (int draws = 0; draws < MAX_DRAWS && (isNear(PI / 2) || isNear(3 * PI / 2)); ++draws)
        angle = DrawAngle();
    return angle;
}

// Where the target will be after so many seconds, if it goes on as it does now.
static NiTransform PredictTransform(ObjectClass& target, float seconds)
{
    const auto* body = Cast<PhysicsObjectClass>(&target);
    // Without a physics body there is no motion to go by, so the target is taken to stay where it
    // is.
    if (!body)
        return {target.GetWorldRotation(), target.GetWorldLocation()};
    // The prediction advances a local state; the target itself is not moved.
    MotionState state = body->GetMotionState();
    PhysicsObjectClass::IntegrateMotion(state, seconds);
    return {state.rotation, state.translation};
}

// Whether the target is the first thing on the line from the eye to the target's centre. The sky does not count.
static bool HasLineOfSight(const NiPoint3& eye, ObjectClass& target)
{
    const SetClass* set = target.GetContainingSet();
    if (!set)
        return true;
    const NiPoint3 line = target.GetWorldLocation() - eye;
    const auto findHit = [&](ObjectClass& object) { // as a fraction of the line; 1 for none
        NiPick pick;
        pick.pickType = NiPick::PICK_FIRST;
        return object.PickSegment(eye, line, pick) ? std::min(pick.GetRecords().front().distance, 1.0f) : 1.0f;
    };
    // If the target's surface is hit at 0.8 of the line, an object at 0.5 blocks the view and one
    // at 0.9 does not. If the line misses the target's shape, the limit is 1, and anything in
    // front of its centre blocks.
    const float targetHit = findHit(target);
    for (ObjectClass* other : set->GetClassObjects<ObjectClass>())
        if (other != &target && !other->IsHidden() && !other->IsTypeOf(CT_BACKDROP) && findHit(*other) < targetHit)
            return false;
    return true;
}

} // namespace drop_and_watch

DropAndWatchMode::DropAndWatchMode(std::int32_t id) : CameraMode(id)
{
    SetDefaults({
        {"AwayDistance", 0.0f},
        {"RotateSpeed", 0.0f},
        {"AnticipationTime", 2.5f},
        {"ForwardOffset", 0.5f},
        {"SideOffset", 3.0f},
        {"AwayDistanceFactor", 1.3f},
        {"AxisAvoidAngles", 0.7853982f},
        {"SlowSpeedThreshold", 0.5f},
        {"SlowRotationThreshold", 0.1f},
        {"RotateSpeedAccel", 0.025f},
        {"MaxRotateSpeed", 0.2f},
    });
}

void DropAndWatchMode::Activate()
{
    // With a limit of 0, any distance counts as too far.
    SetAttrFloat("AwayDistance", 0);
    SetAttrFloat("RotateSpeed", 0);
}

void DropAndWatchMode::Update()
{
    ObjectClass* const target = GetAttrIDObject("Target");
    if (!target)
        return;
    CameraObjectClass& camera = *GetCamera();
    const float distance = (target->GetWorldLocation() - camera.GetWorldLocation()).Length();
    // A camera that has come inside the target's radius is dropped again as well.
    if (distance < target->GetRadius() || distance > GetAttrFloat("AwayDistance"))
        Drop(camera, *target);
    else
        Orbit(camera, *target);
    // `Drop` and `Orbit` only set the translation; the world location that the aim is computed
    // from must be brought up to date first.
    camera.UpdateNodeOnly();
    AimCamera(target->GetWorldLocation() - camera.GetWorldLocation(), target->GetWorldUp());
}

DropAndWatchMode::DropAngles DropAndWatchMode::DrawAngles() const
{
    using namespace drop_and_watch;
    const DropAngles drawn{DrawAngle(), DrawAngle()};
    const float range[] = {GetAttrFloat("RangeAngle1"), GetAttrFloat("RangeAngle2"), GetAttrFloat("RangeAngle3"),
                           GetAttrFloat("RangeAngle4")};
    // One missing angle of the four is enough to ignore the ranges and use the margin.
    if (std::ranges::count(range, NOT_SET) == 0)
        return {RedrawIntoRange(drawn.sideways, range[0], range[1]),
                RedrawIntoRange(drawn.vertical, range[2], range[3])};
    const float margin = GetAttrFloat("AxisAvoidAngles");
    return {RedrawOffAxes(drawn.sideways, margin), RedrawOffAxes(drawn.vertical, margin)};
}

void DropAndWatchMode::Drop(CameraObjectClass& camera, ObjectClass& target)
{
    constexpr int MAX_TRIES = 8; // the last one is taken even if the view is blocked
    const NiTransform predicted = drop_and_watch::PredictTransform(target, GetAttrFloat("AnticipationTime"));
    const float ahead = GetAttrFloat("ForwardOffset") * target.GetRadius();
    // The share of the near distance keeps the camera off very small targets: a radius of 2, a
    // near distance of 4 and an offset of 3 give 3 * (2 + 1) = 9.
    const float aside = GetAttrFloat("SideOffset") * (target.GetRadius() + camera.GetNiFrustum().m_fNear / 4);

    NiPoint3 position;
    for (int tries = 0; tries < MAX_TRIES; ++tries) {
        const DropAngles angles = DrawAngles();
        // In the predicted frame, x is sideways, y ahead and z up. The two angles are independent,
        // so the points fill a square rather than a circle: 0 and 90 degrees give `aside` along
        // both x and z.
        position = predicted.Apply({aside * std::cos(angles.sideways), ahead, aside * std::sin(angles.vertical)});
        // The view is tested against where the target is now, not where it is predicted to be.
        if (drop_and_watch::HasLineOfSight(position, target))
            break;
    }
    camera.StopPath(); // an unfinished flight of the previous mode would drag the camera away again
    camera.SetTranslate(position);
    // This too is measured from the present position: a drop 20 units away with a factor of 1.3
    // lets the target get 26 away before the next one.
    SetAttrFloat("AwayDistance", (position - target.GetWorldLocation()).Length() * GetAttrFloat("AwayDistanceFactor"));
    SetAttrFloat("RotateSpeed", 0);
}

void DropAndWatchMode::Orbit(CameraObjectClass& camera, ObjectClass& target)
{
    const auto* body = Cast<PhysicsObjectClass>(&target);
    // A target without a physics body counts as standing still.
    const bool isSlow = (body ? body->GetVelocity().Length() : 0) < GetAttrFloat("SlowSpeedThreshold") &&
                        (body ? body->GetAngularVelocity().Length() : 0) < GetAttrFloat("SlowRotationThreshold");
    const float change = GetAttrFloat("RotateSpeedAccel") * gameClock.gameStep;
    // At 0.025 per second, the limit of 0.2 is reached after 8 seconds, and slowing to a stop
    // takes as long.
    const float speed = isSlow ? std::min(GetAttrFloat("RotateSpeed") + change, GetAttrFloat("MaxRotateSpeed"))
                               : std::max(GetAttrFloat("RotateSpeed") - change, 0.0f);
    SetAttrFloat("RotateSpeed", speed);
    if (speed <= 0)
        return;

    const NiPoint3 center = target.GetWorldLocation(), offset = camera.GetWorldLocation() - center;
    // The circle lies in the plane of the offset and the target's forward vector, so it leads past
    // nose and tail. Exactly there the product is zero, and the up vector stands in.
    NiPoint3 axis = offset.Cross(target.GetWorldForward()).Unitized();
    if (axis == NiPoint3::ZERO)
        axis = target.GetWorldUp();
    // The product changes sign as the camera passes nose or tail; without this, the orbit would
    // turn back each time.
    if (axis.Dot(target.GetWorldUp()) < 0)
        axis = -axis;
    // Turning the offset keeps its length, so the orbit does not itself bring on a new drop.
    camera.SetTranslate(center + NiMatrix3::Rotation(speed * gameClock.gameStep, axis) * offset);
}
