/*
 * Interrupts the game thread at fixed intervals once a frame has outlasted its allowance, and
 * keeps the call stacks of the worst frame. The signal handler only stores raw addresses in a
 * fixed array; EndFrame copies them if the frame is the slowest so far, and names are looked up
 * only when the description is asked for. Handler and class share the static samples, counters and
 * timer, so one sampler at a time can work. BeginFrame and EndFrame belong in pairs on the thread
 * that constructed the sampler.
 */
#include "bench/FrameSampler.h"

#include "platform/Format.h"
#include "platform/files/Path.h"

#include <algorithm>
#include <array>
#include <backtrace.h>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <cxxabi.h>
#include <execinfo.h>
#include <map>
#include <unistd.h>

namespace frame_sampler {

// Half a millisecond, which makes 2,000 samples a second.
constexpr long INTERVAL = 500'000; // nanoseconds
constexpr int DEEPEST = 100;
constexpr int HANDLER_CALLS = 2; // the innermost ones of each stack: the handler, and the system's call of it

struct Sample {
    std::array<void*, DEEPEST> addresses;
    int depth;
};

// The handler writes here, so it must not allocate.
static std::array<Sample, 2000> samples;
// Volatile, because the handler changes it in the middle of other code on the same thread.
static volatile std::sig_atomic_t sampleCount = 0;
static volatile std::int64_t ownTime = 0; // nanoseconds
static timer_t timer;

static std::int64_t GetThreadTime()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return time.tv_sec * 1'000'000'000 + time.tv_nsec;
}

static void TakeSample(int)
{
    // The array holds one second of samples at this interval; whatever a longer frame does after
    // that is not recorded.
    if (sampleCount >= static_cast<int>(samples.size()))
        return;
    const std::int64_t start = GetThreadTime();
    Sample& sample = samples[static_cast<std::size_t>(sampleCount)];
    sample.depth = backtrace(sample.addresses.data(), DEEPEST);
    // Raised only after the sample is filled in, so the count covers finished samples only.
    sampleCount = sampleCount + 1;
    // Adds up the thread time spent in here, which EndFrame takes off the frame again.
    ownTime = ownTime + GetThreadTime() - start;
}

static void SetTimer(double seconds)
{
    itimerspec times{};
    times.it_value.tv_sec = static_cast<time_t>(seconds);
    // Splits off the fraction: 1.25 s becomes 1 s and 250,000,000 ns. With 0 both parts are zero,
    // which stops the timer.
    times.it_value.tv_nsec = static_cast<long>((seconds - static_cast<double>(times.it_value.tv_sec)) * 1e9);
    times.it_interval.tv_nsec = seconds > 0 ? INTERVAL : 0;
    timer_settime(timer, 0, &times, nullptr);
}

// Without its arguments; empty if it is unknown.
static std::string FindFunction(std::uintptr_t returnAddress)
{
    // Created once and kept, so that the debug information need not be loaded for each address.
    static backtrace_state* const symbols = backtrace_create_state(nullptr, 0, nullptr, nullptr);
    std::string name;
    const auto note = [](void* data, std::uintptr_t, const char*, int, const char* function) {
        if (function)
            *static_cast<std::string*>(data) = function; // the last one is not inlined
        return 0;
    };
    // A return address points behind the call, perhaps already into the next line or function. One
    // byte less lies within the call itself.
    backtrace_pcinfo(symbols, returnAddress - 1, note, [](void*, const char*, int) {}, &name);
    // Yields null for a name that is not mangled, such as that of a C function, which then stays
    // as it is. The result comes from malloc, hence free.
    if (char* const plain = abi::__cxa_demangle(name.c_str(), nullptr, nullptr, nullptr)) {
        name = plain;
        std::free(plain);
    }
    return name.substr(0, name.find('('));
}

using Path = std::vector<std::string>; // the functions on a stack, outermost first

