#include "app/campaign/Game.h"
#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/campaign/Episode.h"
#include "app/campaign/Mission.h"
#include "app/campaign/ScriptObjectSlot.h"
#include "app/saves/MissionStates.h"
#include "framework/LocalMachine.h"
#include "framework/actions/RKActionManager.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "models/RKModelManager.h"
#include "movies/RKMovieManager.h"
#include "screens/OptionTexts.h"
#include "screens/SubtitleWindow.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/HXMissionLog.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/lod/LODModelManager.h"
#include "world/placements/PlacementRegistry.h"
#include "world/scenery/Backdrop.h"
#include "world/sets/SetManager.h"

void Game::Terminate(RKEvent* done)
{
    if (IsTerminating())
        return SendWhenGone(done);
    terminateEvent = done;
    ReallyTerminate(nullptr);
}

// ET_QUIT carries the player's answer.
void Game::ReallyTerminate(RKEvent* event)
{
    const ObjectInUse inUse(this);
    if (IsTerminating())
        return;
    TopWindow* top = TopWindow::GetTopWindow();
    const ObjectInUse topInUse(top);
    if (top)
        top->AbortCutscene();
    if (const auto* answer = Cast<RKBoolEvent>(event); event && !(answer && answer->GetValue())) {
        terminateEvent = nullptr;
        return;
    }

    if (top)
        top->CloseEditor();
    episode->Close();
    EndWorld();
    const EventRef done = std::exchange(terminateEvent, {});
    ScriptObject::Terminate(done);
    DeleteSets();
    if (!localMachine.IsLoading()) // or it is the movie of the load that ends this game
        g_kMovieManager.CloseForcedMovie();

    if (top) {
        top->AbortFade();
        if (top->FindMainWindow(MWT_OPTIONS) && VeldanApp::GetApp()->GetRenderer())
            PyEmbed_CallFunction("MainMenu.mainmenu", "GameEnded");
        if (auto* subtitles = Cast<SubtitleWindow>(top->FindMainWindow(MWT_SUBTITLE)))
            subtitles->SetPositionForMode(SubtitleWindow::SM_END_CINEMATIC);
    }
    g_kRKActionManager.GlobalAbort();
    PyEmbed_CallFunction("MissionLib", "ResetViewscreen");
}

// An error does no harm if the episode or mission that the part had to load is there, or a ship for the player. In a
// match, players have none while they choose.
void Game::EndIfBroken(const ScriptObject& part)
{
    const Episode* present = GetCurrentEpisode();
    const Mission* mission = present ? present->GetCurrentMission() : nullptr;
    const bool isLast = mission ? &part == mission : present ? &part == present : &part == this;
    const bool canGoOn = !part.IsModuleMissing() && (!isLast || GetPlayer() || localMachine.IsMultiplayer());
    if (!part.HasFailed() || canGoOn || IsTerminating())
        return;
    brokenModule = part.GetScript();
    Terminate(nullptr);
}

void Game::EndWorld()
{
    g_kPlacementRegistry.ClearRegistry();
    Backdrop::DeleteAll();
    PyEmbed_CallFunction("LoadBridge", "Terminate");
    PyEmbed_CallFunction("Camera", "ClearGlobals");
}

// Also those that missions leave to the next one.
void Game::DeleteSets()
{
    g_kSetManager.DeleteAllSets();
    g_kLODModelManager.ForgetAll();
    g_kModelManager.FreeAllModels();
}

void Game::ClearWorld()
{
    EndWorld();
    DeleteSets();
    g_kRKActionManager.GlobalAbort();
    if (ModalDialogWindow* question = ModalDialogWindow::Find(); question && question->IsVisible())
        question->Cancel();
}

// The interface outlives the game, but not what its scripts have added to it.
void Game::ClearInterface() const
{
    g_kRealtimeTimerManager.DeleteTimersOfGame(isLoaded ? 0 : GetObjID());
    g_kEventManager.RemoveHandlersOfGame();
    for (RKUIObject* widget : GetAllObjects<RKUIObject>()) {
        g_kTimerManager.DeleteTimersForDestination(widget);
        widget->RemoveHandlersOfGame();
    }
}

// One of its last handlers: the object still exists and can be used.
void Game::End(RKEvent* event)
{
    if (current == this)
        SetCurrent(nullptr);
    playerGroup = nullptr;
    if (auto* controls = TacticalControlWindow::GetTacticalControlWindow(); controls && !controls->GetParent())
        controls->RequestDestroy();
    if (TopWindow* top = TopWindow::GetTopWindow()) {
        if (top->IsWindowVisible(MWT_CONSOLE)) // or the menu would not open
            top->ToggleConsole();
        // First, or the focus would wander from one view to the next.
        if (top->FindMainWindow(MWT_OPTIONS) && !top->IsWindowVisible(MWT_OPTIONS))
            top->ToggleOptionsMenu();
        g_kVeldanModule.ForceUnpause(); // the menu has no game to pause now, and its music needs the game clock
        for (const auto type : {MWT_BRIDGE, MWT_TACTICAL, MWT_TACTICAL_MAP, MWT_CINEMATIC})
            if (MainWindow* view = top->FindMainWindow(type))
                top->DeleteChild(view);
        top->DeleteChild(HXMissionLog::GetMissionLog());
    }
    if (ReticleManagerWindow* reticles = ReticleManagerWindow::Get())
        reticles->KillChildren();
    if (brokenModule) {
        const RKString text = GetOptionText("Broken Script") + " " + brokenModule.Get(), okay = GetOptionText("OK");
        if (ModalDialogWindow* dialog = ModalDialogWindow::Find())
            dialog->Run(nullptr, &text, &okay, nullptr, nullptr, nullptr);
    }
    MissionStates::DeleteAll();
    if (CameraObjectClass* camera = FindPlayerCamera(); camera && !camera->GetContainingSet())
        delete camera;
    hardpointFile.reset();
    CallNextHandler(event);
}
