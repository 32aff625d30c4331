#pragma once

#include "engine/scene/NiAVObject.h"
#include "framework/ProgramConstants.h"
#include "framework/actions/RKAction.h"
#include "framework/objects/SavedPointer.h"
#include "framework/texts/OptionalText.h"

// Plays a sound of the sound manager and is over when that has ended. A sound that cannot play is over at once.
class RKSoundAction : public RKAction {
    RK_CLASS(RKSoundAction, RKAction, CT_RK_SOUND_ACTION, Creatable{})
    explicit RKSoundAction(std::int32_t id = 0) : RKAction(id) {}
    // Flags are RKSAF_*; the region is none for null. A loop cannot play on when the action has ended.
    explicit RKSoundAction(const char* name_, std::int32_t flags_ = RKSAF_DEFAULTS, const char* region_ = nullptr,
                           float volume_ = 1);

    void Play() override;
    void Restart(float elapsed) override;
    void Skip() override; // stops the sound, and ends with it before the queue of events is empty
    void Completed() override;
    void ReleaseCompletedEvents() override;
    void ResumeAfterLoad(float elapsed) override;

    void SetPriority(float newPriority);
    void SetNode(NiAVObject* newNode) { node = newNode; } // which the sound follows

    void Fields(Record& record) override;

private:
    bool Start();   // false when the action has ended
    void Silence(); // stops the sound without getting its end event

    OptionalText name, region;
    std::int32_t flags = RKSAF_DEFAULTS;
    float volume = 1;
    bool hasPriority = false;
    float priority = 0.5f;
    SavedPointer<NiAVObject> node;
    std::int32_t playing = 0;  // the sound manager's handle; 0: nothing plays
    bool endsWithSound = true; // the end of the sound is still reported
};
