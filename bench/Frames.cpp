/*
 * Times the whole program: the start, a change of display mode, a new game, drawn frames in two
 * views, and battles of three sizes. Each benchmark returns seconds, or nothing if a check shows
 * that the program did not do what was to be timed. The scripts run in one shared namespace, so
 * later ones use the names that earlier ones have set, and their order matters. Drawn frames are
 * measured in real time, while battles go through a FrameMeter that counts the game thread's
 * processor time.
 */
#include "bench/FrameMeter.h"
#include "bench/WholeProgram.h"

#include "app/campaign/Game.h"
#include "app/settings/GraphicsModeInfo.h"
#include "engine/renderer/NiRenderer.h"
#include "platform/Format.h"
#include "platform/Random.h"
#include "screens/GraphicsMenu.h"
#include "script/PyEmbed.h"
#include "world/sets/SetManager.h"

// What the player feels: the waits before a game, and whole frames of the real program.
namespace frame_bench {

// -- Starting ---------------------------------------------------------------------------------------------------------

static bool DrawsAFrame(VeldanApp& app)
{
    // The statistics are cleared before the pass, so draws from earlier frames cannot make this
    // one look successful. The wait at the end puts the finishing of the picture into the time of
    // whoever measures this.
    NiRenderer& renderer = *app.GetRenderer();
    renderer.statistics = {};
    app.RunPass();
    renderer.WaitForPreviousFrame();
    return renderer.statistics.draws > 0;
}

static bool IsMenuShown()
{
    // The assertion serves as the answer: if the menu is hidden, the script raises an exception
    // and the call reports failure.
    return PyEmbed_RunString("import App\n"
                             "assert App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_OPTIONS).IsVisible()");
}

static Seconds StartToMenu(VeldanApp& app)
{
    app.RunPass();
    // The clock is read only after a frame was drawn and the menu found visible, so the time
    // covers the launch up to that point.
    return DrawsAFrame(app) && IsMenuShown() ? Seconds(GetSecondsSinceLaunch()) : std::nullopt;
}
WHOLE_PROGRAM_BENCHMARK(StartToMenu, true, benchmark::kMillisecond);

// To a size that is new to the program, whose icons and fonts it has yet to read.
static Seconds ChangeDisplayMode(VeldanApp& app)
{
    // Draws once at the old size, so that work for the very first picture does not count towards
    // the change.
    DrawsAFrame(app);
    GraphicsModeInfo& mode = *GraphicsModeInfo::GetCurrentMode();
    mode.width = 1024, mode.height = 768;
    // Includes the first frame at the new size, and checks the width in case the old mode was
    // kept.
    return Time([&] { return GraphicsMenu::ChangeDisplayMode() && DrawsAFrame(app) && app.GetWidth() == 1024; });
}
WHOLE_PROGRAM_BENCHMARK(ChangeDisplayMode, true, benchmark::kMillisecond);

static Seconds NewGameToFirstMission(VeldanApp& app)
{
    app.RunPass();
    // The comma drops the result of the first call, so success depends on whether there is a
    // player afterwards.
    return Time([&app] { return PlayIntoFirstRound(app), Game::GetCurrentPlayer(); });
}
WHOLE_PROGRAM_BENCHMARK(NewGameToFirstMission, false, benchmark::kMillisecond);

static Seconds NewGameToFirstPicture(VeldanApp& app)
{
    DrawsAFrame(app);
    // Unlike the benchmark above, this one ends only when a frame of the new game has been drawn.
    return Time([&app] { return PlayIntoFirstRound(app), DrawsAFrame(app) && Game::GetCurrentPlayer(); });
}
WHOLE_PROGRAM_BENCHMARK(NewGameToFirstPicture, true, benchmark::kMillisecond);

// -- Frames of the first mission, drawn in software -------------------------------------------------------------------

constexpr const char* SKIP_OPENING = R"(
import App, Camera, MissionLib
MissionLib.StopScenes()
MissionLib.DeleteAllMissionTimers()
top = App.TopWindow_GetTopWindow()
top.AbortCutscene()
top.FadeIn(0.0)
)";

