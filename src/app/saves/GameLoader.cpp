/*
 * Replaces the running game with a saved one. Open reads and checks the file; Run then works
 * through a table of steps that stop the modules, reset the scripts, free the object IDs which the
 * file needs, read the sections, join the references and bring back the screen. What must survive
 * the stop is kept in members and put back later. A step that fails hands over to ReturnToMenu,
 * which deletes the half-read game and starts the modules again. Run needs an Open that has
 * succeeded, because it uses the sections and the highest ID of the file.
 */
#include "app/saves/GameLoader.h"

#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/campaign/Game.h"
#include "app/settings/GraphicsModeInfo.h"
#include "bridge/BridgeObjectClass.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/actions/RKActionManager.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TimeSliceProcess.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "models/ImageManagerClass.h"
#include "movies/LongTask.h"
#include "movies/RKMovieManager.h"
#include "platform/files/Path.h"
#include "screens/InterfaceModule.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "script/PyEmbed_Import.h"
#include "ships/ShipClass.h"
#include "sound/RKMusic.h"
#include "sound/RKSoundManager.h"
#include "ui/RKRootPane.h"
#include "ui/drawing/RKFontManager.h"
#include "ui/drawing/RKIconManager.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/sets/SetManager.h"

#include <cstdio>

namespace game_loader {

constexpr const char* MENU = "MainMenu.mainmenu";

// The line is for a dedicated host, where nobody sees the dialog.
static void PrintFailure(const char* titleKey, const char* textKey)
{
    const RKString text = g_kLocalizationManager.GetString("data/RKL/Options.RKL", textKey);
    std::fprintf(stderr, "%s: %s\n", titleKey, text.GetCString().c_str());
}

static void ReportUnusableFile(const char* textKey)
{
    PrintFailure(textKey, textKey);
    ModalDialogWindow::Tell(textKey);
}

// The only way on is to end the program.
static void ReportFailedLoad()
{
    PrintFailure("Failed to Load", "Failed to Load Text");
    RKEvent* exit = NewEvent(ET_EXIT_PROGRAM, nullptr, ModalDialogWindow::Find());
    ModalDialogWindow::Ask("Failed to Load Text", {"Exit Program", exit}, {}, "Failed to Load");
}

// The start-up scripts register the icon groups and the fonts again.
static void ReloadInterfaceResources()
{
    // Both managers are emptied and the modules unloaded first, because importing a module that is
    // still loaded would not run its code again.
    g_kFontManager.ForgetAll();
    g_kIconManager.ForgetAll();
    PyEmbed_UnloadModule(MENU);
    PyEmbed_UnloadModule("FontsAndIcons");
    PyEmbed_ImportModule("FontsAndIcons");
    PyEmbed_CallFunction("LoadInterface", "LoadSounds");
}

} // namespace game_loader

void GameLoader::Run()
{
    struct Step {
        bool (GameLoader::*work)();
        void (GameLoader::*onFailure)() = nullptr; // null: it cannot fail
    };
    // The order matters: the IDs are vacated before any record is read, and references are joined
    // only when all sections are in. The three steps without a failure method return true in every
    // case; one that may return false needs an entry here, or Run would call through a null
    // pointer.
    static constexpr Step steps[] = {
        {&GameLoader::EndRunningGame},
        {&GameLoader::ResetScripts, &GameLoader::ReturnToMenu},
        {&GameLoader::ClearRemains},
        {&GameLoader::ReadSections, &GameLoader::ReturnToMenu},
        {&GameLoader::FixUp, &GameLoader::ReturnToMenu},
        {&GameLoader::ResumeGame},
    };
    // Stays set through all the steps. ResumeGame and ReturnToMenu, the two ways out of the loop,
    // each reset it.
    localMachine.SetLoading(true);
    for (const Step& step : steps) {
        if (!(this->*step.work)())
            return (this->*step.onFailure)();
        LongTask::Service();
    }
}

// -- Before the sections are read -------------------------------------------------------------------------------------

