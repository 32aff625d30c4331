#pragma once

#include "engine/objects/NiObject.h"

class NiCamera;
class NiRenderer;

// The picture of everything that glows, drawn before a set's own picture and laid over it afterwards. The effects' room
// makes it.
class GlowImage : public NiObject {
    NI_CLASS(GlowImage, NiObject)

    virtual void Prepare() = 0;
    virtual void BeginGlowImage() = 0;
    // Once a depth pass; `clear` empties the image first, else only its depths.
    virtual void RenderGlowObjects(NiCamera& camera, bool clear) = 0;
    virtual void EndGlowImage() = 0;
    virtual void Composite() = 0; // onto the frame, within the viewport of the camera that the frame was begun for

    // Null when the card cannot do it, or while nobody makes such images.
    static inline NiPointer<GlowImage> (*create)(NiRenderer& renderer) = [](NiRenderer&) {
        return NiPointer<GlowImage>();
    };
};
