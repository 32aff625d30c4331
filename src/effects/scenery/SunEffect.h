#pragma once

#include "engine/scene/NiNode.h"

// The visible body of a sun: an opaque core, a crown of flames and two additive shells, each turning slowly about an
// axis of its own. It has no halo; the glare around a sun is its LensFlare.
struct SunEffect {
    // The base texture is a file; the shells show it where it has alpha. The flare texture names a texture animation.
    // Null picks the default, and a part whose texture is missing is left out. The bound is the outer shell.
    static NiPointer<NiNode> Create(const char* baseTexture, const char* flareTexture, float outerRadius,
                                    float coreRadius);
};
