/*
 * Points and moves the camera, and copies poses between it and the selected object. The work rests
 * on the camera's stack of modes: chasing and targeting replace the mode on top, while direct
 * moves first put a plain mode there. The neighbour commands change the editor's selection as
 * well, so later commands act on the object they moved to.
 */
#include "screens/editor/PlacementEditor.h"

#include "world/cameras/CameraObjectClass.h"
#include "world/cameras/ChaseCameraMode.h"
#include "world/cameras/TargetCameraMode.h"
#include "world/objects/ObjectClass.h"

static bool IsCameraFree(CameraObjectClass& camera)
{
    // Compares the exact type, since a cast to CameraMode would also accept the chase and target
    // modes. A camera without a mode does not count as free, so EnsureFreeCamera gives it one.
    const CameraMode* mode = camera.GetCurrentCameraMode();
    return mode && mode->GetObjType() == CT_CAMERA_MODE;
}

// In place of the top mode. A mode that is pushed flies to its ideal position anew, even if it was current already.
static void ReplaceCameraMode(CameraObjectClass& camera, CameraMode& mode)
{
    // Takes off the plain mode that EnsureFreeCamera may have laid on top, then the mode beneath
    // it. A stack of chase and plain thus becomes just the new mode; with a single pop the old
    // chase would stay buried and the stack would grow.
    if (IsCameraFree(camera))
        camera.PopCameraMode();
    camera.PopCameraMode();
    camera.PushCameraMode(&mode);
}

void PlacementEditor::EnsureFreeCamera()
{
    CameraObjectClass* camera = GetCamera();
    if (!camera || IsCameraFree(*camera))
        return;
    camera->PushCameraMode(new CameraMode(camera));
    camera->StopPath(); // it may still be on its way to where the last mode wanted it
    camera->StopRotationSweep();
}

void PlacementEditor::ChangeCameraSpeed(bool faster)
{
    // Both limits are powers of two, as is the starting speed of 8. Nine halvings reach 1/64
    // exactly and 17 doublings reach the top, so a step inside the range can be undone by its
    // opposite.
    constexpr float slowest = 1.0f / 64, fastest = 1 << 20;
    cameraSpeed = std::clamp(faster ? cameraSpeed * 2 : cameraSpeed / 2, slowest, fastest);
}

void PlacementEditor::ChaseSelected()
{
    if (!GetCamera() || !GetSelected())
        return;
    auto* chase = Cast<ChaseCameraMode>(GetCamera()->GetNamedCameraMode("Chase")); // which runs a script
    // The script may have removed the camera, so it is looked up again.
    if (!chase || !GetCamera())
        return;
    chase->SetAttrIDObject("Target", GetSelected());
    ReplaceCameraMode(*GetCamera(), *chase);
}

void PlacementEditor::ChaseNeighbour(bool next)
{
    SelectNeighbour(next);
    ChaseSelected();
}

// The object from whose side the camera looks; null unless it chases or targets.
static ObjectClass* FindWatchedObject(CameraObjectClass* camera)
{
    CameraMode* mode = camera ? camera->GetCurrentCameraMode() : nullptr;
    if (Cast<TargetCameraMode>(mode))
        return mode->GetAttrIDObject("Source");
    return Cast<ChaseCameraMode>(mode) ? mode->GetAttrIDObject("Target") : nullptr;
}

void PlacementEditor::TargetNeighbour(bool next)
{
    const ObjRef<ObjectClass> source = FindWatchedObject(GetCamera());
    if (!source)
        return;
    SelectNeighbour(next);
    // An object cannot be targeted from itself, so the source is stepped over: if the next one is
    // source A, the step after it may give B. If that is A again, the command gives up below.
    if (GetSelected() == source)
        SelectNeighbour(next);
    if (!GetSelected() || GetSelected() == source)
        return;
    auto* target = Cast<TargetCameraMode>(GetCamera()->GetNamedCameraMode("Target"));
    if (!target || !GetCamera())
        return;
    target->SetAttrIDObject("Source", source);
    target->SetAttrIDObject("Target", GetSelected());
    ReplaceCameraMode(*GetCamera(), *target);
}

static void CopyPose(const BaseObjectClass* from, BaseObjectClass* to)
{
    if (!from || !to)
        return;
    to->SetTranslate(from->GetTranslate());
    to->AlignToVectors(from->GetWorldForward(), from->GetWorldUp());
    to->UpdateNodeOnly();
}

void PlacementEditor::MoveObjectToCamera()
{
    // Only with a selection, so that the command does not break off a chase when there is nothing
    // to move.
    if (GetSelected())
        EnsureFreeCamera();
    CopyPose(GetCamera(), GetSelected());
}

void PlacementEditor::MoveCameraToObject()
{
    if (GetSelected())
        EnsureFreeCamera();
    CopyPose(GetSelected(), GetCamera());
}

void PlacementEditor::ShowOverheadView()
{
    constexpr float height = 750, seconds = 1;
    EnsureFreeCamera();
    CameraObjectClass* camera = GetCamera();
    if (!camera)
        return;
    const NiPoint3 position = camera->GetWorldLocation();
    // Looking straight down leaves Z useless as the up direction, so Y points up on the screen. A
    // camera at (10, 20, 5) turns and rises to (10, 20, 750) in the same second.
    camera->LookToward(-NiPoint3::UNIT_Z, NiPoint3::UNIT_Y, seconds);
    camera->MoveTo({position.x, position.y, height}, seconds);
}
