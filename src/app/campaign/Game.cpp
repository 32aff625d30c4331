/*
 * Starts a game, gives it time in each frame, and saves and loads it. Create makes the game, and
 * Start builds the views before the script's Initialize runs, because scripts expect them. From
 * then on OnIdle passes time to the episode and reads models in small slices, until the events
 * that wait for them can be sent. The present game, the difficulty and its multipliers are static,
 * so code without a game object can reach them, and the difficulty is still there for the next
 * game.
 */
#include "app/campaign/Game.h"

#include "app/VeldanModule.h"
#include "app/campaign/Episode.h"
#include "app/campaign/ScriptObjectSlot.h"
#include "app/saves/MissionStates.h"
#include "app/saves/SaveSections.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "models/RKModelManager.h"
#include "movies/RKMovieManager.h"
#include "network/RKNetwork.h"
#include "platform/Background.h"
#include "screens/BridgeWindow.h"
#include "screens/CinematicWindow.h"
#include "screens/TacticalWindow.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/HXMissionLog.h"
#include "screens/map/MapWindow.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "screens/targeting/PlayerReticleWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "script/PyEmbed_State.h"
#include "ships/ShipClass.h"
#include "sound/RKSound.h"
#include "ui/RKRootPane.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/lod/LODModelManager.h"
#include "world/objects/ObjectGroup.h"

#include <algorithm>
#include <chrono>
#include <thread>

// For loads: the player group stays null and the game does not become the present one until Fields
// has read its record.
Game::Game(std::int32_t id)
    : ScriptObject(id), episode(std::make_unique<ScriptObjectSlot<Episode>>(*this, ET_LOAD_EPISODE))
{}

Game::Game(const char* script)
    : ScriptObject(script, ET_FIRST_GAME_SCRIPT_EVENT), playerGroup(std::make_unique<ObjectGroup>()),
      episode(std::make_unique<ScriptObjectSlot<Episode>>(*this, ET_LOAD_EPISODE))
{
    // Done before Start, so that scripts run by Initialize already find this game through
    // GetCurrentGame.
    SetCurrent(this);
}

Game::~Game()
{
    // Another game may be the present one by now, or none after ClearStatics; that must not be
    // changed here.
    if (current == this)
        SetCurrent(nullptr);
    ClearInterface();
    PyEmbed_RestoreConstants();
    SaveSections::RestoreProgramValues();
}

void Game::ClearStatics()
{
    // The old game object stays alive. When it is destroyed later, it sees that it is no longer
    // current and leaves its successor in place.
    SetCurrent(nullptr);
    hardpointFile.reset();
}

// -- Start ------------------------------------------------------------------------------------------------------------

Game* Game::Create(const char* script)
{
    if (const TopWindow* top = TopWindow::GetTopWindow(); current && top) {
        MainWindow* const menu = top->FindMainWindow(MWT_OPTIONS);
        // Nothing is created yet: the options window gets the script's name with the event, and
        // the caller gets null.
        g_kEventManager.AddEvent(NewEvent<RKStringEvent>(ET_NEW_GAME, nullptr, menu, script));
        return nullptr;
    }
    const ObjRef<Game> game = new Game(script); // its scripts may end it at once
    game->Start();
    return game;
}

void Game::Start()
{
    // Scripts may end the game during Initialize, and EndIfBroken may do so too; the lines after
    // them still run on this object.
    const ObjectInUse inUse(this);
    // Without a network this machine is client and host at once. All four values are set, since an
    // earlier match may have left others.
    if (!RKNetwork::GetCurrent()) {
        localMachine.SetIsClient(true);
        localMachine.SetIsHost(true);
        localMachine.SetMultiplayer(false);
        localMachine.SetPlayerNumber(0);
        if (TopWindow* top = TopWindow::GetTopWindow(); top && top->FindMainWindow(MWT_MULTIPLAYER))
            top->MoveToBack(top->FindMainWindow(MWT_MULTIPLAYER));
    }

    CreateViews();
    MissionStates::DeleteAll();
    PyEmbed_CallFunction("MainMenu.mainmenu", "GameStarted");
    // Called for its side effect: it makes the camera if there is none, before the scripts run.
    GetPlayerCamera();

    PyEmbed_CallFunction("MainMenu.mainmenu", "SetupGameFont");
    if (!localMachine.IsMultiplayer()) {
        g_kRootWindow.SetCursorVisible(false);
        g_kMovieManager.LoadForcedMovie("data/Movies/Loading.bik");
    }
    // Called before and after Initialize, because OnIdle cannot keep the movie going while that
    // call runs.
    g_kMovieManager.PlayForcedMovie();
    Initialize(nullptr);
    EndIfBroken(*this);
    if (ReticleManagerWindow* reticles = ReticleManagerWindow::Get())
        reticles->AddChild(new PlayerReticleWindow);
    g_kMovieManager.PlayForcedMovie();
    if (PyEmbed_CallFunction("MissionLib", "ResetViewscreen"))
        g_kVeldanModule.ResetFriendlyFire();
}

