#include "world/cameras/CameraObjectClass.h"
#include "framework/math/Turn.h"

#include <cmath>
#include <numbers>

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
    // Begins and ends gently.
    const float done = sweep.duration > 0 ? sweep.elapsed / sweep.duration : 1;
    const float s = 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * done);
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
