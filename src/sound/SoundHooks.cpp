#include "sound/SoundHooks.h"

#include "app/VeldanApp.h"
#include "framework/actions/ActionSounds.h"
#include "sound/RKSoundManager.h"
#include "world/sets/SetSounds.h"

namespace {

NiNode* NodeAt(NiAVObject* object)
{
    NiNode* node = NiDynamicCast<NiNode>(object);
    return node || !object ? node : object->GetParent();
}

class SoundsOfActions : public ActionSounds {
public:
    bool Has(const char* name) const override { return g_kSoundManager.GetSound(name); }

    std::int32_t Play(const Request& request, RKEvent* endEvent) override
    {
        RKSound* sound = g_kSoundManager.GetSound(request.name);
        if (!sound)
            return 0;
        if (RKSoundRegion* region = RKSoundRegion::GetRegion(request.region))
            region->AddSound(sound);
        sound->SetVolume(request.volume);
        sound->SetLooping(request.isLooping);
        sound->SetVoice(request.isVoice);
        if (request.priority)
            sound->SetPriority(*request.priority);
        if (request.node)
            sound->AttachToNode(NodeAt(request.node));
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

class SoundsOfSets : public SetSounds {
public:
    void OpenRegion(const char* set) override { new RKSoundRegion(set); } // known by its name
    void CloseRegion(const char* set) override
    {
        if (RKSoundRegion* region = RKSoundRegion::GetRegion(set)) {
            region->StopLoops();
            delete region;
        }
    }
    void SetFilter(const char* set, Filter filter) override
    {
        if (RKSoundRegion* region = RKSoundRegion::GetRegion(set))
            region->SetFilter(static_cast<RKSoundRegion::Filter>(filter));
    }
    void PlaceListener(const char* set, const NiPoint3& place, const NiPoint3& forward, const NiPoint3& up) override
    {
        if (RKSoundRegion* region = RKSoundRegion::GetRegion(set))
            region->SetSoundListenerPlacement(place, forward, up);
    }

    std::int32_t StartEngineSound(const EngineSound& engine) override
    {
        RKSound* sound = g_kSoundManager.GetSound(engine.sound);
        if (!sound)
            return 0;
        if (RKSoundRegion* region = RKSoundRegion::GetRegion(engine.set))
            region->AddSound(sound);
        sound->AttachToNode(NodeAt(engine.node));
        sound->SetLooping(true);
        sound->SetMinMaxDistance(engine.minimumDistance, engine.maximumDistance);
        return sound->Play();
    }
    void StopEngineSound(std::int32_t id) override { g_kSoundManager.StopPlayingSound(id); }
};

} // namespace

void SetSoundHooks(bool on)
{
    static SoundsOfActions actions;
    static SoundsOfSets sets;
    ActionSounds::Set(on ? &actions : nullptr);
    SetSounds::Set(on ? &sets : nullptr);
    VeldanApp::hooks.pauseSounds =
        on ? [](bool pause) { pause ? g_kSoundManager.PauseAllSounds() : g_kSoundManager.UnpauseAllSounds(); } : [](bool) {};
}