// Where the calls part, each branch is described that takes a tenth of the time or more, by its innermost functions.
static std::string DescribeCalls(std::vector<Path> paths, std::size_t depth, std::size_t all)
{
    // Groups the stacks by their function at this depth; those that end earlier drop out. Each
    // group is then described one level further in.
    std::map<std::string, std::vector<Path>> branches;
    for (Path& path : paths)
        if (path.size() > depth) {
            // Copied out first, because the path that holds the name is moved away in the next
            // line.
            std::string name = path[depth];
            branches[std::move(name)].push_back(std::move(path));
        }

    std::string text;
    for (auto& [name, branch] : branches) {
        // The share is taken of all samples, not of the parent branch: of 200, a branch of 20
        // stays and one of 19 goes.
        if (10 * branch.size() < all)
            continue;
        const std::size_t count = branch.size();
        const Path first = branch.front();
        std::string inner = DescribeCalls(std::move(branch), depth + 1, all);
        // Nothing further in reaches a tenth, so this function is the one to name. With 30 of 200
        // samples it reads "15 % Caller > Function".
        if (inner.empty())
            inner = Format("%zu %% ", 100 * count / all) + (depth > 0 ? first[depth - 1] + " > " : "") + name;
        text += (text.empty() ? "" : ", ") + inner;
    }
    return text;
}

} // namespace frame_sampler

using namespace frame_sampler;

FrameSampler::FrameSampler()
{
    void* first[1];
    backtrace(first, 1); // loads a library, which the handler must not do
    struct sigaction action{};
    action.sa_handler = TakeSample;
    // Lets many interrupted system calls resume, where they would otherwise fail with EINTR in the
    // game's code.
    action.sa_flags = SA_RESTART;
    sigaction(SIGPROF, &action, nullptr);
    sigevent target{};
    target.sigev_notify = SIGEV_THREAD_ID;
    target.sigev_signo = SIGPROF;
    // The signal goes to the constructing thread, so the handler sees that thread's stack and
    // clock.
    target._sigev_un._tid = gettid();
    timer_create(CLOCK_MONOTONIC, &target, &timer);
}

FrameSampler::~FrameSampler() { timer_delete(timer); }

void FrameSampler::BeginFrame(double allowedSeconds)
{
    sampleCount = 0;
    ownTime = 0;
    // An allowance of 0 leaves the timer off, so such a frame is timed but not sampled.
    SetTimer(allowedSeconds);
}

double FrameSampler::EndFrame(double seconds)
{
    // Stopped first, so that the handler does not add samples while they are being read.
    SetTimer(0);
    seconds -= 1e-9 * static_cast<double>(ownTime);
    if (seconds <= worstTime)
        return seconds;
    worstTime = seconds;
    worst.clear();
    for (int i = 0; i < sampleCount; ++i) {
        const Sample& sample = samples[static_cast<std::size_t>(i)];
        Stack& stack = worst.emplace_back();
        // The handler stored the innermost call first, so this reads backwards and stops short of
        // its own two entries: a depth of 12 gives 10 addresses.
        for (int level = sample.depth - 1; level >= HANDLER_CALLS; --level)
            stack.push_back(reinterpret_cast<std::uintptr_t>(sample.addresses[static_cast<std::size_t>(level)]));
    }
    return seconds;
}

std::string FrameSampler::DescribeWorstFrame() const
{
    std::map<std::uintptr_t, std::string> names;
    std::vector<Path> paths;
    for (const Stack& stack : worst) {
        Path& path = paths.emplace_back();
        for (const std::uintptr_t address : stack) {
            // Each address is looked up once, as the same ones recur in many stacks. An unknown
            // one keeps its empty name and is left out.
            const auto [found, isNew] = names.try_emplace(address);
            if (isNew)
                found->second = FindFunction(address);
            // One that calls itself counts once.
            if (!found->second.empty() && std::ranges::find(path, found->second) == path.end())
                path.push_back(found->second);
        }
    }
    const std::string text = DescribeCalls(std::move(paths), 0, worst.size());
    return text.empty() ? "too short to tell" : text;
}
