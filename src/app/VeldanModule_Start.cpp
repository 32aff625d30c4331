/*
 * Starts and ends the game module. Initialize resets the rules, creates the camera and has
 * StartScripts prepare scripts, paths and keys; PostInitialize then builds the graphics mode and
 * the windows, and needs that camera. Flush ends the running game and the network, after which
 * Terminate releases the camera and the remaining graphics.
 */
#include "app/VeldanModule.h"
#include "ai/AIScheduler.h"
#include "app/VeldanApp.h"
#include "app/campaign/Game.h"
#include "app/campaign/VarManagerClass.h"
#include "app/settings/GraphicsMenuInfo.h"
#include "app/settings/GraphicsModeInfo.h"
#include "app/settings/InstallPaths.h"
#include "effects/particles/TextureAnimManager.h"
#include "effects/scene/RKDimmerController.h"
#include "effects/scenery/LensFlare.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "framework/LocalMachine.h"
#include "framework/input/RKInputManager.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "geometry/voxels/NiBinaryVoxelExtraData.h"
#include "models/ImageManagerClass.h"
#include "models/RKModelManager.h"
#include "screens/TopWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed_Import.h"
#include "ships/subsystems/RepairSubsystem.h"
#include "ships/subsystems/SensorSubsystem.h"
#include "ui/RKRootPane.h"
#include "ui/drawing/RKIconManager.h"
#include "widgets/KeyboardBinding.h"
#include "world/lod/LODModelManager.h"
#include "world/sets/SetClass.h"

#include <stdexcept>

void VeldanModule::Initialize()
{
    // The one script import whose failure stops the start. The results of the later script calls
    // are not looked at.
    if (!PyEmbed_ImportModule("App"))
        throw std::runtime_error("The game's scripts are missing or broken: module App cannot be used.");
    RKDimmerController::RegisterLoader();
    NiBinaryVoxelExtraData::RegisterLoader();
    // The module is a global object, so its member initializers run only once and a further start
    // has to restore the values here. Assigning {} to friendlyFire brings back its defaults, such
    // as 5000 for most. The counter eventTypes is not reset, so numbers already handed out are not
    // given again too early.
    pauses = 0;
    localMachine = {};
    friendlyFire = {};
    maxTorpedoLoad = starbaseTorpedoLoad = {};
    camera = new NiCamera;
    camera->SetRenderer(NiRenderer::GetCurrent());
    g_kIconManager.SetDisplayInfo(camera);
    StartScripts();
}

void VeldanModule::StartScripts()
{
    // What these hold is created again at each start, or stands for the program itself. Not every installation has a
    // KeyboardBinding: the program writes it when the player changes the keys.
    PyEmbed_SetResidentModules({"App", "AILogging", "Bridge.DBridgeProperties", "Bridge.EBridgeProperties",
                                "GlobalPropertyTemplates", "KeyboardBinding", "KeyConfig"},
                               {"Hardpoints.", "Icons.", "Multiplayer.", "ships."});
    PyEmbed_CallFunction("FixApp", "FixApp");
    PyEmbed_ImportModule("Autoexec");
    PyEmbed_CallFunction("loadsplash", "RemoveSplashScreen");
    g_kVarManager.SetStringVariable("Multiplayer", "Mission", "Multiplayer.Episode.Mission1.Mission1");
    // The order matters: FindDataPath reads the game path that was just set, and LoadSounds below
    // needs the data path. Flush empties both, so each start sets them anew.
    SetGamePath(FindGamePath().c_str());
    SetDataPath(FindDataPath(*gamePath).c_str());
    if (const char* device = VeldanApp::GetApp()->GetDeviceDesc())
        PyEmbed_CallFunction("MainMenu.CardSpecificSetup", "ResChanged", device);
    PyEmbed_CallFunction("LoadInterface", "LoadSounds");
    // Defaults first, then the player's keys; the other way round the defaults would have the last
    // word.
    g_kKeyboardBinding.RebuildMappingFromFile("DefaultKeyboardBinding");
    g_kKeyboardBinding.RebuildMappingFromFile(); // the player's own
}

