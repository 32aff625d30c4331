/*
 * Measures named sections of code and collects the samples in one table, from which the raw file
 * and the summary are made. Start puts a timing on the running list and hands out its handle; Stop
 * looks the handle up, adds a sample to the section and takes the timing off the list. Every
 * sample carries the frame number from the shared game clock. The enabled flag guards starting and
 * stopping, so its order relative to those calls matters when profiling is switched.
 */
#include "framework/RKProfilingInfo.h"

#include "framework/GameClock.h"
#include "framework/containers/HashMap.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/files/File.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace profiling {

struct Sample {
    std::int32_t frame;
    float milliseconds;
};
using Section = std::vector<Sample>;

struct Timing {
    std::int32_t handle;
    std::int32_t frame;
    std::uint64_t start;
    // Points into the table of sections, so the entry must stay in place while the timing runs.
    Section* section;
};

// Its iteration order is the order in the file.
static HashMap<std::string, Section, 307> sections;
static std::vector<Timing> running; // the newest last, which is most often the first to stop
static std::int32_t lastHandle = 0;
static std::int32_t total = 0; // the handle of the whole time

} // namespace profiling

void RKProfilingInfo::EnableProfiling()
{
    if (isEnabled)
        return;
    // Must be set before StartTiming, which returns 0 while profiling is off. The check above
    // keeps a second call from replacing the handle of the total.
    isEnabled = true;
    profiling::total = StartTiming("Total profiling time");
}

void RKProfilingInfo::DisableProfiling()
{
    // Has to come before the flag is cleared, since StopTiming does nothing while profiling is
    // off.
    StopTiming(profiling::total);
    isEnabled = false;
}

void RKProfilingInfo::Terminate()
{
    isEnabled = false;
    profiling::running.clear(); // so a timing that stops later finds nothing
    profiling::sections.Clear();
}

std::int32_t RKProfilingInfo::Start(const char* name)
{
    using namespace profiling;
    Section& section = sections[std::string_view(name ? name : "")];
    // After INT32_MAX the handles begin again at 1, because 0 stands for "no timing" in
    // StopTiming.
    lastHandle = lastHandle == INT32_MAX ? 1 : lastHandle + 1;
    running.push_back({lastHandle, gameClock.frame, Clock::Counter(), &section});
    return lastHandle;
}

void RKProfilingInfo::Stop(std::int32_t handle)
{
    using namespace profiling;
    // Read first, so that the search below is not counted in the measurement.
    const std::uint64_t now = Clock::Counter();
    const auto found =
        std::find_if(running.rbegin(), running.rend(), [=](const Timing& one) { return one.handle == handle; });
    if (found == running.rend())
        return;
    // The counter is in nanoseconds: a difference of 1250000 gives 1.25 ms. The sample belongs to
    // the frame in which the timing began, even if it ends in a later one.
    found->section->push_back({found->frame, static_cast<float>(static_cast<double>(now - found->start) * 1e-6)});
    // The base of a reverse iterator lies one element behind the one it shows, hence the step
    // before the conversion. For the newest timing, base() alone would be end(), which cannot be
    // erased.
    running.erase(std::next(found).base());
}

void RKProfilingInfo::SetTimingData(const char* name, float value)
{
    if (isEnabled)
        profiling::sections[std::string_view(name ? name : "")].push_back({gameClock.frame, value});
}

bool RKProfilingInfo::SaveRawData(const char* fileName)
{
    const std::string_view name = fileName ? fileName : "";
    // The test looks at the whole string, so an existing file given with a folder in front is
    // refused too. A file that does not exist yet may have any name but an empty one.
    if (FileExists(name) && !(name.starts_with("RawTiming") && name.ends_with(".txt")))
        return false;
    std::string text;
    for (const auto& [section, samples] : profiling::sections) {
        text += section + " - ";
        for (const profiling::Sample& sample : samples)
            text += Format("%d:%f ", sample.frame, static_cast<double>(sample.milliseconds));
        text += "\n";
    }
    return !name.empty() && ReplaceFile(name, text);
}

std::string RKProfilingInfo::GetSummary()
{
    std::vector<std::pair<double, std::string>> lines; // by the whole time of their sections
    for (const auto& [section, samples] : profiling::sections) {
        // Start creates the section, so one whose first timing has not stopped has no samples; its
        // mean would divide by zero.
        if (samples.empty())
            continue;
        double sum = 0, longest = 0;
        for (const profiling::Sample& sample : samples) {
            sum += static_cast<double>(sample.milliseconds);
            longest = std::max(longest, static_cast<double>(sample.milliseconds));
        }
        lines.emplace_back(sum, section + Format(": %zu times, mean %.3f ms, longest %.3f ms\n", samples.size(),
                                                 sum / static_cast<double>(samples.size()), longest));
    }
    // Pairs compare by their sum first, so the smallest total leads. Samples of 2 and 4 ms give
    // sum 6, mean 3 and longest 4, and the line is placed by the 6.
    std::ranges::sort(lines);
    std::string text;
    for (const auto& [time, line] : lines)
        text += line;
    return text;
}
