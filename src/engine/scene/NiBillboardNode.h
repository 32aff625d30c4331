#pragma once

#include "engine/scene/NiNode.h"

// Turns its children to the camera, anew for each draw. Each turns about its own origin, so one that stands beside the
// node's origin keeps its place; its own rotation turns it within the picture.
class NiBillboardNode : public NiNode {
    NI_CLASS(NiBillboardNode, NiNode)

    enum Mode : std::int32_t {
        ALWAYS_FACE_CAMERA, // z toward the camera's place, y as upward in the picture as that allows
        ROTATE_ABOUT_UP,    // y stays the node's own; about it z comes as near to the camera as it can
        RIGID_FACE_CAMERA   // x to the right of the picture, y upward, z toward the viewer
    };
    explicit NiBillboardNode(Mode mode_ = ALWAYS_FACE_CAMERA) : mode(mode_) {}

    Mode GetMode() const { return mode; }
    void SetMode(Mode mode_) { mode = mode_; }

    bool PreDisplay(NiCamera& camera) override;

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    void CopyMembers(const NiBillboardNode& original, NiCloneMap& copies);

private:
    NiMatrix3 FaceCamera(const NiCamera& camera, const NiPoint3& from) const;

    Mode mode;
};
