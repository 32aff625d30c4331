#pragma once

#include "Synth.h"

#include <string_view>

// One function a sound. Its loudness is set afterwards.
struct Effect {
    std::string_view name;
    Samples (*make)();
};
using EffectList = std::span<const Effect>;

extern const EffectList INTERFACE_EFFECTS; // wood, brass and enamel under the hand
extern const EffectList TRIMMER_EFFECTS;   // wood, brass, glass
extern const EffectList SNUFFER_EFFECTS;   // breath, soot, dull iron
extern const EffectList SPACE_EFFECTS;     // blasts, hits, wind and light
extern const EffectList ENGINE_EFFECTS;
