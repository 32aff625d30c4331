#pragma once

#include "engine/math/NiColor.h"
#include "engine/scene/NiLight.h"
#include "engine/scene/NiNode.h"

// A torpedo in flight: a core that faces the camera, a pulsing glow behind it, thin flares that flicker around it, and
// a light for what it passes. The whole spins about its +y axis. It animates itself.
class TorpedoGraphic : public NiNode {
    NI_CLASS(TorpedoGraphic, NiNode)

    // The arguments are those of the script function. Speeds are in radians per second, the glow's size pulses between
    // minimum and maximum, and a flare shows for `flareLife` seconds. The flares use the core's texture.
    TorpedoGraphic(const char* coreTexture, const NiColorA& coreColor, float coreSize, float spinSpeed,
                   const char* glowTexture, const NiColorA& glowColor, float pulseSpeed, float pulseMinimum,
                   float pulseMaximum, const char* unusedTexture, const NiColorA& flareColor, int flareCount,
                   float flareWidth, float flareLife);

    NiPointLight* GetLight() const { return NiDynamicCast<NiPointLight>(GetChildAt(0)); }
};
