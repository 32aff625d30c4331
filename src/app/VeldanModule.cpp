#include "app/VeldanModule.h"

#include "app/VeldanApp.h"
#include "engine/NiCamera.h"
#include "engine/NiRenderer.h"
#include "framework/GameClock.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TimeSliceProcess.h"
#include "framework/input/RKInputManager.h"
#include "script/PyEmbed_Import.h"
#include "script/RKPythonModule.h"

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
    camera = new NiCamera;
    camera->SetRenderer(NiRenderer::GetCurrent());

    if (!PyEmbed_ImportModule("App"))
        throw std::runtime_error("The game's scripts are missing or broken: module App cannot be used.");
    PyEmbed_CallFunction("FixApp", "FixApp");
    PyEmbed_ImportModule("Autoexec");
}

void VeldanModule::PostInitialize()
{
    // Input has somebody to go to, and scripts somebody to listen to, before there is an interface.
    if (!RKObject::GetObjectByID(RKObject::ID_ROOT_PANE))
        new RKEventHandlerObject(RKObject::ID_ROOT_PANE);
    g_kInputManager.SetCenterMouse(true);
}

void VeldanModule::Terminate()
{
    camera = nullptr;
    PyEmbed_CallIfPresent("Autoexec", "Terminate");
    delete RKObject::GetObjectByID(RKObject::ID_ROOT_PANE);
}

void VeldanModule::BeforeMovieMode() { camera->SetRenderer(nullptr); }

void VeldanModule::AfterMovieMode(NiRenderer* renderer) { camera->SetRenderer(renderer); }

// --- Frame ---

void VeldanModule::Update()
{
    g_kSystemWrapper.UpdateFrameTime();
    g_kTimerManager.Update(gameClock.gameTime);
    g_kRealtimeTimerManager.Update(gameClock.realTime);
    g_kEventManager.ProcessEvents();
    TimeSliceProcess::UpdateAll();
    RenderDefaultCamera();
    RKPythonModule::Get().CollectYoung();
}

void VeldanModule::RenderDefaultCamera()
{
    NiRenderer* renderer = camera->GetRenderer();
    if (!renderer)
        return;
    renderer->SetBackgroundColor({0, 0, 0});
    camera->Clear(NiRenderer::CLEAR_ALL);
    renderer->BeginFrame(camera);
    camera->Draw();
    renderer->EndFrame();
    renderer->Present();
}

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
