/*
 * Counts time in whole nanoseconds, from the source that is set or else from the system's
 * monotonic clock. Seconds are converted once, on the way in.
 */
#include "platform/Clock.h"

#include <cerrno>
#include <cmath>
#include <ctime>

namespace system_time {

static std::uint64_t Read()
{
    timespec now;
    clock_gettime(CLOCK_MONOTONIC, &now);
    return static_cast<std::uint64_t>(now.tv_sec) * Clock::COUNTS_PER_SECOND + static_cast<std::uint64_t>(now.tv_nsec);
}

static std::uint64_t ToNanoseconds(double seconds)
{
    // 1.5 becomes 1500000000; negative numbers and NaN become 0, as the result is unsigned.
    return seconds > 0 ? static_cast<std::uint64_t>(std::llround(seconds * 1e9)) : 0;
}

} // namespace system_time

SteppedTime::SteppedTime(double seconds) : now(system_time::ToNanoseconds(seconds)) {}

void SteppedTime::Step(double seconds) { now += system_time::ToNanoseconds(seconds); }

std::uint64_t Clock::Counter() { return timeSource ? timeSource->Nanoseconds() : system_time::Read(); }

void Clock::Sleep(double seconds)
{
    const std::uint64_t length = system_time::ToNanoseconds(seconds);
    if (timeSource)
        return timeSource->Sleep(length);
    // The end is a fixed point in time, so a sleep that a signal breaks off can be resumed without
    // growing longer.
    const std::uint64_t end = Counter() + length;
    const timespec until{static_cast<time_t>(end / COUNTS_PER_SECOND), static_cast<long>(end % COUNTS_PER_SECOND)};
    while (clock_nanosleep(CLOCK_MONOTONIC, TIMER_ABSTIME, &until, nullptr) == EINTR) {
    }
}
