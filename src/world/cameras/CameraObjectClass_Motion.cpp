#include "world/cameras/CameraObjectClass.h"
#include "engine/math/NiQuaternion.h"
#include "framework/math/Turn.h"
#include "world/objects/ObjectClass.h"

#include <cmath>

// How a camera moves by itself: along a path, and by a sweep from one view to another.

void CameraObjectClass::Update(float time)
{
    const float dt = GetLastUpdateTime() < 0 ? 0.001f : time - GetLastUpdateTime();
    if (path)
        GetCurrentCameraMode(); // a mode that becomes current here may end the path
    if (path) {
        UpdateTransitionPath(path->curve);
        AdvancePath(dt);
    }
    if (sweep.active) {
        View wanted = sweep.to;
        GetDesiredOrientation(wanted.forward, wanted.up);
        if (sweep.active && wanted != sweep.to)
            StartRotationSweep(sweep.from, wanted, sweep.elapsed, sweep.duration);
        StepRotationSweep(dt);
        const CameraMode* mode = GetCurrentCameraMode();
        if (const ObjectClass* pivot = mode ? mode->GetPivot() : nullptr)
            FlyAround(*pivot);
    } else if (lookAt.active && niCamera) {
        niCamera->Update(0);
        niCamera->LookAt(lookAt.point, lookAt.up);
    }

    // A mode that becomes the current one may start a path: the camera stands at its beginning in this frame already.
    const bool hadPath = HasPath();
    if (CameraMode* mode = GetCurrentCameraMode(); mode && mode->IsValid()) {
        mode->RecordTrackedObjects();
        mode->Update();
        if (!hadPath && HasPath())
            AdvancePath(0);
    }
    BaseObjectClass::Update(time);
}

// -- The path ---------------------------------------------------------------------------------------------------------

void CameraObjectClass::StartPath(std::span<const NiPoint3> controlPoints, float duration, bool loops,
                                  const RKObject* source)
{
    path = Path{BezierCurve(controlPoints), 0, duration, loops, source};
    if (duration <= 0)
        AdvancePath(0); // it is there already
}

void CameraObjectClass::MoveTo(const NiPoint3& location, float time)
{
    // The doubled ends let it start and arrive gently.
    const NiPoint3 here = GetTranslate(), points[] = {here, here, location, location};
    if (niCamera)
        StartPath(points, time, false, nullptr);
}

void CameraObjectClass::AdvancePath(float dt)
{
    if (!path || !niCamera)
        return;
    const float duration = path->duration;
    path->elapsed += dt;
    if (path->elapsed >= duration)
        path->elapsed = path->loops && duration > 0 ? std::fmod(path->elapsed, duration) : duration;
    niCamera->SetTranslation(path->curve.Evaluate(duration > 0 ? path->elapsed / duration : 1));
    if (path->elapsed >= duration)
        path.reset();
}

// Turns from the old view to the new one and keeps the object in its place in the picture meanwhile. The straight path
// would lead past it or through it when the two views lie on different sides.
void CameraObjectClass::FlyAround(const ObjectClass& pivot)
{
    if (!path || !sweep.active || path->duration <= 0)
        return;
    const std::span<const RKPoint3> points = path->curve.GetControlPoints();
    const NiPoint3 center = pivot.GetWorldLocation();
    const NiMatrix3 from = sweep.from.ToRotation(), to = sweep.to.ToRotation();
    // Where the object is, and shall be, along the camera's own axes: ahead, above, to the right.
    const NiPoint3 before = from.TransposeTimes(center - points.front());
    const NiPoint3 after = to.TransposeTimes(center - points.back());
    if (before.x <= 0 || after.x <= 0)
        return;
    const float done = CameraMode::EaseInOut(path->elapsed / path->duration);
    const NiMatrix3 rotation =
        NiQuaternion::Slerp(done, NiQuaternion::FromMatrix(from), NiQuaternion::FromMatrix(to)).ToMatrix();
    niCamera->SetRotation(rotation);
    niCamera->SetTranslation(center - rotation * (before + (after - before) * done));
}

