/*
 * Steps a script from wait to wait: each Tick counts, tests the current wait and resumes the part
 * only when it is over.
 */
#include "tests/stage/Part.h"

#include "platform/Clock.h"
#include "platform/Format.h"

#include <stdexcept>

bool Performance::IsDue() const
{
    const double rounding = 1e-6; // two clock readings of 0.1 s add up to a little less than 0.2 s
    const bool isTimeUp = Clock::Seconds() - since >= wait.seconds - rounding;
    if (wait.until) {
        if (wait.until())
            return true;
        if (isTimeUp)
            throw std::runtime_error(Format("waited %g seconds in vain", wait.seconds));
        return false;
    }
    // The kind of wait that was not asked for is 0 and thus already met.
    return ticks >= wait.ticks && isTimeUp;
}

bool Performance::Tick()
{
    if (!part)
        return false;
    ++ticks;
    if (!IsDue())
        return true;
    const auto next = part->Resume();
    if (!next) {
        part.reset();
        return false;
    }
    wait = *next;
    ticks = 0;
    since = Clock::Seconds();
    return true;
}

std::optional<Wait> Play::Resume()
{
    story.resume();
    // This must come before done(), since a story that threw is done too and would seem to have
    // ended well.
    if (story.promise().error)
        std::rethrow_exception(story.promise().error);
    if (story.done())
        return std::nullopt;
    return std::move(story.promise().wait);
}