bool GameLoader::Open()
{
    using enum SavedGameFile::Status;
    // A name outside the game folder is not read at all. The status then keeps its initial
    // UNREADABLE, and the player gets the message for that.
    if (IsInsideGameFolder(fileName))
        file = SavedGameFile::Read(fileName);
    if (file.status != OK)
        game_loader::ReportUnusableFile(file.status == UNREADABLE ? "Unreadable Save File"
                                        : file.status == INVALID  ? "Invalid Save File"
                                                                  : "Invalid Save Version");
    return file.status == OK;
}

bool GameLoader::EndRunningGame()
{
    g_kRootWindow.SetCursorVisible(false);
    g_kMovieManager.LoadForcedMovie("data/Movies/Loading.bik");
    // The names, paths and volume are copied before the modules are purged. RestartModules puts
    // the first three back and FinishReading the volume, also after a failed load.
    gameName = g_kVeldanModule.GetGameName();
    gamePath = g_kVeldanModule.GetGamePath();
    dataPath = g_kVeldanModule.GetDataPath();
    musicVolume = g_kMusicManager.GetVolume();
    RestartModules();
    return true;
}

// Stops all modules and starts them again with the kept names and paths already in place. The
// optional function runs in between, when everything is purged and nothing has been initialised
// yet; ReturnToMenu uses it to reload fonts, icons and sounds.
void GameLoader::RestartModules(void (*whileStopped)()) const
{
    RKModule::FlushAndPurgeAll();
    g_kVeldanModule.SetGameName(gameName.Get());
    g_kVeldanModule.SetGamePath(gamePath.Get());
    g_kVeldanModule.SetDataPath(dataPath.Get());
    g_kImageManager.SetRenderer(VeldanApp::GetApp()->GetRenderer());
    if (whileStopped)
        whileStopped();
    RKModule::PostInitializeAll();
}

bool GameLoader::ResetScripts()
{
    PyEmbed_CallFunction(game_loader::MENU, "StopBackgroundMovies");
    PyEmbed_CallFunction("Multiplayer.MultiplayerMenus", "DeleteMenus");
    PyEmbed_CallFunction("Multiplayer.MultiplayerMenus", "ResetFlags");
    // Only this last call decides whether the step has worked. The results of the three before it
    // are ignored.
    return PyEmbed_CallFunction("MissionLib", "ResetViewscreen");
}

// A record is read into the living object that has its ID. So neither the objects that scripts still hold nor those
// that constructors make during the load may have an ID that the file uses.
bool GameLoader::ClearRemains()
{
    localMachine.SetMultiplayer(false);
    SaveSections::Clear();
    RKObject::VacateIDsUpTo(file.highestID);
    // From here on ReturnToMenu may delete objects by ID. If ResetScripts fails, the flag is still
    // false, and the objects with low IDs are spared because they are the program's own.
    hasVacatedIDs = true;
    return true;
}

// -- Reading ----------------------------------------------------------------------------------------------------------

bool GameLoader::ReadSections()
{
    const std::optional<SaveSections::View> read = SaveSections::Load(*file.sections);
    // After a failure the view keeps its former values, but the step returns false and RestoreView
    // is not reached.
    view = read.value_or(view);
    return read.has_value();
}

bool GameLoader::FixUp() { return SaveSections::FixUp(); }

// Whether it has worked or not.
void GameLoader::FinishReading() const
{
    g_kMovieManager.CloseForcedMovie();
    g_kVeldanModule.loadFileName.reset();
    g_kMusicManager.SetVolume(musicVolume);
    CameraObjectClass::SetRendererForAllCameras(VeldanApp::GetApp()->GetRenderer());
    g_kRootWindow.ReleaseQuads();
    g_kRootWindow.Layout();
    TopWindow* top = TopWindow::GetTopWindow();
    // The console is toggled only while it is visible, since the same call would open a closed
    // one.
    if (top && top->IsWindowVisible(MWT_CONSOLE))
        top->ToggleConsole();
}

// -- Success ----------------------------------------------------------------------------------------------------------

