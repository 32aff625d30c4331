#include "bench/Require.h"

#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/campaign/Game.h"
#include "app/campaign/Mission.h"
#include "app/saves/SaveSections.h"
#include "app/saves/SavedGameFile.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/audio/AudioDevice.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"
#include "script/PyEmbed.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SetManager.h"

#include <algorithm>
#include <optional>

// Saving and loading need the whole program, which can start only once in a process and not beside the fixtures of the
// other benchmarks. So each of these benchmarks runs the executable again, and that process measures and prints the
// time.

namespace {

constexpr const char* SAVE_FILE = "Saves/speed.sav";
constexpr const char* IN_OWN_PROCESS = "SAVES_BENCHMARK";

using Seconds = std::optional<double>; // nothing if the work was not done

template <class Work> Seconds Time(Work work)
{
    const double start = Clock::Seconds();
    return work() ? Seconds(Clock::Seconds() - start) : std::nullopt;
}

// The median of five runs.
template <class Run> Seconds Median(Run run)
{
    Seconds times[5];
    std::ranges::generate(times, run);
    std::ranges::sort(times);
    return times[0] ? times[2] : std::nullopt;
}

void PlayIntoFirstRound(VeldanApp& app)
{
    Game::Create("Lamplight.Lamplight");
    while (!Mission::GetCurrent() || !Mission::GetCurrent()->AreAssetsLoaded())
        app.RunPass();
    app.RunPass();
}

Seconds SaveFirstRound(VeldanApp& app)
{
    PlayIntoFirstRound(app);
    PyEmbed_RunString("import MissionLib; vars(MissionLib).update(('g_l%d' % i, [i, 'text']) for i in range(3000))");
    return Median([] { return Time([] { return SavedGameFile::Write(SAVE_FILE); }); });
}

// From the request to the end of the first frame, which the software renderer may draw.
Seconds LoadFirstRound(VeldanApp& app)
{
    PlayIntoFirstRound(app);
    SavedGameFile::Write(SAVE_FILE);
    return Median([&app] {
        const ObjRef<Mission> old = Mission::GetCurrent();
        g_kVeldanModule.SetLoadFromFileName(SAVE_FILE);
        return Time([&] { return app.RunPass() && !old && Mission::GetCurrent() && g_kSetManager.GetRenderedSet(); });
    });
}

Seconds Load40000Objects(VeldanApp& app)
{
    constexpr int count = 40000;
    g_kSetManager.DeleteAllSets();
    auto* const set = new SetClass;
    g_kSetManager.AddSet(set, "Crowd");
    for (int i = 0; i < count; ++i)
        set->AddObjectToSet(new ObjectClass, Format("Object %d", i).c_str());
    app.RunPass();
    SavedGameFile::Write(SAVE_FILE);
    return Median([] {
        SaveSections::Clear();
        return Time([] {
            const SavedGameFile::Contents file = SavedGameFile::Read(SAVE_FILE);
            if (!file.sections || !SaveSections::Load(*file.sections) || !SaveSections::FixUp())
                return false;
            g_kSetManager.PostLoad();
            return g_kSetManager.GetSet("Crowd")->GetObjects().GetCount() == count;
        });
    });
}

[[noreturn]] void MeasureAndExit(Seconds (*measure)(VeldanApp&), bool hasWindow)
{
    AudioDevice::SetSilent(true);
    StartOptions options;
    options.hasWindow = hasWindow;
    options.fullScreen = false;
    VeldanApp app(options);
    if (const Seconds seconds = app.Initialize() ? measure(app) : std::nullopt)
        std::printf("seconds %f\n", *seconds);
    DeleteFile(SAVE_FILE);
    std::fflush(nullptr);
    std::_Exit(0);
}

void SavedGame(benchmark::State& state, const char* name, Seconds (*measure)(VeldanApp&), bool hasWindow)
{
    if (std::getenv(IN_OWN_PROCESS))
        MeasureAndExit(measure, hasWindow);
    const std::string command =
        Format("%s=1 SDL_VIDEODRIVER=offscreen '%s' --benchmark_filter=SavedGame/%s 2>/dev/null", IN_OWN_PROCESS,
               ExecutablePath().c_str(), name);
    double seconds = 0;
    for (auto _ : state) {
        std::FILE* const output = popen(command.c_str(), "r");
        for (char line[200]; std::fgets(line, sizeof line, output);)
            std::sscanf(line, "seconds %lf", &seconds);
        pclose(output);
        state.SetIterationTime(seconds);
    }
    Require(state, seconds > 0, "the game was not saved or loaded");
}

#define SAVED_GAME_BENCHMARK(measure, hasWindow)                                                                       \
    BENCHMARK_CAPTURE(SavedGame, measure, #measure, measure, hasWindow)                                                \
        ->UseManualTime()                                                                                              \
        ->Iterations(1)                                                                                                \
        ->Unit(benchmark::kMillisecond)
SAVED_GAME_BENCHMARK(SaveFirstRound, false);
SAVED_GAME_BENCHMARK(LoadFirstRound, true);
SAVED_GAME_BENCHMARK(Load40000Objects, false);

} // namespace
