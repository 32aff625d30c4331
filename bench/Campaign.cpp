#include "bench/WholeProgram.h"

#include "platform/Random.h"
#include "platform/input/Keyboard.h"
#include "script/PyEmbed.h"

#include <Python.h>

#include <fstream>

namespace campaign_bench {

// The captain of the scenario "playthrough" plays. He presses keys, and yields seconds to wait or a number of frames.
constexpr const char* PLAYER = R"(
import App
from captain import Captain

class Keys(list):
    def Key(self, key, down):
        self.append(key if down else -key)

def Play():
    from MainMenu import mainmenu
    global wins
    mainmenu.NewGame()
    while not App.Game_GetCurrentPlayer():
        yield 1
    captain = Captain(keys)
    while App.Game_GetCurrentGame():
        import MissionLib
        for goal in MissionLib.GetGoals()[:1]:
            yield from captain.Pursue(goal)
            wins += goal == 'BeaconRelit'
        del MissionLib
        yield 1
    yield 1.0

def Frames():
    for wait in Play():
        yield from range(round(wait * 16) if isinstance(wait, float) else wait)

def Step():
    global key, isOver
    isOver = int(next(frames, None) is None)
    key = keys.pop(0) if keys else 0

keys, wins = Keys(), 0
)";

// Scripts cannot import from outside the game folder, so the program does it for them, as the scenario runner does.
bool ImportCaptain()
{
    PyEmbed_RunString("import sys; sys.path += ['../tests/stage', '../tests/scenarios/playthrough']");
    return PyImport_ImportModule("captain");
}

int ReadScriptValue(const char* name) { return PyEmbed_GetModuleValue<std::int32_t>("__main__", name).value_or(0); }

bool WinCampaign(VeldanApp& app, SteppedTime& clock)
{
    constexpr int framesPerSecond = 16, mostFrames = 30 * 60 * framesPerSecond;
    Random::Seed(1);
    PyEmbed_RunString("frames, wins = Frames(), 0");
    for (int frame = 0; frame < mostFrames && PyEmbed_CallFunction("__main__", "Step"); ++frame) {
        if (ReadScriptValue("isOver"))
            return ReadScriptValue("wins") == 1;
        if (const int key = ReadScriptValue("key"))
            Keyboard::Get().Push({static_cast<std::uint8_t>(std::abs(key)), key > 0});
        clock.Step(1.0 / framesPerSecond);
        app.RunPass();
    }
    return false;
}

double CountResidentPages()
{
    double mapped = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> mapped >> resident;
    return resident;
}

// The memory after the fifth campaign as a multiple of that after the first. The time is that of one campaign.
Seconds FiveCampaigns(VeldanApp& app)
{
    static SteppedTime clock(Clock::Seconds());
    Clock::SetSource(&clock);
    app.RunPass();
    if (!ImportCaptain() || !PyEmbed_RunString(PLAYER) || !WinCampaign(app, clock))
        return std::nullopt;
    const double pagesAfterFirst = CountResidentPages(), start = GetSecondsSinceLaunch();
    constexpr int more = 4;
    for (int campaign = 0; campaign < more; ++campaign)
        if (!WinCampaign(app, clock))
            return std::nullopt;
    ReportCounter("memory_growth", CountResidentPages() / pagesAfterFirst);
    return (GetSecondsSinceLaunch() - start) / more;
}
WHOLE_PROGRAM_BENCHMARK(FiveCampaigns, false, benchmark::kSecond);

} // namespace campaign_bench
