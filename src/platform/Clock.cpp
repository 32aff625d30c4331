#include "platform/Clock.h"

#include <cerrno>
#include <cmath>
#include <ctime>

namespace system_time {

std::uint64_t Read(clockid_t clock)
{
    timespec now;
    clock_gettime(clock, &now);
    return static_cast<std::uint64_t>(now.tv_sec) * Clock::COUNTS_PER_SECOND + static_cast<std::uint64_t>(now.tv_nsec);
}

std::uint64_t ToNanoseconds(double seconds)
{
    return seconds > 0 ? static_cast<std::uint64_t>(std::llround(seconds * 1e9)) : 0;
}

} // namespace system_time

SteppedTime::SteppedTime(double seconds, double timeOfDay)
    : now(system_time::ToNanoseconds(seconds)), dayAtZero(timeOfDay - seconds)
{}

void SteppedTime::Step(double seconds) { now += system_time::ToNanoseconds(seconds); }

double SteppedTime::TimeOfDay() { return dayAtZero + static_cast<double>(now) * 1e-9; }

std::uint64_t Clock::Counter() { return timeSource ? timeSource->Nanoseconds() : system_time::Read(CLOCK_MONOTONIC); }

double Clock::TimeOfDay()
{
    return timeSource ? timeSource->TimeOfDay() : static_cast<double>(system_time::Read(CLOCK_REALTIME)) * 1e-9;
}

void Clock::Sleep(double seconds)
{
    const std::uint64_t length = system_time::ToNanoseconds(seconds);
    if (timeSource)
        return timeSource->Sleep(length);
    const std::uint64_t end = Counter() + length;
    const timespec until{static_cast<time_t>(end / COUNTS_PER_SECOND), static_cast<long>(end % COUNTS_PER_SECOND)};
    while (clock_nanosleep(CLOCK_MONOTONIC, TIMER_ABSTIME, &until, nullptr) == EINTR) {
    }
}
