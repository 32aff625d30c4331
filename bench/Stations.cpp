/*
 * Measures the tactical panels inside the running program: the radar, the reticles, the drop
 * lines, and all of them together in a fight. SetScene plays into the first round, places the
 * ships by script and lets some frames pass. EachFrame then moves the ships, times the panel's
 * work and handles the events, frame after frame. Afterwards each benchmark looks at what the
 * panel holds or what the fight has done, and returns nothing instead of a time if the work did
 * not show.
 */
#include "bench/WholeProgram.h"

#include "app/campaign/Game.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "platform/Format.h"
#include "screens/InterfaceModule.h"
#include "screens/map/DropLines.h"
#include "screens/tactical/RadarBlip.h"
#include "screens/tactical/RadarDisplay.h"
#include "screens/tactical/RadarScope.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "screens/targeting/NamedReticleWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/ShieldClass.h"
#include "world/sets/SetManager.h"

// The panels with the game's own scripts and artwork. Each figure is for one frame, in which all ships have moved.
namespace station_bench {

// Cruisers on a spiral ahead of the player, who all fly on at a third of their speed.
constexpr const char* SCENE = R"(
import App, Camera, MissionLib, math
MissionLib.StopScenes()
MissionLib.DeleteAllMissionTimers()
top, player = App.TopWindow_GetTopWindow(), App.Game_GetCurrentPlayer()
top.AbortCutscene()
top.ForceTacticalVisible()
region, mission = player.GetContainingSet(), App.Game_GetCurrentGame().GetCurrentEpisode().GetCurrentMission()
MissionLib.Place(player, (0, 0, 3000), (0, 1, 0))
player.UpdateNodeOnly()
player.SetAlertLevel(player.RED_ALERT)
Camera.Cut()
ships = [MissionLib.PlaceShip(region, 'Lampwright', 'Cruiser %%d' %% i, (15 * math.sin(i), 80 + 3 * i, 3000 + 15 * math.cos(i)),
                              (0.2 * math.cos(i), 1, 0)) for i in range(%d)]
for i, ship in enumerate(ships):
    (mission.GetEnemyGroup() if i %% 2 else mission.GetFriendlyGroup()).AddName(ship.GetName())
    player.GetSensorSubsystem().ForceObjectIdentified(ship)
for ship in ships + [player]:
    ship.SetInvincible(1)
    ship.SetImpulse(0.33, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
)";

// Advances the clock by a fixed sixtieth of a second, however long the frame really took, so the
// ships move in the same steps on a slow machine. The clock has to be set before the sets are
// updated, since they are given its time.
static void MoveShips()
{
    gameClock.gameStep = 1 / 60.0f;
    gameClock.gameTime += gameClock.gameStep;
    ++gameClock.frame;
    g_kSetManager.Update(gameClock.gameTime);
}

// Runs at the time that MoveShips has set. The timers come first, so that an event sent by a timer
// that is due can still be handled in this frame.
static void HandleEvents()
{
    g_kTimerManager.Update(gameClock.gameTime);
    g_kEventManager.ProcessEvents();
}

// The mean time that `work` takes in 2 seconds of frames.
template <class Work> static Seconds EachFrame(Work work)
{
    // Median calls this five times without a new scene, so the ships fly on for 600 frames, or 10
    // seconds of game time, in all.
    return Median([&work] {
        constexpr int frames = 120;
        double sum = 0;
        for (int frame = 0; frame < frames; ++frame) {
            MoveShips();
            // Time returns nothing if its work yields false. The comma drops the result of `work`
            // and yields true, so there is always a value to add. Moving the ships and handling
            // events stay outside the sum.
            sum += *Time([&work] { return work(), true; });
            HandleEvents();
        }
        return Seconds(sum / frames);
    });
}

static ShipClass& SetScene(VeldanApp& app, int ships)
{
    // Must come first, as the script asks for the current player, game and mission.
    PlayIntoFirstRound(app);
    // Format fills in the number of ships and turns each doubled percent sign into a single one,
    // which Python then uses for its own formatting. Ship 0 becomes 'Cruiser 0' at (0, 80, 3015).
    PyEmbed_RunString(Format(SCENE, ships).c_str());
    for (int frame = 0; frame < 90; ++frame) // until the sensors have scanned
        MoveShips(), HandleEvents();
    return *Game::GetCurrentPlayer();
}

static Seconds Radar100Objects(VeldanApp& app)
{
    SetScene(app, 100);
    RadarDisplay& radar = *TacticalControlWindow::GetTacticalControlWindow()->parts.radarDisplay.Get();
    const Seconds time = EachFrame([&radar] { radar.UpdateScope(); });
    const auto* blips = Cast<RKPane>(radar.GetFirstChild())->GetOwnChild<RKPane>(RadarScope::BLIP_PANE);
    // The count is tested first, as child 99 exists only if there are at least 100. A blip without
    // an icon does not count as drawn.
    return blips->GetNumChildren() >= 100 && blips->GetOwnChild<RadarBlip>(99)->GetIconPoly() ? time : std::nullopt;
}
WHOLE_PROGRAM_BENCHMARK(Radar100Objects, false, benchmark::kMicrosecond);

static Seconds Reticles20WithLabels(VeldanApp& app)
{
    const SetClass& set = *SetScene(app, 20).GetContainingSet();
    ReticleManagerWindow& reticles = *ReticleManagerWindow::Get();
    for (int i = 0; i < 20; ++i) {
        auto* reticle = new NamedReticleWindow;
        reticles.AddChild(reticle);
        // The names are those that SCENE gave to its ships, from 'Cruiser 0' to 'Cruiser 19'.
        reticle->SetTarget(set.GetObject(Format("Cruiser %d", i))->GetObjID());
    }
    const Seconds time = EachFrame([&reticles] { reticles.Update(gameClock.gameTime); });
    int shown = 0;
    // Counts all reticles of the manager, not just the 20 added here, hence the comparison with
    // "at least".
    reticles.ForEachReticle([&shown](const ReticleWindow& reticle) { shown += reticle.IsCompletelyVisible(); });
    return shown >= 20 ? time : std::nullopt;
}
WHOLE_PROGRAM_BENCHMARK(Reticles20WithLabels, false, benchmark::kMicrosecond);

// A little more than half of the ships are near enough for a line.
static Seconds DropLines100Objects(VeldanApp& app)
{
    const ShipClass& player = SetScene(app, 100);
    DropLines lines;
    const Seconds time = EachFrame([&] { lines.Update(player); });
    return lines.GetCount() >= 40 ? time : std::nullopt;
}
WHOLE_PROGRAM_BENCHMARK(DropLines100Objects, false, benchmark::kMicrosecond);

// The panels do much of their work in event handlers, so all handlers are timed, also those of the
// ships.
static Seconds AllPanels20ShipsFighting(VeldanApp& app)
{
    const ShipClass& player = SetScene(app, 20);
    // Uses the names `player` and `ships` that SCENE has left behind. The player fires at ship 0,
    // ship 0 at the player, and each later ship at the one before it; zip stops at the shorter
    // list, so the last pair is ship 19 firing at ship 18.
    PyEmbed_RunString("player.SetTarget('Cruiser 0')\n"
                      "for ship, target in zip([player] + ships, [ships[0], player] + ships):\n"
                      "    ship.GetPhaserSystem().StartFiring(target)");
    // Here the events belong to the timed work. EachFrame calls HandleEvents again afterwards,
    // untimed and at the same game time.
    const Seconds time = EachFrame([] {
        HandleEvents();
        ReticleManagerWindow::Get()->Update(gameClock.gameTime);
        g_kInterfaceModule.Update();
    });
    // Shields below full show that shots have reached the player.
    return player.GetShields()->GetShieldPercentage() < 1 ? time : std::nullopt;
}
WHOLE_PROGRAM_BENCHMARK(AllPanels20ShipsFighting, false, benchmark::kMicrosecond);

} // namespace station_bench
