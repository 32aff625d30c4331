#pragma once

#include "engine/scene/NiNode.h"

// A billboard: turns its children to the camera for each draw. Each rotates about its own origin, so one with an offset
// keeps its position; its own rotation acts in the screen plane.
class NiBillboardNode : public NiNode {
    NI_CLASS(NiBillboardNode, NiNode)

    enum Mode : std::int32_t {
        ALWAYS_FACE_CAMERA, // z toward the camera's position, y as close to screen-up as that allows
        ROTATE_ABOUT_UP,    // y stays the node's own; about it z comes as near to the camera as it can
        RIGID_FACE_CAMERA   // x to the right of the screen, y upward, z toward the viewer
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
