#include "bench/WholeProgram.h"

#include "app/campaign/Game.h"
#include "app/campaign/Mission.h"
#include "platform/Format.h"
#include "platform/audio/AudioDevice.h"
#include "platform/files/Path.h"

static constexpr const char* IN_OWN_PROCESS = "WHOLE_PROGRAM_BENCHMARK";

void PlayIntoFirstRound(VeldanApp& app)
{
    Game::Create("Lamplight.Lamplight");
    while (!Mission::GetCurrent() || !Mission::GetCurrent()->AreAssetsLoaded())
        app.RunPass();
    app.RunPass();
}

[[noreturn]] static void MeasureAndExit(Seconds (*measure)(VeldanApp&), bool hasWindow)
{
    AudioDevice::SetSilent(true);
    StartOptions options;
    options.hasWindow = hasWindow;
    options.fullScreen = false;
    VeldanApp app(options);
    if (const Seconds seconds = app.Initialize() ? measure(app) : std::nullopt)
        std::printf("seconds %.9f\n", *seconds);
    std::fflush(nullptr);
    std::_Exit(0);
}

void WholeProgram(benchmark::State& state, const char* name, Seconds (*measure)(VeldanApp&), bool hasWindow)
{
    if (std::getenv(IN_OWN_PROCESS))
        MeasureAndExit(measure, hasWindow);
    const std::string command =
        Format("%s=1 SDL_VIDEODRIVER=offscreen '%s' --benchmark_filter=WholeProgram/%s 2>/dev/null", IN_OWN_PROCESS,
               ExecutablePath().c_str(), name);
    double seconds = 0;
    for (auto _ : state) {
        std::FILE* const output = popen(command.c_str(), "r");
        for (char line[200]; std::fgets(line, sizeof line, output);)
            std::sscanf(line, "seconds %lf", &seconds);
        pclose(output);
        state.SetIterationTime(seconds);
    }
    Require(state, seconds > 0, "the work was not done");
}
