/*
 * Update runs one frame in a fixed order: events, AI and time slices first, then a requested save
 * or load, then sets and views, and last drawing, sound and script garbage collection. The steps
 * take their time from the shared gameClock, which SetGameTime moves together with the timers and
 * sets. Draw shows the rendered set or falls back to RenderDefaultCamera.
 */
#include "app/VeldanModule.h"
#include "ai/AIScheduler.h"
#include "app/VeldanApp.h"
#include "app/campaign/Game.h"
#include "app/campaign/VarManagerClass.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "framework/GameClock.h"
#include "framework/LocalMachine.h"
#include "framework/RKProfilingInfo.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TimeSliceProcess.h"
#include "match/lobby/GameSpy.h"
#include "movies/RKMovieManager.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/PlayerQuestion.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/RKPythonModule.h"
#include "sound/RKSoundManager.h"
#include "ui/RKRootPane.h"
#include "ui/drawing/RKIconManager.h"
#include "world/sets/SetManager.h"

// Runs a step of the frame, and times it while profiling is on.
template <class Step> static void RunStep(const char* name, Step step)
{
    // Needs its name: an unnamed temporary would be destroyed before step() began, and the time
    // measured would leave the step out.
    const RKProfilingInfo timing(name);
    step();
}

// What input, timers and the network have posted is handled in this frame, with all that the handlers post; what comes
// after that waits for the next one.
void VeldanModule::Update()
{
    g_kSystemWrapper.UpdateFrameTime();
    RunStep("game: events", [] {
        g_kTimerManager.Update(gameClock.gameTime);
        g_kRealtimeTimerManager.Update(gameClock.realTime);
        g_kEventManager.ProcessEvents();
    });
    RunStep("game: AI", [] { AIScheduler::Get().Update(); });
    RunStep("game: processes", [] { TimeSliceProcess::UpdateAll(); });
    // While a save waits, saveFileName stays set and LoadGame returns at once. With both requested
    // and a mission ending, this frame does neither; the next one saves and can then load.
    SaveGame();
    LoadGame();
    UpdateWindows();
    if (gameSpy)
        gameSpy->Think(gameClock.realTime);
    RunStep("game: drawing", [this] { Draw(); });
    g_kRootWindow.UpdateFPS();
    RunStep("game: sound", [] { g_kSoundManager.Update(); });
    RunStep("game: garbage collection", [] { RKPythonModule::Get().CollectYoung(); });
}

void VeldanModule::SetGameTime(float seconds)
{
    // The clock goes first, because both calls below pass on the new gameTime. A timer due at 100
    // when the clock shows 90 is due at 10 once the clock is set to 0.
    VeldanApp::GetApp()->SetGameTime(seconds);
    g_kTimerManager.ShiftTimes(gameClock.gameTime);
    g_kSetManager.SetAllUpdateTimes(gameClock.gameTime);
}

void VeldanModule::UpdateWindows()
{
    // Chosen before the sets are updated, but used after them. A window may not be found, or may
    // be deleted meanwhile, so the loop below tests each reference.
    std::vector<ObjRef<MainWindow>> views;
    if (TopWindow* top = TopWindow::GetTopWindow()) {
        if (top->IsCutsceneMode())
            top->UpdateCutscene(gameClock.gameStep);
        if (top->IsFading())
            top->UpdateFade(gameClock.gameStep);
        // The bridge goes on while the player looks elsewhere.
        if (!localMachine.IsMultiplayer())
            views.emplace_back(top->FindMainWindow(MWT_BRIDGE));
        // MWT_BRIDGE must stay out of this list, or a visible bridge would be updated twice in a
        // frame outside multiplayer.
        for (const auto type :
             {MWT_TACTICAL, MWT_TACTICAL_MAP, MWT_EDITOR, MWT_CINEMATIC, MWT_MULTIPLAYER, MWT_CONSOLE})
            if (top->IsWindowVisible(type))
                views.emplace_back(top->FindMainWindow(type));
    }
    RunStep("game: sets", [] { g_kSetManager.Update(gameClock.gameTime); });
    RunStep("game: views", [&views] {
        for (const ObjRef<MainWindow>& view : views)
            if (view)
                view->Update(gameClock.gameTime);
        if (ReticleManagerWindow* reticles = ReticleManagerWindow::Get())
            reticles->Update(gameClock.gameTime);
    });
    if (Game* game = Game::GetCurrentGame())
        game->OnIdle();
    // Cleared in each frame after sets and views have run, so a script that wants the lock to last
    // must set it again every frame.
    g_kVarManager.SetFloatVariable("global", "fLockMouse", 0);
}

void VeldanModule::Draw()
{
    if (isMinimized)
        return;
    const SetClass* set = g_kSetManager.GetRenderedSet();
    // While a forced movie is open, neither branch below draws. An open question lifts this, since
    // the player has to see it to answer.
    const bool isLoadingMovieShown = g_kMovieManager.IsForcedMovieOpen() && !PlayerQuestion::IsOpen();
    const bool isSetShown = set && set->GetActiveNiCamera() && !g_kMovieManager.IsAnyPlaying();
    if (!isLoadingMovieShown && isSetShown)
        g_kSetManager.RenderRenderedSet();
    else if (!isLoadingMovieShown)
        RenderDefaultCamera();
}

void VeldanModule::RenderDefaultCamera()
{
    NiRenderer* renderer = camera->GetRenderer();
    // BeforeMovieMode takes the renderer from the camera. Movies then still advance, but nothing
    // below may run.
    if (!renderer)
        return g_kMovieManager.PlayNextFrame();
    renderer->SetBackgroundColor({0, 0, 0});
    camera->Clear(NiRenderer::CLEAR_ALL);
    renderer->BeginFrame(camera);
    g_kMovieManager.DrawNextFrame();
    camera->Draw();
    g_kIconManager.Draw();
    renderer->EndFrame();
    renderer->Present();
    g_kMovieManager.TellActions();
}
