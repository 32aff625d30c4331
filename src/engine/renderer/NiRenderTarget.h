#pragma once

#include "engine/images/NiImage.h"

// A picture that can be drawn into and then be the image of a texture property, its first row on top like any image's.
// It reads as opaque. When the renderer is made anew its content is gone; its memory comes back at the next use.
class NiRenderTarget : public NiObject {
    NI_CLASS(NiRenderTarget, NiObject)

    NiRenderTarget(int width, int height, int bitsAChannel_ = 16)
        : texture(new NiImage(width, height, false)), bitsAChannel(bitsAChannel_)
    {}

    int GetWidth() const { return texture->GetWidth(); }
    int GetHeight() const { return texture->GetHeight(); }
    int GetBitsAChannel() const { return bitsAChannel; } // 8 or 16
    NiImage* GetTexture() const { return texture; }

    std::unique_ptr<NiRendererData> rendererData;

private:
    NiPointer<NiImage> texture;
    int bitsAChannel;
};
