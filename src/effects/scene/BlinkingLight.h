#pragma once

#include "engine/animation/NiKey.h"
#include "engine/math/NiColor.h"
#include "engine/scene/NiBillboardNode.h"

// A glowing square of side `radius` that faces the camera. Its alpha loops through the keys, which are timed in seconds
// of scene time. So equal sprites stay in step.
NiPointer<NiBillboardNode> CreateFadingSprite(const NiPoint3& position, const NiColor& color, float radius,
                                              std::vector<NiFloatKey> alphaKeys, const char* textureName);

// A running light. Every `period` seconds it flashes for `duration` seconds, at most until the next flash: it fades in
// over the first tenth of that time and out over the last.
NiPointer<NiBillboardNode> CreateBlinkingLight(const NiPoint3& position, const NiColor& color, float radius,
                                               float period, float duration, const char* textureName);
