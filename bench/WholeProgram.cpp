#include "bench/WholeProgram.h"

#include "app/campaign/Game.h"
#include "app/campaign/Mission.h"
#include "platform/Format.h"
#include "platform/audio/AudioDevice.h"
#include "tests/stage/StageBindings.h"

#include <chrono>
#include <csignal>
#include <sys/prctl.h>

// This environment variable tells a process that it is to measure, and when it was launched.
constexpr const char* LAUNCH_TIME = "WHOLE_PROGRAM_BENCHMARK";

static double ReadSystemClock()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

double GetSecondsSinceLaunch() { return ReadSystemClock() - std::atof(std::getenv(LAUNCH_TIME)); }

void ReportCounter(const char* name, double value) { std::printf("counter %s %.9f\n", name, value); }
void ReportRemark(const std::string& remark) { std::printf("remark %s\n", remark.c_str()); }

void PlayIntoFirstRound(VeldanApp& app)
{
    Game::Create("Lamplight.Lamplight");
    while (!Mission::GetCurrent() || !Mission::GetCurrent()->AreAssetsLoaded())
        app.RunPass();
    app.RunPass();
}

[[noreturn]] static void MeasureAndExit(Seconds (*measure)(VeldanApp&), bool hasWindow)
{
    prctl(PR_SET_PDEATHSIG, SIGKILL); // or it would play on in the folder of the next run
    AudioDevice::SetSilent(true);
    StartOptions options;
    options.hasWindow = hasWindow;
    options.fullScreen = false;
    VeldanApp app(options);
    AddStageBindings(); // for benchmarks in which a player plays
    if (const Seconds seconds = app.Initialize() ? measure(app) : std::nullopt)
        std::printf("seconds %.9f\n", *seconds);
    std::fflush(nullptr);
    std::_Exit(0);
}

namespace {

struct Figures {
    double seconds = 0; // 0 if the work was not done
    benchmark::UserCounters counters;
    std::string remark;
};

} // namespace

static Figures MeasureInNewProcess(const char* name)
{
    const std::string command = Format(
        "exec env %s=%f SDL_VIDEODRIVER=offscreen /proc/$PPID/exe --benchmark_filter=WholeProgram/%s 2>/dev/null",
        LAUNCH_TIME, ReadSystemClock(), name);
    Figures figures;
    std::FILE* const output = popen(command.c_str(), "r");
    for (char line[1000]; std::fgets(line, sizeof line, output);) {
        char counter[40];
        if (double value; std::sscanf(line, "counter %39s %lf", counter, &value) == 2)
            figures.counters[counter] = value;
        std::sscanf(line, "seconds %lf", &figures.seconds);
        if (char remark[sizeof line]; std::sscanf(line, "remark %[^\n]", remark) == 1)
            figures.remark = remark;
    }
    pclose(output);
    return figures;
}

// The worst frame is that of the smoothest of three runs. The program's own hitches come in each of them. Those of the
// machine do not: a kernel thread that scans the memory can cost a frame 20 ms.
static Figures MeasureSmoothest(const char* name)
{
    Figures smoothest = MeasureInNewProcess(name);
    for (int repeat = 0; repeat < 2 && smoothest.counters.contains("worst_time"); ++repeat) {
        Figures next = MeasureInNewProcess(name);
        if (next.seconds == 0)
            return next;
        if (next.counters["worst_time"] < smoothest.counters["worst_time"])
            smoothest = std::move(next);
    }
    return smoothest;
}

void WholeProgram(benchmark::State& state, const char* name, Seconds (*measure)(VeldanApp&), bool hasWindow)
{
    if (std::getenv(LAUNCH_TIME))
        MeasureAndExit(measure, hasWindow);
    Figures figures;
    for (auto _ : state) {
        figures = MeasureSmoothest(name);
        state.SetIterationTime(figures.seconds);
    }
    state.counters = figures.counters;
    state.SetLabel(figures.remark);
    Require(state, figures.seconds > 0, "the work was not done");
}
