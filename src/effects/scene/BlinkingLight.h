#pragma once

#include "engine/animation/NiKey.h"
#include "engine/math/NiColor.h"
#include "engine/scene/NiBillboardNode.h"

// A glowing square of side `radius` that faces the camera. Its alpha loops through the keys, at `frequency` key seconds
// per second of scene time, so equal sprites stay in step.
NiPointer<NiBillboardNode> CreateFadingSprite(const NiPoint3& position, const NiColor& color, float radius,
                                              float frequency, std::vector<NiFloatKey> alphaKeys,
                                              const char* textureName);

// A running light. One cycle lasts duration / period^2 seconds: the light fades in over its first tenth and out over
// its last.
NiPointer<NiBillboardNode> CreateBlinkingLight(const NiPoint3& position, const NiColor& color, float radius,
                                               float period, float duration, const char* textureName);
