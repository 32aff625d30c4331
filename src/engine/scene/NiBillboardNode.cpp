/*
 * Turns the children of a node toward the camera just before they are drawn. `PreDisplay` finds
 * each child's place from the node's world and the child's local transform, then swaps in the
 * rotation from `FaceCamera`. The local transforms stay as they were, so each draw starts afresh
 * and turns do not add up.
 */
#include "engine/scene/NiBillboardNode.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiCamera.h"

bool NiBillboardNode::PreDisplay(NiCamera& camera)
{
    for (const NiPointer<NiAVObject>& child : GetChildren()) {
        if (!child)
            continue;
        NiTransform place = GetWorld() * child->GetLocal();
        place.rotation = FaceCamera(camera, place.translation) * child->GetRotation();
        child->PlaceInWorld(place);
    }
    return NiNode::PreDisplay(camera);
}

// The world rotation that turns the front (+z) to the camera. In degenerate cases (the camera is at the origin or on
// the axis) it is aligned with the screen.
NiMatrix3 NiBillboardNode::FaceCamera(const NiCamera& camera, const NiPoint3& from) const
{
    const NiPoint3 toCamera = camera.GetWorldLocation() - from;
    if (mode == ROTATE_ABOUT_UP) {
        const NiPoint3 up = GetWorld().rotation.GetCol(1);
        // With up (0, 1, 0) and the camera at offset (3, 4, 0), right is (0, 0, -1) and the front
        // (1, 0, 0): the height drops out.
        const NiPoint3 right = up.Cross(toCamera).Unitized();
        if (right != NiPoint3::ZERO)
            return {right, up, right.Cross(up)};
    }
    if (mode == ALWAYS_FACE_CAMERA) {
        const NiPoint3 out = toCamera.Unitized(), right = camera.GetWorldUp().Cross(out).Unitized();
        if (right != NiPoint3::ZERO)
            return {right, out.Cross(right), out};
    }
    return {camera.GetWorldRight(), camera.GetWorldUp(), -camera.GetWorldDirection()};
}

NI_CREATE_CLONE(NiBillboardNode)

void NiBillboardNode::CopyMembers(const NiBillboardNode& original, NiCloneMap& copies)
{
    NiNode::CopyMembers(original, copies);
    mode = original.mode;
}

void NiBillboardNode::Fields(NiStream& stream)
{
    NiNode::Fields(stream);
    stream.Range(mode, ALWAYS_FACE_CAMERA, RIGID_FACE_CAMERA);
}
