#include "bench/FrameMeter.h"
#include "bench/WholeProgram.h"

#include "app/campaign/Game.h"
#include "platform/Random.h"
#include "script/PyEmbed.h"
#include "tests/stage/Stage.h"
#include "tests/stage/StageBindings.h"

#include <Python.h>

#include <functional>
#include <malloc.h>

namespace campaign_bench {

// The scenario "playthrough" wins the campaign, and follows each change of the missions. What it yields is explained in
// tests/stage/Story.h. Here it keeps no log and saves no games.
constexpr const char* PLAYER = R"(
import App
import loadspacehelper
import story

class Spectator:
    def __init__(self, stage):
        self.stage = stage

    def __getattr__(self, name):
        return getattr(self.stage, name)

    def Log(self, *values):
        pass

    def SaveGame(self, name):
        return 1

def Frames(stage, frames_per_second):
    for wait in story.win(Spectator(stage)):
        if isinstance(wait, tuple):
            while not wait[0]():
                yield
        else:
            yield from range(round(wait * frames_per_second) if isinstance(wait, float) else wait)

# Luck must not decide how a fight ends, or how long it takes.
LONGEST_FIGHT = 20.0    # seconds
victory = 0.0           # the game time at which the enemy is beaten at the latest

def HelpPlayer():
    global victory
    ship, now = story.Player(), App.g_kVeldanModule.GetGameTime()
    if ship:
        ship.SetInvincible(1)
        for subsystem in loadspacehelper.AllSubsystems(ship.GetSubsystems()):
            if subsystem.IsDisabled():      # an invincible wreck would neither win nor lose
                subsystem.SetConditionPercentage(1.0)
    enemy = ship and story.IsInBattle() and App.ShipClass_Cast(ship.GetTarget())
    if not enemy or enemy.IsDying():
        victory = now + LONGEST_FIGHT
    elif now > victory:
        enemy.DestroySystem(enemy.GetHull())

def PlayFrame(frames):
    HelpPlayer()
    return next(frames, 'over') != 'over'
)";

// Scripts cannot import from outside the game folder, so the program does it for them, as the scenario runner does.
static bool ImportStory()
{
    PyEmbed_RunString("import sys; sys.path += ['../tests/stage', '../tests/scenarios/playthrough']");
    return PyImport_ImportModule("story");
}

// `runFrame` moves the game's time on, too.
static bool WinCampaign(const ScriptRef& stage, int framesPerSecond, const std::function<void()>& runFrame)
{
    const int mostFrames = 30 * 60 * framesPerSecond;
    Random::Seed(1);
    const auto frames = PyEmbed_CallFunction<ScriptRef>("__main__", "Frames", stage, framesPerSecond);
    for (int frame = 0; frame < mostFrames; ++frame) {
        const std::optional<bool> isPlaying = PyEmbed_CallFunction<bool>("__main__", "PlayFrame", frames);
        if (!isPlaying || !*isPlaying)
            return isPlaying.has_value();
        runFrame();
    }
    return false;
}

// Freed blocks that the allocator keeps for later do not count.
static double GetMemoryInUse()
{
    malloc_trim(0);
    return static_cast<double>(Stage::GetMemory());
}

// The memory after the fifth campaign as a multiple of that after the first. The time is that of one campaign.
static Seconds FiveCampaigns(VeldanApp& app)
{
    constexpr int framesPerSecond = 16;
    static SteppedTime clock(Clock::Seconds());
    Clock::SetSource(&clock);
    app.RunPass();
    Stage stage({}, "", 1.0 / framesPerSecond, false); // for its keyboard and mouse
    const auto win = [&, player = NewPlayer(stage)] {
        return WinCampaign(player, framesPerSecond, [&] { clock.Step(1.0 / framesPerSecond), app.RunPass(); });
    };
    if (!ImportStory() || !PyEmbed_RunString(PLAYER) || !win())
        return std::nullopt;
    const double memoryAfterFirst = GetMemoryInUse(), start = GetSecondsSinceLaunch();
    constexpr int more = 4;
    for (int campaign = 0; campaign < more; ++campaign)
        if (!win())
            return std::nullopt;
    ReportCounter("memory_growth", GetMemoryInUse() / memoryAfterFirst);
    return (GetSecondsSinceLaunch() - start) / more;
}
WHOLE_PROGRAM_BENCHMARK(FiveCampaigns, false, benchmark::kSecond);

// The mean processor time of the game thread, from the first picture of the first mission on. The hitches are what a
// player notices.
static Seconds FrameOfCampaign(VeldanApp& app)
{
    app.RunPass();
    static FrameMeter meter(app);
    Stage stage({}, "", 1.0 / FrameMeter::FRAMES_PER_SECOND, true);
    bool hasBegun = false;
    const auto runFrame = [&hasBegun] {
        meter.RunFrame();
        if (!hasBegun && Game::GetCurrentPlayer()) {
            hasBegun = true;
            meter.Reset();
        }
    };
    if (!ImportStory() || !PyEmbed_RunString(PLAYER) ||
        !WinCampaign(NewPlayer(stage), FrameMeter::FRAMES_PER_SECOND, runFrame))
        return std::nullopt;
    meter.Report();
    return meter.GetMean();
}
WHOLE_PROGRAM_BENCHMARK(FrameOfCampaign, true, benchmark::kMillisecond);

} // namespace campaign_bench
