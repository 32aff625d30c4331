#pragma once

#include "effects/particles/KeyTrack.h"
#include "engine/animation/NiTimeController.h"

class NiNode;

// How an effect looks over time. Controllers may share it.
class EffectControllerData : public NiObject {
    NI_CLASS(EffectControllerData, NiObject)

    KeyTrack<NiColor> colors;
    KeyTrack<float> alphas, sizes;
};

// Base class of particle and flare effects: a controller that creates a shape, its target, and drives it for a limited
// time. Set everything up, then call `CreateTarget` and `AttachEffect`, and play it with an EffectAction.
//
// As with any controller, the target owns it and not the other way round: `CreateTarget` returns the only reference to
// the new shape.
class EffectController : public NiTimeController {
    NI_CLASS(EffectController, NiTimeController)

    // How much geometry effects may use. It is an option of the player.
    enum Level : std::int32_t { LOWEST, LOW, MEDIUM, HIGH, HIGHEST };
    static std::int32_t GetEffectLevel() { return effectLevel; }
    static void SetEffectLevel(std::int32_t level) { effectLevel = level; }

private:
    static inline std::int32_t effectLevel = HIGH;
};
