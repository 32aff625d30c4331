#pragma once

#include "framework/actions/RKTimedAction.h"
#include "framework/events/SweptList.h"
#include "framework/faces/RKPhonemeGenerator.h"
#include "framework/objects/SavedPointer.h"

#include <vector>

// The lip sync of one spoken line: phonemes with their start times. It advances with the game's time steps, not by
// timers, so that it keeps up with the sound and stops during a pause.
class RKPhonemeSequence : public RKTimedAction {
    RK_CLASS(RKPhonemeSequence, RKTimedAction, CT_RK_PHONEME_SEQUENCE, Creatable{})
    explicit RKPhonemeSequence(std::int32_t id = 0) : RKTimedAction(id) {}
    explicit RKPhonemeSequence(RKPhonemeGenerator* generator_);
    ~RKPhonemeSequence() override;

    void AddEntry(std::int32_t key, float start, float length); // seconds from the start of the line

    void Play() override;
    void ResumeAfterLoad(float elapsedBefore) override;
    bool IsTargeting(const NiObject* object) const override { return generator == object; }

    static void UpdateAll(float step); // seconds of game time

    void Fields(Record& record) override;

private:
    struct Entry {
        std::int32_t key = 0;
        float start = 0, length = 0;
    };
    static constexpr float NOT_RUNNING = -1;

    void Update(float step);
    void PlayLast();
    void SetElapsed(float seconds);

    static SweptList<RKPhonemeSequence*> running;

    SavedPointer<RKPhonemeGenerator> generator;
    float elapsed = NOT_RUNNING;
    std::vector<Entry> entries; // those still to come
};
