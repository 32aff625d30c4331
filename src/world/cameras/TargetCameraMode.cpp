/*
 * Computes a view over a source object toward a target. The line between them sets the camera's
 * axis, a raise or sidestep moves it off that line, and the result is scaled to the wanted
 * distance and kept clear of obstacles by KeepClear. The rotation then looks from this position at
 * a point between the two objects. Both steps use the same look offset, which may be gliding, and
 * changing either object while active starts a sweep.
 */
#include "world/cameras/TargetCameraMode.h"

#include "framework/GameClock.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectClass.h"

TargetCameraMode::TargetCameraMode(std::int32_t id) : IdealControlledCameraMode(id)
{
    SetDefaults({
        {"Source", NO_OBJECT},
        {"MinimumDistance", 2.0f},
        {"Distance", 4.0f},
        {"MaximumDistance", 40.0f},
        {"BackWatchPos", 7.95f},
        {"UpWatchPos", 0.95f},
        {"SeeOver", 0.0f},
        {"LookBetween", 0.1f},
        {"TargetOffset", NiPoint3::ZERO},
        {"MaxSourceUpDot", 0.6f},
        {"RightPush", 1.0f},
        {"BetweenTimeStart", NOT_SET},
        {"BetweenSweepTime", 1.0f},
        {"BetweenPositionStart", NiPoint3::ZERO},
    });
}

void TargetCameraMode::SetAttrID(AttributeName attribute, std::int32_t id)
{
    IdealControlledCameraMode::SetAttrID(attribute, id);
    CameraObjectClass* const camera = GetCamera();
    if (!IsActive() || !camera || (attribute != "Target" && attribute != "Source"))
        return;
    // The position is saved before the sweep starts, while the camera still stands at the old
    // view.
    SetAttrPoint("PosBeforeSweep", camera->GetWorldLocation());
    camera->ForgetPreviousCameraMode(); // so that the flight starts where the camera is
    StartSweep();
}

void TargetCameraMode::Activate()
{
    IdealControlledCameraMode::Activate();
    Reset();
}

void TargetCameraMode::Reset() { SetAttrFloat("BetweenTimeStart", NOT_SET); }

NiPoint3 TargetCameraMode::GetLookOffset(const ObjectClass& target)
{
    NiPoint3 offset = GetAttrPoint("TargetOffset");
    const float start = GetAttrFloat("BetweenTimeStart");
    // An unset start counts as a duration of 0, which skips the glide and the division.
    if (const float duration = start == NOT_SET ? 0 : GetAttrFloat("BetweenSweepTime"); duration > 0) {
        const float progress = (gameClock.gameTime - start) / duration;
        // A progress below 0 means that the start lies ahead of the game clock; the glide ends
        // then too. This writes an attribute, so asking for the offset can change state.
        if (progress < 0 || progress >= 1)
            Reset();
        else
            offset += (GetAttrPoint("BetweenPositionStart") - offset) * (1 - EaseInOut(progress));
    }
    return target.GetWorldRotation() * offset;
}

// From afar, the target shows above the source by the angle at which the camera is raised. Near by it would sink behind
// the hull, which reaches up in the picture when it is seen from above or below.
float TargetCameraMode::GetRaise(const ObjectClass& source, const ObjectClass& target, const NiPoint3& toTarget) const
{
    constexpr float highest = 0.155f, steepest = 1; // radians; the target shall stay in the picture
    const float raise = GetAttrFloat("UpWatchPos"), back = GetAttrFloat("BackWatchPos");
    const float radius = source.GetRadius(), distance = GetAttrFloat("Distance") * radius;
    if (GetAttrFloat("SeeOver") <= 0 || back <= 0 || distance <= 0)
        return raise;
    // Using at least the source's radius keeps the divisor above zero when the target is very
    // close.
    const float away = std::max(toTarget.Length(), radius);
    // The hull counts by how far the target lies along the source's vertical axis: nothing when
    // level, half the radius at 30 degrees above or below.
    const float hull = radius * std::abs(toTarget.Dot(source.GetWorldUp())) / away;
    const float needed = hull / distance + target.GetRadius() / (distance + away);
    // The cap applies to the needed angle only, so the result never falls below the configured
    // one. With 0.95 over 7.95 that is about 0.119, which leaves a range of 0.119 to 0.155.
    const float apart = std::max(std::min(needed, highest), std::atan2(raise, back));
    // By the law of sines, the inner term is the angle at the target in the triangle of camera,
    // source and target. Added to the angle at the camera, it gives the elevation above the line
    // of sight. Far away it tends to 0 and the plain raise remains. The limits keep the arcsine
    // defined and the tangent finite.
    return back * std::tan(std::min(apart + std::asin(std::min(distance * std::sin(apart) / away, 1.0f)), steepest));
}

NiPoint3 TargetCameraMode::GetIdealPosition()
{
    const ObjectClass *source = GetAttrIDObject("Source"), *target = GetAttrIDObject("Target");
    if (!source || !target)
        return GetCamera()->GetWorldLocation();

    const NiPoint3 center = GetLaggedPosition(*source), sourceUp = source->GetWorldUp();
    const NiPoint3 toTarget = GetLaggedPosition(*target) + GetLookOffset(*target) - center;
    NiPoint3 sight = toTarget.Unitized();
    if (!IsDirection(sight))
        sight = source->GetWorldForward();
    const NiPoint3 raise = UpAcross(sight, sourceUp) * GetRaise(*source, *target, toTarget);
    NiPoint3 shift = raise;

    // Near the source's vertical axis "above the line of sight" would flip, so a step aside takes over from the raise.
    const float steepness = std::min(std::abs(sight.Dot(sourceUp)), 1.0f), threshold = GetAttrFloat("MaxSourceUpDot");
    if (steepness > threshold) {
        // With a threshold of 0.6, the blend starts at 0 there and reaches 1 when the target is
        // straight above or below.
        const float blend = EaseInOut(1 - std::acos(steepness) / std::acos(std::max(threshold, -1.0f)));
        shift += (source->GetWorldRight() * GetAttrFloat("RightPush") - raise) * blend;
        if (GetAttrFloat("SeeOver") > 0)
            shift = shift.Unitized() * raise.Length();
    }
    const NiPoint3 offset = shift - sight * GetAttrFloat("BackWatchPos");
    // Only the direction of the offset matters: a distance of 4 and a radius of 2 put the camera 8
    // units away before KeepClear.
    return KeepClear(center + offset.Unitized() * (GetAttrFloat("Distance") * source->GetRadius()), center, *source);
}

void TargetCameraMode::GetIdealRotation(NiPoint3& forward, NiPoint3& up)
{
    const ObjectClass *source = GetAttrIDObject("Source"), *target = GetAttrIDObject("Target");
    if (!source || !target)
        return;
    // The aim uses current positions while the camera's place uses lagged ones.
    const NiPoint3 from = source->GetWorldLocation(), to = target->GetWorldLocation() + GetLookOffset(*target);
    forward = (from + (to - from) * GetAttrFloat("LookBetween") - GetIdealPosition()).Unitized();
    up = UpAcross(forward, source->GetWorldUp());
}
