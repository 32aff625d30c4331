#pragma once

#include "engine/objects/NiObject.h"

// A head's texture into which images are written: mouth shapes, closed eyes. To show some: `Apply`, `SetImage` for
// each, `UpdateTarget`.
class FaceTexture : public NiObject {
    NI_CLASS(FaceTexture, NiObject)

    virtual void Apply() = 0;                    // back to the plain texture
    virtual void SetImage(const char* name) = 0; // nothing for an unknown name
    virtual void UpdateTarget() = 0;             // the changes become visible
};