// The mean of real time, at 800 x 600 and without glow.
static Seconds DrawnFrame(VeldanApp& app, const char* chooseView, const char* setName)
{
    constexpr int warmUpFrames = 10, frames = 60;
    PlayIntoFirstRound(app);
    // This script also sets App and top, which the two scripts after it use, so it has to come
    // first.
    PyEmbed_RunString(SKIP_OPENING);
    PyEmbed_RunString("App.SetClass_SetGlowEnabled(0)");
    PyEmbed_RunString(chooseView);
    const auto draw = [&app, setName](int count) {
        for (int frame = 0; frame < count; ++frame)
            if (!DrawsAFrame(app))
                return false;
        // Checked once after the frames: if another set was on screen, the run fails instead of
        // giving the time of the wrong view.
        return g_kSetManager.GetRenderedSet() == g_kSetManager.GetSet(setName);
    };
    // Takes the costs of the first frames in this view out of the figure. Its result is not
    // needed, as the timed frames are checked in the same way.
    draw(warmUpFrames);
    const Seconds time = Time([&draw] { return draw(frames); });
    // The time is for all 60 frames together: 1.5 s would give 25 ms a frame.
    return time ? Seconds(*time / frames) : std::nullopt;
}

static Seconds DrawnFrameOnBridge(VeldanApp& app) { return DrawnFrame(app, "top.ForceBridgeVisible()", "bridge"); }
WHOLE_PROGRAM_BENCHMARK(DrawnFrameOnBridge, true, benchmark::kMillisecond);

static Seconds DrawnFrameOutside(VeldanApp& app) { return DrawnFrame(app, "top.ForceTacticalVisible()", "Oriswell1"); }
WHOLE_PROGRAM_BENCHMARK(DrawnFrameOutside, true, benchmark::kMillisecond);

// -- Frames of a battle -----------------------------------------------------------------------------------------------

// Two fleets face each other in the first mission's region, whose own ships are gone. The player lies behind one of
// them, with the whole fight in view, and fires into it. The hulls are weak, so that ships die within the measured
// time. All effects are on, whatever the player has chosen in the options.
constexpr const char* FLEETS = R"(
import math
from AI import Fighter
SPACING, GAP = 25.0, 100.0
top.ForceTacticalVisible()
App.SetClass_SetGlowEnabled(1)
player, mission = App.Game_GetCurrentPlayer(), MissionLib.GetMission()
region = player.GetContainingSet()
for ship in region.GetClassObjectList(App.CT_SHIP):
    if ship.GetObjID() != player.GetObjID():
        region.DeleteObjectFromSet(ship.GetName())
sides = mission.GetFriendlyGroup(), mission.GetEnemyGroup()
launched = deaths = 0
pieces = set()

def GetStation(slot):
    side, rank = slot % 2, slot // 2
    radius, angle = SPACING * math.sqrt(rank / 2), 2.4 * rank
    return (radius * math.cos(angle), GAP * side, 3000 + radius * math.sin(angle)), (0, 1 - 2 * side, 0)

def Launch(slot):
    global launched
    launched += 1
    ship = MissionLib.PlaceShip(region, ('Lampwright', 'Snuffer')[slot % 2], 'Ship %d' % launched, *GetStation(slot))
    ship.GetHull().SetConditionPercentage(0.12)
    ship.SetAlertLevel(ship.RED_ALERT)
    ship.SetAI(Fighter.CreateAI(ship, sides[1 - slot % 2], fAlarmRange=1000.0, fBeatenHull=0.0))
    sides[slot % 2].AddName(ship.GetName())
    return ship.GetName()

def Begin(count):
    global names
    MissionLib.Place(player, (0, -SPACING * math.sqrt(count), 3000), (0, 1, 0))
    player.UpdateNodeOnly()
    player.SetInvincible(1)
    player.SetAlertLevel(player.RED_ALERT)
    Camera.Cut()
    names = {slot: Launch(slot) for slot in range(1, count)}