// -- The sweep --------------------------------------------------------------------------------------------------------

void CameraObjectClass::LookToward(const NiPoint3& forward, const NiPoint3& up, float time)
{
    if (!IsPlayingAnimation())
        StartRotationSweep(GetView(), {forward, up}, 0, time);
}

void CameraObjectClass::LookAlong(const NiPoint3& direction, float time)
{
    const NiPoint3 forward = direction.Unitized();
    const NiPoint3 right = forward.Cross(NiPoint3::UNIT_Z).Unitized();
    LookToward(forward, right.Cross(forward).Unitized(), time);
}

void CameraObjectClass::TurnToPoint(const NiPoint3& point)
{
    const CameraMode* mode = GetCurrentCameraMode();
    LookAlong(point - (mode ? mode->GetPlaceToLookAt(point) : std::nullopt).value_or(GetWorldLocation()), 1);
}

void CameraObjectClass::StartRotationSweep(const View& from, const View& to, float elapsed, float duration)
{
    if (!niCamera)
        return;
    sweep.count += !sweep.active;
    const auto isOne = [](float value) { return value >= 0.99f && value <= 1.01f; };
    const auto isUpright = [&isOne](const View& view) {
        return isOne(view.forward.SqrLength()) && isOne(view.up.SqrLength()) &&
               isOne(view.forward.Cross(view.up).VectorLength());
    };
    if (!isUpright(from) || !isUpright(to))
        return;

    // All angles are taken in the space of the camera's parent, where its own rotation lies.
    const NiMatrix3 parent = niCamera->GetParent() ? niCamera->GetParent()->GetWorld().rotation : NiMatrix3::Identity();
    const NiPoint3 forward = parent.TransposeTimes(from.forward), up = parent.TransposeTimes(from.up);
    const NiPoint3 wantedForward = parent.TransposeTimes(to.forward), wantedUp = parent.TransposeTimes(to.up);
    const NiPoint3 axis = Turn::AxisBetween(forward, wantedForward);

    sweep.active = true;
    sweep.from = from, sweep.to = to;
    sweep.startRotation = NiMatrix3(forward, up, forward.Cross(up));
    sweep.axis = axis == NiPoint3::ZERO ? up : axis;
    sweep.angle = forward.AngleTo(wantedForward);
    const NiPoint3 arrivingUp = NiMatrix3::Rotation(sweep.angle, sweep.axis) * up;
    sweep.roll = std::copysign(arrivingUp.AngleTo(wantedUp), wantedForward.Cross(wantedUp).Dot(arrivingUp));
    sweep.elapsed = elapsed, sweep.duration = duration;
    if (duration <= 0)
        StepRotationSweep(0);
}

void CameraObjectClass::StepRotationSweep(float dt)
{
    if (!sweep.active || !niCamera)
        return;
    sweep.elapsed += dt;
    sweep.active = sweep.elapsed <= sweep.duration && sweep.duration > 0;
    if (!sweep.active)
        sweep.elapsed = sweep.duration;
    const float s = CameraMode::EaseInOut(sweep.duration > 0 ? sweep.elapsed / sweep.duration : 1);
    const NiMatrix3 turned = NiMatrix3::Rotation(s * sweep.angle, sweep.axis) * sweep.startRotation;
    niCamera->SetRotation(turned * NiMatrix3::XRotation(s * sweep.roll));
    if (!sweep.active)
        FinishRotationSweep();
}

void CameraObjectClass::StopRotationSweep()
{
    sweep.active = false;
    FinishRotationSweep();
}

// Rounding would bend the camera's axes in the long run.
void CameraObjectClass::FinishRotationSweep()
{
    if (!niCamera || sweep.count % 8 != 0)
        return;
    NiMatrix3 rotation = niCamera->GetRotation();
    rotation.Reorthogonalize();
    niCamera->SetRotation(rotation);
}
