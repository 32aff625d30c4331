/*
 * Finds a set's sound region by its name at the time of a call, so no pointer to a region is kept
 * here. SetManager opens the region when a set is added and closes it when the set leaves;
 * filters, the listener and sounds reach it in between.
 */
#include "world/sets/SetSounds.h"

#include "sound/RKSoundManager.h"

namespace SetSounds {

void OpenRegion(const char* set) { new RKSoundRegion(set); } // it registers itself by name

void CloseRegion(const char* set)
{
    if (RKSoundRegion* region = RKSoundRegion::GetRegion(set)) {
        // The loops are stopped while the region still exists to do it.
        region->StopLoops();
        delete region;
    }
}

void SetFilter(const char* set, RKSoundRegion::Filter filter)
{
    if (RKSoundRegion* region = RKSoundRegion::GetRegion(set))
        region->SetFilter(filter);
}

void PlaceListener(const char* set, const NiPoint3& position, const NiPoint3& forward, const NiPoint3& up)
{
    if (RKSoundRegion* region = RKSoundRegion::GetRegion(set))
        region->SetSoundListenerPlacement(position, forward, up);
}

void PlayAtNode(const char* set, const char* name, NiNode* node)
{
    RKSoundRegion* region = RKSoundRegion::GetRegion(set);
    RKSound* sound = g_kSoundManager.GetSoundToPlay(name);
    if (!region || !sound)
        return;
    sound->AttachToNode(node);
    region->AddSound(sound);
    sound->Play();
}

std::int32_t StartEngineSound(const EngineSound& engine)
{
    RKSound* sound = g_kSoundManager.GetSoundToPlay(engine.sound);
    if (!sound)
        return 0;
    if (RKSoundRegion* region = RKSoundRegion::GetRegion(engine.set))
        region->AddSound(sound);
    sound->AttachToNode(engine.node);
    sound->SetLooping(true);
    sound->SetMinMaxDistance(engine.minimumDistance, engine.maximumDistance);
    // The caller needs this handle to stop the loop. SetClass does not record a 0, so it tries
    // that ship again at its next update.
    return sound->Play();
}

} // namespace SetSounds
