#include "world/cameras/IdealControlledCameraMode.h"

#include "framework/GameClock.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectClass.h"

IdealControlledCameraMode::IdealControlledCameraMode(std::int32_t id) : CameraMode(id)
{
    SetDefaults({
        {"SweepTime", 1.0f},
        {"PositionThreshold", 0.01f},
        {"DotThreshold", 0.98f},
        {"MaxUpAngleChange", -1.0f},
    });
}

void IdealControlledCameraMode::ZoomDistance(float amount)
{
    SetAttrFloat("Distance", ClampZoomDistance(GetAttrFloat("Distance"), GetAttrFloat("MinimumDistance"),
                                               GetAttrFloat("MaximumDistance"), amount));
}

// -- Flying to the ideal ----------------------------------------------------------------------------------------------

void IdealControlledCameraMode::Activate()
{
    CameraMode::Activate();
    placed = false;
    StartSweep();
}

void IdealControlledCameraMode::StartSweep()
{
    CameraObjectClass* const camera = GetCamera();
    if (!IsActive() || !camera)
        return;
    const NiPoint3 end = GetIdealPosition();
    const CameraObjectClass::View current = camera->GetView();
    CameraObjectClass::View ideal = current;
    GetDesiredOrientation(ideal.forward, ideal.up);

    const float leastDot = GetAttrFloat("DotThreshold");
    if ((end - camera->GetWorldLocation()).SqrLength() <= GetAttrFloat("PositionThreshold") &&
        ideal.forward.Dot(current.forward) >= leastDot && ideal.up.Dot(current.up) >= leastDot)
        return;
    const float duration = GetAttrFloat("SweepTime");
    if (duration <= 0)
        return SnapToIdealPosition();

    CameraMode* const previous = camera->GetPreviousCameraMode();
    const bool isFlying = camera->HasPath(); // and has not reached the previous mode's ideal
    auto* const source = isFlying ? nullptr : AsPathSource(previous);
    const NiPoint3 start = source ? source->GetIdealPosition() : camera->GetWorldLocation();
    const NiPoint3 controls[] = {start, start, end, end}; // doubled ends ease in and out
    const RKObject* startsWith = previous;
    if (isFlying || (!previous && placed))
        startsWith = GetPivot();
    camera->StartPath(controls, duration, false, startsWith);
    camera->StartRotationSweep(current, ideal, 0, duration);
}

IdealControlledCameraMode* IdealControlledCameraMode::AsPathSource(RKObject* object)
{
    auto* const mode = Cast<IdealControlledCameraMode>(object);
    return mode && mode->GetCamera() ? mode : nullptr;
}

// The path runs from the ideal of the mode that was left to the ideal of this one, and both keep moving. If this mode
// had held the camera already, the start moves along with the object that the camera flies round.
void IdealControlledCameraMode::UpdateTransitionPath(BezierCurve& path)
{
    const std::span<RKPoint3> controls = path.GetControlPoints();
    if (controls.size() != 4 || !GetCamera())
        return;
    RecordTrackedObjects(); // in the first frame of a flight, the history ends where this mode was last current
    controls[2] = controls[3] = GetIdealPosition();

    if (const auto* pivot = Cast<ObjectClass>(GetCamera()->GetPathSource()))
        controls[0] = controls[1] = controls[0] + pivot->GetNode()->GetVelocity() * gameClock.gameStep;
    auto* const source = AsPathSource(GetCamera()->GetPathSource());
    if (!source)
        return;
    source->RecordTrackedObjects(); // or its ideal would leap when the lag runs past the end of the history
    const NiPoint3 fixedStart = source->GetAttrPoint("PosBeforeSweep");
    controls[0] = controls[1] = fixedStart == NiPoint3::ZERO ? source->GetIdealPosition() : fixedStart;
}

void IdealControlledCameraMode::GetDesiredOrientation(NiPoint3& forward, NiPoint3& up)
{
    const CameraObjectClass* camera = GetCamera();
    if (!camera)
        return;
    GetIdealRotation(forward, up);
    if (!IsDirection(forward))
        forward = camera->GetWorldForward();
    if (!IsDirection(up))
        up = camera->GetWorldUp();
}

// -- Holding the ideal ------------------------------------------------------------------------------------------------

void IdealControlledCameraMode::Update()
{
    CameraObjectClass* const camera = GetCamera();
    if (!camera)
        return;
    if (camera->HasPath())
        return ForgetSweepStart();
    if (placed && HoldWithUpLimit(*camera))
        ForgetSweepStart();
    else
        SnapToIdealPosition();
    placed = true;
}

void IdealControlledCameraMode::SnapToIdealPosition()
{
    CameraObjectClass* const camera = GetCamera();
    if (!IsActive() || !camera)
        return;
    ForgetSweepStart();
    camera->StopPath();
    camera->StopRotationSweep();
    camera->SetTranslate(GetIdealPosition());
    camera->UpdateNodeOnly();
    CameraObjectClass::View view = camera->GetView();
    GetDesiredOrientation(view.forward, view.up);
    camera->SetMatrixRotation(view.ToRotation());
}

// "PosBeforeSweep" holds only until this mode moves the camera, or the flight to the next mode would start back there.
void IdealControlledCameraMode::ForgetSweepStart() { SetAttrPoint("PosBeforeSweep", NiPoint3::ZERO); }

// Returns false, with the camera untouched, if the up vector needs no slowing down.
bool IdealControlledCameraMode::HoldWithUpLimit(CameraObjectClass& camera)
{
    const float limit = GetAttrFloat("MaxUpAngleChange");
    if (limit <= 0)
        return false;
    const NiPoint3 currentUp = camera.GetWorldUp();
    CameraObjectClass::View ideal = camera.GetView();
    GetIdealRotation(ideal.forward, ideal.up);
    const float rate = ideal.up.AngleTo(currentUp) / std::max(gameClock.gameStep, 0.001f);
    if (!IsDirection(ideal.forward) || !IsDirection(ideal.up) || rate <= limit)
        return false;

    const CameraObjectClass::View unrolled{ideal.forward, UpAcross(ideal.forward, currentUp)};
    if (!IsDirection(unrolled.up))
        return false;
    const auto from = NiQuaternion::FromMatrix(unrolled.ToRotation()),
               to = NiQuaternion::FromMatrix(ideal.ToRotation());
    camera.SetMatrixRotation(NiQuaternion::Slerp(limit / rate, from, to).ToMatrix());
    camera.SetTranslate(GetIdealPosition());
    camera.UpdateNodeOnly();
    return true;
}

void IdealControlledCameraMode::Fields(Record& record)
{
    CameraMode::Fields(record);
    record.Values(placed);
}
