#pragma once

#include "engine/images/NiImage.h"

// An off-screen render target that can also be used as a texture, top row first like any image. It samples as opaque.
// When the renderer is recreated its content is lost; its GPU memory is allocated again at the next use.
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
