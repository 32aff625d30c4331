#include "bridge/crew/CharacterAnimation.h"

#include "framework/objects/Record.h"

bool CharacterAnimation::IsInterruptable() const
{
    return type == CAT_BREATHE || type == CAT_INTERRUPTABLE || type == CAT_GLANCE || type == CAT_GLANCE_BACK;
}

CharacterAnimation::Conflict CharacterAnimation::Meet(const CharacterAnimation& newer, bool isPlaying) const
{
    using enum Conflict;
    // clang-format off
    static constexpr Conflict rules[CHARACTER_ANIMATION_TYPES][CHARACTER_ANIMATION_TYPES] = {
        // New: breathe  interr.   non-int. turn     back      glance   away           Old:
        {DROP_NEW,       END_OLD,  END_OLD, END_OLD, END_OLD,  END_OLD, END_OLD},   // breathe
        {WAIT,           DROP_NEW, END_OLD, END_OLD, WAIT,     WAIT,    WAIT},      // interruptable
        {WAIT,           WAIT,     WAIT,    WAIT,    WAIT,     WAIT,    WAIT},      // non-interruptable
        {WAIT,           WAIT,     WAIT,    WAIT,    END_BOTH, WAIT,    WAIT},      // turn
        {WAIT,           WAIT,     WAIT,    WAIT,    WAIT,     WAIT,    WAIT},      // turn back
        {WAIT,           WAIT,     END_OLD, END_OLD, END_OLD,  WAIT,    END_BOTH},  // glance
        {WAIT,           WAIT,     END_OLD, END_OLD, END_OLD,  WAIT,    WAIT},      // glance away
    };
    // clang-format on
    const auto isKnown = [](CharacterAnimationType t) { return t >= CAT_BREATHE && t < CHARACTER_ANIMATION_TYPES; };
    if (!isKnown(type) || !isKnown(newer.type)) // scripts may invent types
        return type == CAT_BREATHE ? END_OLD : WAIT;

    // A motion and its return cancel each other only if they have the same target and the first has not begun.
    const Conflict rule = rules[type][newer.type];
    const bool cancel = !isPlaying && target && newer.target && *target == *newer.target;
    return rule == END_BOTH && !cancel ? WAIT : rule;
}

void CharacterAnimation::Fields(Record& record)
{
    record.Ref(action);
    record.Values(type, flags);
    record.TextOrNull(target);
}
