#include "app/VeldanModule.h"

#include "app/GraphicsModeInfo.h"
#include "app/InstallPaths.h"
#include "app/VarManagerClass.h"
#include "app/VeldanApp.h"
#include "engine/NiCamera.h"
#include "engine/NiRenderer.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKHandlerTable.h"
#include "framework/input/RKInputManager.h"
#include "screens/KeyboardBinding.h"
#include "script/PyEmbed_Import.h"
#include "ui/RKIconManager.h"
#include "ui/RKRootPane.h"

#include <stdexcept>

VeldanModule g_kVeldanModule;

VeldanModule::VeldanModule() = default;
VeldanModule::~VeldanModule() = default;

// --- Start and end ---

static void ExitProgram(RKRootPane*, RKEvent*) { VeldanApp::GetApp()->Quit(); }

void VeldanModule::Initialize()
{
    if (!PyEmbed_ImportModule("App"))
        throw std::runtime_error("The game's scripts are missing or broken: module App cannot be used.");
    pauses = 0;
    isClient = isHost = true;
    isMultiplayer = false;
    VarManagerClass::RegisterHandlers();
    g_kEventManager.GetHandlers().Register<&ExitProgram>("VeldanModule::ExitProgramHandler");
    camera = new NiCamera;
    camera->SetRenderer(NiRenderer::GetCurrent());
    g_kIconManager.SetDisplayInfo(camera);

    // What these hold is made anew at each start, or stands for the program itself.
    PyEmbed_SetResidentModules(
        {"App", "AILogging", "Bridge.DBridgeProperties", "Bridge.EBridgeProperties", "GlobalPropertyTemplates"},
        {"Hardpoints.", "Icons.", "Multiplayer.", "ships."});
    PyEmbed_CallFunction("FixApp", "FixApp");
    PyEmbed_ImportModule("Autoexec");
    g_kKeyboardBinding.RebuildMappingFromFile("DefaultKeyboardBinding");
    g_kKeyboardBinding.RebuildMappingFromFile(); // the player's own
    SetGamePath(FindGamePath().c_str());
    SetDataPath(FindDataPath(*gamePath).c_str());
}

void VeldanModule::PostInitialize()
{
    VarManagerClass::AddClassHandlers();
    GraphicsModeInfo::BuildCurrentMode();
    g_kInputManager.SetCenterMouse(true);

    RKHandlerTable::Of<RKRootPane>().AddHandler(ET_EXIT_PROGRAM, "VeldanModule::ExitProgramHandler");
    PyEmbed_CallFunction("SystemIcons", "SetVantoraCursor");
    PyEmbed_CallFunction("MainMenu.mainmenu", "BuildMainMenu");
}

void VeldanModule::Flush()
{
    TerminateNetwork();
    gameName = gamePath = dataPath = episodeSoundName = episodeSoundExtra = std::nullopt;
}

void VeldanModule::Terminate()
{
    GraphicsModeInfo::DeleteCurrentMode();
    camera = nullptr;
    PyEmbed_CallIfPresent("Autoexec", "Terminate");
}

void VeldanModule::BeforeMovieMode() { camera->SetRenderer(nullptr); }

void VeldanModule::AfterMovieMode(NiRenderer* renderer) { camera->SetRenderer(renderer); }

// --- Pause ---

void VeldanModule::Pause(bool on)
{
    if (isMultiplayer)
        return;
    if (on) {
        ++pauses;
        VeldanApp::GetApp()->SetPause(true);
        g_kInputManager.PauseMouseCursorMoveTo();
        return;
    }
    pauses = pauses > 0 ? pauses - 1 : 0;
    if (pauses == 0)
        VeldanApp::GetApp()->SetPause(false);
    g_kInputManager.ResumeMouseCursorMoveTo();
}

void VeldanModule::ForceUnpause()
{
    while (pauses > 0 && !isMultiplayer)
        Pause(false);
}
