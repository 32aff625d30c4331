#pragma once

#include "engine/scene/NiNode.h"
#include "framework/events/RKEvent.h"
#include "framework/objects/SavedPointer.h"
#include "framework/texts/OptionalText.h"
#include "platform/audio/AudioSource.h"
#include "sound/RKSoundRegion.h"

#include <memory>
#include <vector>

class AudioClip;

// How a sound is played: what scripts set on it, and what each of its copies begins with.
struct SoundSettings {
    struct FadePoint {
        float time; // seconds of play position
        float volume;
    };

    OptionalText group;
    bool isSFX = true, isVoice = false, isInterface = false; // whose volumes apply; see RKSoundManager
    bool isLooping = false;
    bool isSingleShot = false; // the sound is deleted when a copy has ended
    float volume = 1, pitch = 1;
    float pitchVariation = 0; // how far copies differ from the pitch, as a fraction of it; loops never do
    float priority = 0.5f;    // from 1 on a copy's slot is never stolen
    float coneInnerAngle = 360, coneOuterAngle = 360, coneOuterVolume = 1; // degrees
    float minDistance = 50, maxDistance = 700;
    NiPoint3 front, up;
    std::vector<FadePoint> fadePoints; // by rising time

    void Fields(Record& record);
};

// A sound that scripts know by name. It is a template: each `Play` creates a playing copy, which has one of the sound
// manager's slots and an ID until it ends and sends its end event. Settings of the sound apply to later copies; to
// change a playing one, get it from the manager by its ID.
//
// A positional sound is attached to a scene node and is heard by its region's listener.
class RKSound : public NiObject {
    NI_CLASS(RKSound, NiObject)

    enum LoadFlag : std::int32_t { LS_3D = 1, LS_STREAMED = 2, LS_DELAY_LOADING = 4 };
    enum Status : std::int32_t { SS_PLAYING, SS_STOPPED, SS_UNLOADED, SS_UNKNOWN };

    // Enters itself in the sound manager's table, which owns it.
    RKSound(const char* fileName, const char* name, std::int32_t flags = LS_3D);
    ~RKSound() override;

    // The same, but a file that cannot be loaded gives null and leaves an older sound of that name alone.
    static RKSound* CreateIfReadable(const char* fileName, const char* name, std::int32_t flags);

    bool Load(); // a file that failed is not tried again until `Unload`
    void Unload();
    bool IsLoaded() const { return isLoaded; }

    // The ID of the copy that plays; 0 when there is none, and then the end event has been sent already.
    std::int32_t Play(bool restart = true) { return PlayAndNotify(nullptr, restart); }
    std::int32_t PlayAndNotify(RKEvent* endEvent, bool restart = true);
    // The same, but the end event is not sent if it returns 0.
    std::int32_t StartCopy(RKEvent* endEvent, bool restart);

    const char* GetSoundName() const { return name.c_str(); }
    const char* GetFileName() const { return fileName.c_str(); }
    bool Is3D() const { return is3D; }
    bool IsStreamed() const { return isStreamed; }
    Status GetStatus() const;
    std::int32_t GetPlayingID() const { return playingID; } // 0 for what does not play

    // -- For copies that play; others ignore them ---------------------------------------------------------------------
    bool Stop();
    bool Rewind();
    void Pause();
    void Unpause();
    bool IsPaused() const { return isPaused; }

    // -- Settings -----------------------------------------------------------------------------------------------------
    const SoundSettings& GetSettings() const { return settings; }
    void SetGroup(const char* group) { settings.group = group; }
    void SetSFX(bool on) { settings.isSFX = on; }
    void SetVoice(bool on) { settings.isVoice = on; }
    void SetInterface(bool on) { settings.isInterface = on; }
    void SetSingleShot(bool on) { settings.isSingleShot = on; }
    void SetPriority(float priority) { settings.priority = priority; }
    void SetLooping(bool on); // affects a stream at once, others when they are next played
    bool SetVolume(float volume);
    void ApplyVolume(); // after a change of the manager's volumes
    bool SetPitch(float pitch);
    void SetPitchVariation(float fraction) { settings.pitchVariation = fraction; }
    bool SetConeData(float innerAngle, float outerAngle, float outerVolume);
    bool SetMinMaxDistance(float minimum, float maximum);
    void AddFadePoint(float time, float volume);
    void ClearFadePoints() { settings.fadePoints.clear(); }

    // Sent once, when the sound ends or is stopped. Another one takes its place unsent.
    bool SetEndEvent(RKEvent* event);
    RKEvent* GetEndEvent() const { return endEvent; }

    // -- Position -----------------------------------------------------------------------------------------------------
    bool AttachToNode(NiNode* parent);
    bool DetachFromNode();
    NiNode* GetParentNode() const { return node->GetParent(); }
    void SetPosition(const NiPoint3& position); // a copy follows its node again with the next frame
    NiPoint3 GetPosition() const { return source ? heardPosition : node->GetTranslation(); }
    bool SetOrientation(const NiPoint3& front, const NiPoint3& up);

    // -- Time ---------------------------------------------------------------------------------------------------------
    bool SetPlayPositionSeconds(float seconds);
    float GetPlayPositionSeconds() const { return source ? source->GetTime() : startPosition; }
    bool SetPlayPosition(std::uint32_t frame);
    std::uint32_t GetPlayPosition() const { return source ? static_cast<std::uint32_t>(source->GetFrame()) : 0; }
    float GetDurationSeconds() const { return source ? source->GetDuration() : -1; }

    void Update(); // fades and position, once a frame

    const std::shared_ptr<AudioSource>& GetSource() const { return source; } // null for what does not play

    static std::int32_t GetNumAllocated() { return count; }
    static std::int32_t GetRoughMemoryUsage();

private:
    friend class RKSoundManager;
    friend class RKSoundRegion;

    struct Unlisted {}; // the manager does not know it by its name
    RKSound(Unlisted, std::string fileName, std::string name, std::int32_t flags);
    explicit RKSound(RKSound& original); // a copy to be played

    float ChooseCopyPitch();
    bool LoadFile();
    bool LoadSource();
    void DropSource();
    void ApplySettings();
    bool StartPlaying(bool restart);
    bool IsPlayingOrPaused() const { return isPaused || GetStatus() == SS_PLAYING; }
    void SetMuted(bool on);
    bool PausesWithGame() const { return settings.isSFX || settings.isVoice; }
    void RunFades();
    void PlaceSource();
    void CountMemory(bool on);
    void SavedFields(Record& record);

    static std::int32_t count, weighed;

    std::string fileName, name;
    SoundSettings settings;
    bool is3D, isStreamed;
    bool isCopy = false;
    bool isLoaded = false, hasLoadFailed = false;
    bool isMuted = false; // by its region
    bool isPaused = false;
    bool isWeighed = false;
    std::shared_ptr<const AudioClip> clip; // none for streams
    std::shared_ptr<AudioSource> source;   // of a copy
    unsigned handle = 0;                   // reserved by the manager
    std::int32_t playingID = 0;
    float startPosition = 0;     // seconds, until there is a source
    std::int32_t copiesMade = 0; // with a pitch of their own
    EventRef endEvent;
    ObjRef<RKSoundRegion> region;

    NiPointer<NiNode> node; // its place in the scene
    bool isAttached = false;
    SavedPointer<NiNode> storedParent; // from a saved game until the fix-up
    NiPoint3 heardPosition;            // relative to the listener: forward, up, right
};