// Runs again in every load. The earlier modules have filled the handler tables, so events that these scripts send are
// handled.
void VeldanModule::PostInitialize()
{
    SensorSubsystem::FollowPlayer();
    RepairSubsystem::FollowPlayer();
    // The root window outlives a load, so the previous windows must go before new ones are added
    // below.
    g_kRootWindow.KillChildren();
    PyEmbed_CallFunction("SystemIcons", "SetVantoraCursor");
    GraphicsModeInfo::BuildCurrentMode();
    PyEmbed_CallFunction(GraphicsModeInfo::GetCurrentMode()->GetVexilModule(), "Switch");
    PyEmbed_CallFunction("Display", "Initialize");

    constexpr const char* menu = "MainMenu.mainmenu";
    PyEmbed_CallFunction(menu, "LoadConfigPart1");
    // The configuration is read in two parts around this: the first before the new TopWindow
    // exists, the second after it has been initialized.
    auto* top = new TopWindow;
    g_kRootWindow.AddChild(top);
    g_kRootWindow.AddChild(new ReticleManagerWindow);
    top->Initialize();
    PyEmbed_RunString("from SimpleAPI import *");
    PyEmbed_CallFunction(menu, "LoadConfigPart2");
    // Only the first start plays the movies, and not if it is a direct one. Otherwise, as after a
    // load, AfterMovieMode is called here to give the camera its renderer and load the icons.
    if (!wasShown && !VeldanApp::GetApp()->IsDirectStart())
        PyEmbed_CallFunction(menu, "PlayOpeningMovies");
    else
        AfterMovieMode(VeldanApp::GetApp()->GetRenderer());
    wasShown = true;
    g_kInputManager.SetCenterMouse(true);
}

// Ends the game at once, while the other modules still exist.
void VeldanModule::Flush()
{
    // With lastGameFileName empty, a load request without a name does nothing, and without
    // gameName LoadEpisodeSounds returns false.
    lastGameFileName = gameName = gamePath = dataPath = episodeSoundName = episodeSoundExtra = {};
    AIScheduler::Get().RemoveAll();
    if (Game* game = Game::GetCurrentGame())
        game->Terminate(nullptr);
    AIScheduler::Get().Clear(); // the nodes that scripts made and never gave to an object
    g_kLODModelManager.ForgetAll();
    // The exchange empties the menu's member before the database is unloaded, so the menu does not
    // keep a reference to it.
    g_kLocalizationManager.Unload(std::exchange(GraphicsMenuInfo::Get().ms_pDatabase, {}));
    g_kModelManager.FreeAllModels();
    g_kImageManager.FreeAll();
    // Comes after the game has ended, because on a machine that is not the host this also sets the
    // game clock to 0.
    TerminateNetwork();
}

void VeldanModule::Terminate()
{
    GraphicsModeInfo::DeleteCurrentMode();
    // From here until the next Initialize, the movie mode methods and RenderDefaultCamera must not
    // be called: they use the camera without a test.
    camera = nullptr;
    PyEmbed_CallFunction("LoadInterface", "UnloadSounds");
    PyEmbed_CallIfPresent("Autoexec", "Terminate");
    LensFlare::DeleteAll();
    g_kTextureAnimManager.DeleteAll();
    SetClass::ResetGlow(nullptr);
}

void VeldanModule::BeforeMovieMode() { camera->SetRenderer(nullptr); }

void VeldanModule::AfterMovieMode(NiRenderer* renderer)
{
    camera->SetRenderer(renderer);
    // The comparison makes the script's argument exactly 1 or 0, whichever bit TRUE_COLOR is.
    if (renderer) // the answer would change the kind of depth buffer, and there is one
        PyEmbed_CallFunction("MainMenu.CardSpecificSetup", "ForceZBuffering", VeldanApp::GetApp()->GetDeviceDesc(),
                             std::int32_t{(renderer->GetFlags() & NiRenderer::TRUE_COLOR) != 0});
    g_kIconManager.ReloadIconGroups(); // the screen may have another size
}