def KeepFighting():
    global deaths, hitCount, pieceCount
    hitCount = 0
    for slot, name in names.items():
        ship = App.ShipClass_GetObject(region, name)
        if not ship or ship.IsDying():
            deaths += 1
            names[slot] = Launch(slot)
        elif ship.GetShields().GetShieldPercentage() < 1:
            hitCount += 1
    player.SetTarget(names[1])
    player.GetPhaserSystem().StartFiring(App.ShipClass_GetObject(region, names[1]))
    pieces.update(hull.GetObjID() for hull in region.GetClassObjectList(App.CT_DAMAGEABLE_OBJECT) if not App.ShipClass_Cast(hull))
    pieceCount = len(pieces)
)";

static int ReadScriptCount(const char* name)
{
    // A name that is not set, or holds no whole number, reads as 0 and so fails a check that needs
    // more.
    return PyEmbed_GetModuleValue<std::int32_t>("__main__", name).value_or(0);
}

// The mean processor time of the game thread. Losses are replaced between the frames, once a second.
static Seconds FrameOfBattle(VeldanApp& app, int ships)
{
    // Ten seconds of game time pass unmeasured, 600 frames, so that the fleets are already
    // fighting. The 2,000 frames after that are about 33 seconds.
    constexpr int second = FrameMeter::FRAMES_PER_SECOND, warmUpFrames = 10 * second, frames = 2000;

    // Static, because the meter replaces the clock and the drawing for good and must not be made
    // twice. It comes before the new game, so the mission runs on its clock from the start.
    static FrameMeter meter(app);
    // A fixed seed, so that the battles of different runs start from the same random numbers.
    Random::Seed(1);
    PlayIntoFirstRound(app);
    // The fleets' script needs names from the one that skips the opening, and Begin is defined by
    // the fleets' script. Even slots are friendly and odd ones hostile, each side in a spiral:
    // slot 17 is rank 8 of the enemy, at a radius of 25 * sqrt(4) = 50 and 100 away from the
    // friendly side.
    if (!PyEmbed_RunString(SKIP_OPENING) || !PyEmbed_RunString(FLEETS) ||
        !PyEmbed_RunString(Format("Begin(%d)", ships).c_str()))
        return std::nullopt;

    for (int frame = -warmUpFrames; frame < frames; ++frame) {
        // Also true for the negative multiples of 60, so the upkeep runs once a second from frame
        // -600 on. It stands outside RunFrame and is not part of the measured time.
        if (frame % second == 0 && !PyEmbed_RunString("KeepFighting()"))
            return std::nullopt;
        if (frame == 0) {
            // Comes after the upkeep of frame 0, so losses and pieces from the warm-up are left
            // out of the counts.
            PyEmbed_RunString("deaths = 0; pieces.clear()");
            meter.Reset();
        }
        meter.RunFrame();
    }
    meter.Report();
    ReportCounter("deaths", ReadScriptCount("deaths"));
    // The number of different pieces seen at the upkeep calls since the reset, the last of them at
    // frame 1980. A piece that came and went between two calls is not included.
    ReportCounter("hull_pieces", ReadScriptCount("pieceCount"));
    // For 50 ships, at least 16 must have damaged shields at the last look and 2 must have been
    // lost. For 6 ships the integer division asks for 2 and for no losses.
    const bool hasFought = ReadScriptCount("hitCount") >= ships / 3 && ReadScriptCount("deaths") >= ships / 25;
    return hasFought && app.GetRenderer()->statistics.draws > 0 ? Seconds(meter.GetMean()) : std::nullopt;
}

// The player counts as one of the ships: Begin fills slots 1 to 5 and leaves slot 0 free.
static Seconds FrameOf6Ships(VeldanApp& app) { return FrameOfBattle(app, 6); }
WHOLE_PROGRAM_BENCHMARK(FrameOf6Ships, true, benchmark::kMillisecond);

static Seconds FrameOf50Ships(VeldanApp& app) { return FrameOfBattle(app, 50); }
WHOLE_PROGRAM_BENCHMARK(FrameOf50Ships, true, benchmark::kMillisecond);

// The player's distance from the nearer fleet, 25 * sqrt(200) or about 354, is twice that fleet's
// radius of about 176. Both grow with the root of the count, so large and small battles fill the
// view alike.
static Seconds FrameOf200Ships(VeldanApp& app) { return FrameOfBattle(app, 200); }
WHOLE_PROGRAM_BENCHMARK(FrameOf200Ships, true, benchmark::kMillisecond);

} // namespace frame_bench
