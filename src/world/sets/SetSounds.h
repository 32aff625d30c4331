#pragma once

#include "sound/RKSoundRegion.h"

#include <cstdint>

class NiNode;

// Each set has a sound region that bears its name. Without that region these functions do nothing.
namespace SetSounds {

void OpenRegion(const char* set);
void CloseRegion(const char* set); // stops its loops
void SetFilter(const char* set, RKSoundRegion::Filter filter);
void PlaceListener(const char* set, const NiPoint3& position, const NiPoint3& forward, const NiPoint3& up);
// Plays a sound once. It follows the node.
void PlayAtNode(const char* set, const char* sound, NiNode* node);

struct EngineSound {
    const char* set;
    const char* sound;
    NiNode* node; // the sound follows it
    float minimumDistance, maximumDistance;
};
// Returns the ID of the playing loop, or 0 if there is no such sound.
std::int32_t StartEngineSound(const EngineSound& engine);

} // namespace SetSounds
