/*
 * Declares an action that owns a clone of its phoneme, so the one passed in need not outlive the
 * constructor. It plays a single part itself and leaves several to a sequence.
 */
#pragma once

#include "framework/actions/RKTimedAction.h"
#include "framework/faces/RKPhonemeGenerator.h"
#include "framework/objects/SavedPointer.h"

// Shows one phoneme on a face.
class RKPhonemeAction : public RKTimedAction {
    RK_CLASS(RKPhonemeAction, RKTimedAction, CT_RK_PHONEME_ACTION, Creatable{})
    explicit RKPhonemeAction(std::int32_t id = 0) : RKTimedAction(id) {}
    static constexpr float AS_LONG_AS_ITS_PARTS = -1;
    // The default duration is a marker, replaced by that of the cloned phoneme.
    RKPhonemeAction(RKPhonemeGenerator* generator_, const RKPhoneme& phoneme_, float duration_ = AS_LONG_AS_ITS_PARTS);

    void Play() override;
    bool IsTargeting(const NiObject* object) const override { return generator == object; }

    void Fields(Record& record) override;

private:
    void PlayParts();

    SavedPointer<RKPhonemeGenerator> generator;
    RKPhoneme phoneme;
};
