#pragma once

#include "framework/actions/RKAction.h"
#include "framework/texts/OptionalText.h"

enum CharacterAnimationType : std::int32_t {
    CAT_BREATHE, // also idle animations
    CAT_INTERRUPTABLE,
    CAT_NON_INTERRUPTABLE,
    CAT_TURN,
    CAT_TURN_BACK,
    CAT_GLANCE,
    CAT_GLANCE_BACK,
    CHARACTER_ANIMATION_TYPES,
};

// An entry of a character's animation queue. It outlives its action: one that was skipped or completed while it waited
// stays in the queue and is passed over when it comes up.
struct CharacterAnimation {
    ObjRef<RKAction> action;
    CharacterAnimationType type = CAT_BREATHE;
    std::int32_t flags = 0; // set on the character when it starts
    OptionalText target;    // of a turn or glance

    bool IsInterruptable() const;

    // What becomes of this entry and of one that is queued after it.
    enum class Conflict { END_OLD, END_BOTH, DROP_NEW, WAIT };
    Conflict Meet(const CharacterAnimation& newer, bool isPlaying) const;

    void Fields(Record& record);
};
