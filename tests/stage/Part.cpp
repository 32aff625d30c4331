#include "Part.h"

#include "platform/Format.h"

#include <stdexcept>

bool Performance::IsDue(double now) const
{
    if (wait.until) {
        if (wait.until())
            return true;
        if (now - since >= wait.seconds)
            throw std::runtime_error(Format("waited %g seconds in vain", wait.seconds));
        return false;
    }
    const double rounding = 1e-6; // two clock readings of 0.1 s add up to a little less than 0.2 s
    return ticks >= wait.ticks && now - since >= wait.seconds - rounding;
}

bool Performance::Tick(double now)
{
    if (!part)
        return false;
    ++ticks;
    if (!IsDue(now))
        return true;
    const auto next = part->Resume();
    if (!next) {
        part.reset();
        return false;
    }
    wait = *next;
    ticks = 0;
    since = now;
    return true;
}

std::optional<Wait> Play::Resume()
{
    story.resume();
    if (story.promise().error)
        std::rethrow_exception(story.promise().error);
    if (story.done())
        return std::nullopt;
    return std::move(story.promise().wait);
}