bool GameLoader::ResumeGame()
{
    g_kVeldanModule.lastGameFileName = fileName.c_str();
    const float masterVolume = g_kSoundManager.GetMasterVolume();
    // The rebuilt sounds stay silent until the end of this method. The 0 also serves as a mark
    // there: another value means that a script has set the volume in the meantime.
    g_kSoundManager.SetMasterVolume(0);
    g_kSoundManager.RebuildPlayingSlots(); // before a pause is given back, which resumes the sounds that it had paused
    FinishReading();

    // Without a game there would be nothing behind the menu, and no way back to it.
    TopWindow* top = TopWindow::GetTopWindow();
    if (top && top->IsWindowVisible(MWT_OPTIONS) && Game::GetCurrentGame())
        top->ToggleOptionsMenu();
    g_kVeldanModule.ApplyPauseNow();

    g_kSetManager.PostLoad();
    g_kRKActionManager.ResumeAfterLoad();
    RestoreView();
    g_kEventManager.AddEvent(NewEvent(ET_GAME_LOADED, nullptr, TopWindow::GetTopWindow()));
    InterfaceModule::AnnounceNewScreen(view.resolutionIndex);
    // The view holds the resolution in which the game was saved. If that index is 2 and the
    // present one is 4, the menu font is set up again; if both are 4, it is left alone.
    if (view.resolutionIndex != GraphicsModeInfo::GetCurrentMode()->GetResolutionIndex())
        PyEmbed_CallFunction(game_loader::MENU, "SetupMenuFont"); // as after a change of resolution
    PyEmbed_CallFunction(game_loader::MENU, "LoadConfigPart2");
    PyEmbed_CallFunction(game_loader::MENU, "PostLoad");

    localMachine.SetLoading(false);
    InterfaceModule::DoTheRightThing();
    if (g_kSoundManager.GetMasterVolume() == 0) // unless the scripts have just set it from the player's options
        g_kSoundManager.SetMasterVolume(masterVolume);
    return true;
}

void GameLoader::RestoreView() const
{
    // Both IDs are 0 if no set was rendered when the game was saved. Unless set and camera are
    // both found, no camera is activated here.
    auto* set = RKObject::GetObjectByID<SetClass>(view.renderedSetID);
    if (const auto* camera = RKObject::GetObjectByID<CameraObjectClass>(view.cameraID); set && camera)
        set->SetActiveCamera(camera->GetName());
    PyEmbed_CallFunction("MissionLib", view.isViewscreenOn ? "SetViewscreenOn" : "ResetViewscreen");

    const SetClass* bridgeSet = g_kSetManager.GetSet("bridge");
    auto* bridge = bridgeSet ? Cast<BridgeObjectClass>(bridgeSet->GetObject("bridge")) : nullptr;
    // The bridge is given the alert level of the player's ship, so the ship decides what it shows.
    // Without a bridge set or a player nothing is done.
    if (const ShipClass* player = Game::GetCurrentPlayer(); bridge && player)
        bridge->ShowAlertLevel(player->GetAlertLevel());
}

// -- Failure ----------------------------------------------------------------------------------------------------------

void GameLoader::ReturnToMenu()
{
    // The sections let go of their contents first, and the program values from before the load
    // come back. Only then are the remaining objects deleted by ID, so that no manager still lists
    // them. The second call finds no kept values any more and leaves the program values as they
    // are.
    SaveSections::Clear();
    if (hasVacatedIDs) {
        RKObject::DestroyObjectsUpTo(file.highestID); // those that were read but never reached their owners
        SaveSections::Clear();                        // the events that their destructors have posted
    }
    TimeSliceProcess::ClearAll();
    RestartModules(game_loader::ReloadInterfaceResources);
    FinishReading();
    // The file's pause counter may have been read already. Its pauses belong to the deleted game,
    // and nothing would give them back at the menu.
    g_kVeldanModule.pauses = 0;
    g_kVeldanModule.ApplyPauseNow();

    PyEmbed_CallFunction(game_loader::MENU, "BuildInterface");
    localMachine.SetLoading(false);
    TopWindow* top = TopWindow::GetTopWindow();
    if (MainWindow* menu = top ? top->FindMainWindow(MWT_OPTIONS) : nullptr; menu && !menu->IsVisible())
        menu->SetVisible();
    game_loader::ReportFailedLoad();
}
