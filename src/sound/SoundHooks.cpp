/*
 * Carries out the framework's sound actions through the sound manager. Play sets up the sound
 * found by name and starts a copy, whose ID the other calls take. An ID whose copy no longer plays
 * finds nothing, and those calls then do nothing.
 */
#include "sound/SoundHooks.h"

#include "framework/actions/ActionSounds.h"
#include "sound/RKSoundManager.h"

static NiNode* NodeAt(NiAVObject* object)
{
    NiNode* node = NiDynamicCast<NiNode>(object);
    // An object that is not a node itself is replaced by its parent; null stays null.
    return node || !object ? node : object->GetParent();
}

namespace {

class SoundsOfActions : public ActionSounds {
public:
    bool Has(const char* name) const override { return g_kSoundManager.GetSoundToPlay(name); }

    std::int32_t Play(const Request& request, RKEvent* endEvent) override
    {
        RKSound* sound = g_kSoundManager.GetSoundToPlay(request.name);
        if (!sound)
            return 0;
        if (RKSoundRegion* region = RKSoundRegion::GetRegion(request.region))
            region->AddSound(sound);
        sound->SetVolume(request.volume);
        sound->SetLooping(request.isLooping);
        sound->SetVoice(request.isVoice);
        // Without a priority in the request, the sound keeps the one it has.
        if (request.priority)
            sound->SetPriority(*request.priority);
        if (request.node)
            sound->AttachToNode(NodeAt(request.node));
        // Comes before StartCopy, so that the new copy is not among those stopped.
        if (request.stopOthers)
            g_kSoundManager.StopSound(request.name);
        return sound->StartCopy(endEvent, request.restart);
    }

    void Seek(std::int32_t id, float seconds) override
    {
        if (RKSound* sound = g_kSoundManager.GetPlayingSound(id))
            sound->SetPlayPositionSeconds(seconds);
    }
    void Stop(std::int32_t id) override { g_kSoundManager.StopPlayingSound(id); }
    void DropEndEvent(std::int32_t id) override
    {
        if (RKSound* sound = g_kSoundManager.GetPlayingSound(id))
            sound->SetEndEvent(nullptr);
    }
    bool IsPlaying(std::int32_t id) const override { return g_kSoundManager.GetPlayingSound(id); }
};

} // namespace

void SetSoundHooks(bool on)
{
    // Being static, the object outlives this call, as the framework keeps using its address.
    static SoundsOfActions actions;
    ActionSounds::Set(on ? &actions : nullptr);
}