// Their scripts fill them once all of them exist. The outside view starts hidden, at the back.
void Game::CreateViews()
{
    TopWindow* top = TopWindow::GetTopWindow();
    if (!top)
        return;
    // Keeps the top window while the views' scripts run, as it is used to the end of this method.
    const ObjectInUse topInUse(top);
    const ObjRef<MainWindow> views[] = {new TacticalWindow, new BridgeWindow, new MapWindow, new CinematicWindow};
    for (MainWindow* view : views)
        top->AddChild(view);
    top->AddChild(new HXMissionLog);
    for (MainWindow* view : views)
        if (view)
            view->Initialize();
    // Both calls are toggles: without the test, a closed console or menu would be opened here.
    if (top->IsWindowVisible(MWT_CONSOLE))
        top->ToggleConsole();
    if (top->IsWindowVisible(MWT_OPTIONS))
        top->ToggleOptionsMenu();
    top->MoveToBack(views[0]);
    if (views[0])
        views[0]->SetNotVisible();
    // A match never visits the bridge. Left visible, its window would take the focus at the first click.
    if (MainWindow* bridge = top->FindMainWindow(MWT_BRIDGE); bridge && localMachine.IsMultiplayer())
        bridge->SetNotVisible();
}

// -- Each frame -------------------------------------------------------------------------------------------------------

void Game::OnIdle()
{
    const ObjectInUse inUse(this);
    ScriptObject::OnIdle();
    // Without an episode no mission can report that it is ready, so the waiting event is sent from
    // here.
    if (Episode* present = GetCurrentEpisode())
        present->OnIdle();
    else
        episode->SendDone();
    // The loading movie lasts as long as events wait for models. When none are left, the next
    // frame closes it.
    if (preLoadDoneEvents.empty()) {
        g_kMovieManager.CloseForcedMovie();
        return;
    }

    // Until the frame has taken 10 ms, and for at least 2 ms. Models that have been read go first, because their
    // collision trees are then built in the background while others are read.
    constexpr double frameTime = 0.01, leastTime = 0.002; // seconds
    constexpr int stepsPerMovieFrame = 10;
    // At 4 ms into the frame the end is max(10, 6) = 10 ms; at 9.5 ms it is 11.5 ms, so a slow
    // frame still makes some progress.
    const double end = std::max(frameTime, g_kSystemWrapper.GetTimeSinceFrameStart() + leastTime);
    while (g_kSystemWrapper.GetTimeSinceFrameStart() < end && g_kLODModelManager.PrepareNextLevel()) {
    }
    while (g_kSystemWrapper.GetTimeSinceFrameStart() < end) {
        // Steps 0, 10, 20 and so on play the movie. The counter is a member, so the rhythm carries
        // over from frame to frame.
        if (loadingSteps++ % stepsPerMovieFrame == 0)
            g_kMovieManager.PlayForcedMovie();
        // The second call runs only when the first had nothing to read. When both return false,
        // all models are read and prepared.
        if (g_kModelManager.DoIncrementalLoad() || g_kLODModelManager.PrepareNextLevel())
            continue;
        if (Background::HasUrgentWork()) { // the mission's Initialize would have to wait for the collision trees
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            continue;
        }
        // The list is emptied before the first event goes out, so a request made in response
        // starts a new list instead of changing the one being walked. If time runs out earlier,
        // the list stays for the next frame.
        for (const EventRef& event : std::exchange(preLoadDoneEvents, {}))
            g_kEventManager.AddEvent(event);
        return;
    }
}

// -- Sounds -----------------------------------------------------------------------------------------------------------

RKSound* Game::LoadSoundInGroup(const char* fileName, const char* name, const char* group, std::int32_t flags) const
{
    if (!fileName || !name)
        return nullptr;
    auto* sound = new RKSound(fileName, name, flags);
    sound->SetGroup(group);
    return sound;
}

RKSound* Game::LoadDatabaseSoundInGroup(const RKLocalizationDatabase* texts, const char* key, const char* group,
                                        std::int32_t flags) const
{
    // The key serves twice: it finds the file and becomes the sound's name. A null file name gives
    // null in LoadSoundInGroup.
    return texts && key ? LoadSoundInGroup(texts->GetFilename(key), key, group, flags) : nullptr;
}

