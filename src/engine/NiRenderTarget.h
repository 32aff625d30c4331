#pragma once

#include "engine/NiImage.h"

// A picture that can be drawn into and then be the image of a texture property, its first row on top like any image's.
// It reads as opaque. When the renderer is made anew its content is gone; its memory comes back at the next use.
class NiRenderTarget : public NiObject {
    NI_CLASS(NiRenderTarget, NiObject)

    NiRenderTarget(int width, int height) : texture(new NiImage(width, height, false)) {}

    int GetWidth() const { return texture->GetWidth(); }
    int GetHeight() const { return texture->GetHeight(); }
    NiImage* GetTexture() const { return texture; }

private:
    NiPointer<NiImage> texture;
};
