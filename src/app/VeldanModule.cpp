#include "app/VeldanModule.h"

#include "app/VarManagerClass.h"
#include "app/VeldanApp.h"
#include "engine/NiCamera.h"
#include "engine/NiRenderer.h"
#include "framework/input/RKInputManager.h"
#include "script/PyEmbed_Import.h"
#include "ui/RKIconManager.h"

#include <stdexcept>

VeldanModule g_kVeldanModule;

VeldanModule::VeldanModule() = default;
VeldanModule::~VeldanModule() = default;

// --- Start and end ---

void VeldanModule::Initialize()
{
    pauses = 0;
    isClient = isHost = true;
    isMultiplayer = false;
    VarManagerClass::RegisterHandlers();
    camera = new NiCamera;
    camera->SetRenderer(NiRenderer::GetCurrent());
    g_kIconManager.SetDisplayInfo(camera);

    // What these hold is made anew at each start, or stands for the program itself.
    PyEmbed_SetResidentModules(
        {"App", "AILogging", "Bridge.DBridgeProperties", "Bridge.EBridgeProperties", "GlobalPropertyTemplates"},
        {"Hardpoints.", "Icons.", "Multiplayer.", "ships."});
    if (!PyEmbed_ImportModule("App"))
        throw std::runtime_error("The game's scripts are missing or broken: module App cannot be used.");
    PyEmbed_CallFunction("FixApp", "FixApp");
    PyEmbed_ImportModule("Autoexec");
}

void VeldanModule::PostInitialize()
{
    VarManagerClass::AddClassHandlers();
    g_kInputManager.SetCenterMouse(true);
}

void VeldanModule::Terminate()
{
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