// -- Difficulty -------------------------------------------------------------------------------------------------------

void Game::SetDifficulty(std::int32_t level)
{
    // During a game the call is ignored without a word; SetDifficultyReallyIMeanIt skips this
    // test, but still not the one for a match.
    if (!current)
        SetDifficultyReallyIMeanIt(level);
}

void Game::SetDifficultyReallyIMeanIt(std::int32_t level)
{
    if (!localMachine.IsMultiplayer())
        difficulty = level;
}

Game::Multipliers Game::GetDifficultyMultipliers()
{
    // The setters take any number, so the range is checked here: 0 to 2 index the table, while 3
    // or -1 gives 1 for both factors.
    return difficulty >= EASY && difficulty < DIFFICULTIES ? multipliers[difficulty] : Multipliers{1, 1};
}

void Game::SetDifficultyMultipliers(const Multipliers (&all)[DIFFICULTIES]) { std::ranges::copy(all, multipliers); }
void Game::SetDefaultDifficultyMultipliers(const Multipliers (&all)[DIFFICULTIES])
{
    std::ranges::copy(all, defaultMultipliers);
}
void Game::ResetDifficultyMultipliers() { std::ranges::copy(defaultMultipliers, multipliers); }

// -- Handlers and saved games -----------------------------------------------------------------------------------------

ClassHandlers Game::Handlers()
{
    // DestroyedPlayer is listed by name only, so this table ties it to no event type.
    return {
        On<&Game::HandleSetPlayer>(ET_SET_PLAYER, "Game::HandleSetPlayer"),
        On<&Game::LoadEpisodeHandler>(ET_LOAD_EPISODE, "Game::LoadEpisodeHandler"),
        On<&Game::ReallyTerminate>(ET_QUIT, "Game::ReallyTerminate"),
        Unbound<&Game::DestroyedPlayer>("Game::DestroyedPlayer"),
        On<&Game::End>(ET_DELETE_OBJECT_PRIVATE, "Game::End"),
    };
}

void Game::Fields(Record& record)
{
    // Saving and loading both run through these lines, so their order is the layout of the record:
    // a field moved or added here changes how existing saves are read.
    ScriptObject::Fields(record);
    // Keeps one float's place in the record; what is read into it is dropped.
    float reserved = 0;
    record.Values(score, rating, kills, torpedoesFired, torpedoesHit, reserved);
    record.TextOrNull(lastSavedGame);
    record.NeededRef(player);
    record.Owned(playerGroup);
    record.Values(playerCameraID, godMode, isStarted);
    record.List(preLoadDoneEvents, [&record](EventRef& event) { event.Fields(record); }, sizeof(std::int32_t));
    episode->Fields(record);
    record.Values(difficulty);
    LooseControlWindowFields(record);
    MultiplierFields(record);
    record.TextOrNull(hardpointFile);
    LooseCameraFields(record);
    // Comes last, so that the game becomes the present one only when its fields have been read.
    // ClearInterface later uses isLoaded to choose whose timers to delete.
    if (record.IsLoading()) {
        isLoaded = true;
        SetCurrent(this);
    }
}

void Game::MultiplierFields(Record& record)
{
    // Level by level, the present pair comes before the default pair: 3 levels x 2 tables x 2
    // factors = 12 floats.
    for (int level = 0; level < DIFFICULTIES; ++level)
        for (Multipliers* all : {multipliers, defaultMultipliers})
            record.Values(all[level].offensive, all[level].defensive);
}

void Game::DifficultyFields(Record& record)
{
    record.Values(difficulty);
    MultiplierFields(record);
}

// The whole record of an object that has no owner to save it; null for none.
template <class Class> static void LooseObjectFields(Record& record, Class* object)
{
    // Saving writes whether there is an object; loading passes false and goes by the flag that was
    // read, so the object argument does not matter then.
    if (!record.Flag(record.IsSaving() && object))
        return;
    if (record.IsSaving() ? !object->Serialize(record.GetStream()) : !RKObject::LoadObject<Class>(record.GetStream()))
        record.Fail();
}

void Game::LooseCameraFields(Record& record)
{
    CameraObjectClass* camera = FindPlayerCamera();
    // Only a camera outside all sets is written here, as one inside a set has an owner.
    LooseObjectFields(record, camera && !camera->GetContainingSet() ? camera : nullptr);
}

void Game::LooseControlWindowFields(Record& record)
{
    auto* controls = TacticalControlWindow::GetTacticalControlWindow();
    LooseObjectFields(record, controls && !controls->GetParent() ? controls : nullptr);
}
