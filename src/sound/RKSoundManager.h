#pragma once

#include "framework/containers/HashMap.h"
#include "framework/events/RKEventHandlerObject.h"
#include "sound/RKSound.h"

#include <cstdint>
#include <set>
#include <string>
#include <vector>

// The sound manager: the table of sounds that scripts know by name, and the slots in which their copies play.
//
// A copy's gain is its own volume times the master volume and those of its categories: effects, voices, the interface.
// While somebody speaks, everything but voices is ducked.
//
// There are 32 slots unless the configuration says otherwise. When all are taken, the slot of a copy with lower
// priority is stolen. IDs of copies are never reused.
//
// Without a configuration (the script module SoundConfig) or a device all operations do nothing.
class RKSoundManager : public RKEventHandlerObject {
    RK_CLASS(RKSoundManager, RKEventHandlerObject, CT_SOUND_MANAGER, Creatable{}, OwnHandlers{})
    explicit RKSoundManager(std::int32_t id = 0);

    bool Initialize();
    void Shutdown();
    bool Reload(bool keepSounds); // reopens the device with what the configuration says now

    void Update(bool updateSounds = true); // once a frame, after the drawing
    void PauseAllSounds();                 // effects and voices; music plays on
    void UnpauseAllSounds();
    bool AreAllPaused() const { return areAllPaused; }

    // Switched off, everything ends with the next update.
    void SetEnabled(bool on) { isEnabled = on; }
    bool IsEnabled() const { return isStarted && isEnabled; }

    // -- Volumes: 0 to 1 ----------------------------------------------------------------------------------------------
    void SetMasterVolume(float volume) { SetVolume(masterVolume, volume); }
    void SetSFXVolume(float volume) { SetVolume(sfxVolume, volume); }
    void SetVoiceVolume(float volume) { SetVolume(voiceVolume, volume); }
    void SetInterfaceVolume(float volume) { SetVolume(interfaceVolume, volume); }
    float GetMasterVolume() const { return masterVolume; }
    float GetSFXVolume() const { return sfxVolume; }
    float GetVoiceVolume() const { return voiceVolume; }
    float GetInterfaceVolume() const { return interfaceVolume; }
    void SetSFXEnabled(bool on); // with them the interface
    void SetVoiceEnabled(bool on);
    bool IsSFXEnabled() const { return isSFXEnabled; }
    bool IsVoiceEnabled() const { return isVoiceEnabled; }
    void SetSFXAdjustmentMinimum(float level); // how far the others are lowered while somebody speaks
    float GetHeardVolume(const SoundSettings& sound) const;

    bool SetUnitsPerMeter(float units);
    float GetUnitsPerMeter() const;

    // -- Sounds by name -----------------------------------------------------------------------------------------------
    RKSound* GetSound(const char* name);       // null when there is none
    RKSound* GetSoundToPlay(const char* name); // the debug output names a missing sound, once
    std::int32_t PlaySound(const char* name);
    bool StopSound(const char* name); // all its copies
    bool StopAllSounds();
    bool StopAllSoundsInGroup(const char* group); // null: those without a group
    bool DeleteSound(const char* name);
    void DeleteAllSounds();
    void DeleteAllSoundsInGroup(const char* group);

    // -- Copies that play ---------------------------------------------------------------------------------------------
    RKSound* GetPlayingSound(std::int32_t id); // null when it has ended
    RKSound* GetPlayingSoundByName(const char* name);
    bool StopPlayingSound(std::int32_t id);
    void SetMaxSoundsAtOnce(std::int32_t count); // ends what plays
    std::int32_t GetMaxSoundsAtOnce() const { return static_cast<std::int32_t>(slots.size()); }

    void Fields(Record& record) override;
    void RebuildPlayingSlots(); // after a load: what played goes on
    void ForgetPlayingSlots();  // before a load, and after one that failed

    static ClassHandlers Handlers();

private:
    friend class RKSound;
    static constexpr int NO_SLOT = -1;
    static constexpr std::int32_t MOST_SLOTS = 1024;

    struct Slot {
        NiPointer<RKSound> sound; // null: free
        bool isMarked = false;    // its ID counted from the present base has been given out
    };
    struct Reserve {
        std::int32_t count; // -1: as many as there may be
        std::string provider;
    };

    bool ReadConfiguration();
    bool OpenDevice();
    void CloseDevice();
    void HandleDeleteSoundEvent(RKEvent* event);

    void SetVolume(float& volume, float value);
    void ApplyVolumes();
    void Duck(bool isSpeaking);

    // For sounds.
    void EnterSound(RKSound& sound);
    std::int32_t AllocatePlayingSlot(float priority); // an ID; 0 if no slot can be stolen
    void AssignPlayingSlot(RKSound& copy, std::int32_t id);
    void ReleasePlayingSlot(RKSound& copy);
    unsigned TakeReservedHandle(); // 0 when none is left
    void ReturnReservedHandle(unsigned handle);

    int SlotOf(std::int32_t id) const;
    int ChooseSlot(float priority) const;
    template <class Match> void StopMatching(Match match);
    template <class Match> void DeleteMatching(Match match);
    void PutIntoSlots(const std::vector<Slot>& playing);
    void SaveSounds(Record& record);
    void LoadSounds(Record& record);
    static void SaveSound(Record& record, RKSound& sound);
    NiPointer<RKSound> LoadPlayingCopy(Record& record);
    RKSound* FindOriginal(const std::string& name, const std::string& fileName);

    bool isStarted = false, isEnabled = false;
    bool areAllPaused = false;
    float masterVolume = 1, sfxVolume = 1, voiceVolume = 1, interfaceVolume = 1;
    bool isSFXEnabled = true, isVoiceEnabled = true;
    float sfxAdjustment = 1, sfxAdjustmentMinimum = 0.8f;

    HashMap<std::string, NiPointer<RKSound>> sounds;
    std::vector<NiPointer<RKSound>> replaced; // their names belong to others now; they go with their group
    std::set<std::string> missingSounds;      // the debug output has named them
    std::vector<Slot> slots;
    std::uint32_t idBase = 0;                // the ID of slot 0 is one more
    std::vector<NiPointer<RKSound>> stopped; // until the next update: a copy may end itself

    std::int32_t configuredMaximum = 0;
    std::vector<Reserve> reserves;
    std::vector<unsigned> freeHandles, usedHandles; // voices reserved for positional sounds
};

extern RKSoundManager& g_kSoundManager;
