#pragma once

#include "framework/containers/HashMap.h"
#include "framework/events/RKEventHandlerObject.h"
#include "sound/RKMusicFadeEvent.h"

#include <string>
#include <vector>

class RKSound;

// The music player: one piece at a time. A change waits for the end of the current phrase and then cross-fades over a
// whole phrase. A fanfare interrupts the piece, which afterwards resumes from where it was when the fanfare was
// requested.
//
// Until a change begins it can be changed again: the last request wins. Changes wait in game time, so none begins
// during a pause.
class RKMusic : public RKEventHandlerObject {
    RK_CLASS(RKMusic, RKEventHandlerObject, CT_MUSIC, Creatable{}, OwnHandlers{})
    using RKEventHandlerObject::RKEventHandlerObject;

    // A phrase of 0 seconds: changes are cuts. Below 0: the old piece goes at once, in two seconds.
    bool LoadMusic(const char* fileName, const char* piece, float phrase = 0);
    bool UnloadMusic(const char* piece = nullptr); // null: all

    // False when it is not loaded; the old piece goes all the same.
    bool StartMusic(const char* piece, bool looping = true);
    void StopMusic(); // at once, and no change that waits begins
    void PlayFanfare(const char* piece);

    void SetEnabled(bool on);
    bool IsEnabled() const { return isEnabled; }
    void SetVolume(float newVolume);
    float GetVolume() const { return volume; }

    void Update(); // once a frame
    void Forget(); // before a load

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    using Fade = RKMusicFadeEvent::Fade;
    struct Change {
        float due;      // game time
        float duration; // seconds
    };
    struct RunningFade {
        std::int32_t id = 0; // of the copy that plays
        float duration = 0, left = 0;
        float start = 1, target = 1;
    };

    RKSound* GetCurrentSound() const;
    const Fade* FindComingPiece() const;        // the fade-in that waits for its time; null when there is none
    OptionalText GetWantedPiece() const;        // what plays once the fanfare and all waiting changes are over
    float GetLevel(const RKSound& sound) const; // without the music volume
    Change GetNextChange(const RKSound& sound, float otherwise) const;
    void Schedule(float due, const Fade& fade);
    void CancelChanges();
    void BeginFade(const Fade& fade);
    std::int32_t StartPiece(const Fade& fade);
    void EndFanfare();
    void StopPieces(const char* except = nullptr);

    void HandleFadeEvent(RKEvent* event);
    void MusicDone(RKEvent* event);

    OptionalText current;
    std::int32_t currentID = 0;
    float volume = 1;
    float lastTime = 0; // game time of the update before
    bool isEnabled = true;
    std::vector<RunningFade> fades;
    HashMap<std::string, float> phrases;           // of the pieces, in seconds
    std::vector<ObjRef<RKMusicFadeEvent>> changes; // that wait on timers

    bool isFanfare = false;
    OptionalText fanfare;
    Fade resumed; // what comes after the fanfare
};

extern RKMusic& g_kMusicManager;
