/*
 * Runs the program from the opening of the window to the exit code. After `Initialize`, `Run`
 * alternates between `WaitForNextFrame`, which keeps the pace, and `RunPass`, which takes the
 * window's messages, advances the clocks with `Tick` and updates the modules. While a player
 * question is open, `StandStill` takes the place of the last two. `options` begins with the wishes
 * for the start and later holds the current screen mode, which the getters report. `Terminate`
 * stops the modules first, then lets go of the renderer and the window.
 */
#include "app/VeldanApp.h"

#include "app/Modules.h"
#include "app/VeldanModule.h"
#include "app/settings/GraphicsModeInfo.h"
#include "engine/images/NiImage.h"
#include "engine/renderer/NiAlphaAccumulator.h"
#include "engine/renderer/NiRenderer.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/LocalMachine.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/input/RKInputManager.h"
#include "framework/texts/RKConfigMapping.h"
#include "match/lobby/GameSpy.h"
#include "match/lobby/MatchSettings.h"
#include "match/lobby/MultiplayerWindow.h"
#include "models/ImageManagerClass.h"
#include "movies/RKMovieManager.h"
#include "network/NetworkModule.h"
#include "network/RKNetwork.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/MessageBox.h"
#include "platform/Window.h"
#include "platform/WindowMessage.h"
#include "platform/audio/AudioDevice.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/PlayerQuestion.h"
#include "script/PyEmbed.h"
#include "script/PyEmbed_Console.h"
#include "script/PyEmbed_State.h"
#include "script/RKPythonModule.h"
#include "sound/RKSoundManager.h"

#include <algorithm>
#include <cstdio>
#include <utility>

namespace veldan_app {

constexpr const char* TITLE = "Helmsreach";
constexpr double UNSEEN_INTERVAL = 1.0 / 60; // seconds from frame to frame where no screen sets the pace
constexpr double REFRESH_INTERVAL = 0.05;    // while a server list is refreshed

// An unknown name falls back to the first device with a message, an empty one without. The list
// must hold at least one device.
static const NiDeviceDescription& FindDevice(const std::string& name)
{
    const std::vector<NiDeviceDescription>& devices = NiRenderer::GetDevices();
    const auto found =
        std::find_if(devices.begin(), devices.end(), [&](const auto& device) { return device.name == name; });
    if (found != devices.end())
        return *found;
    if (!name.empty())
        std::fprintf(stderr, "There is no display device \"%s\"; using \"%s\".\n", name.c_str(),
                     devices.front().name.c_str());
    return devices.front();
}

} // namespace veldan_app

VeldanApp::VeldanApp(StartOptions options_) : options(std::move(options_))
{
    // `VeldanModule` uses `GetApp` without a test for null, so this has to be set before the
    // modules run.
    current = this;
    // Done here to be in force before `StoreDirectStart` sets the password.
    g_kConfigMapping.KeepInMemory("Multiplayer Options", "Password");
}

VeldanApp::~VeldanApp() { current = nullptr; }

int VeldanApp::Run()
{
    if (!Initialize())
        return 1;
    // Without a window nobody can host another match, so the program ends with the one that it was started for.
    const auto isUseful = [this] { return options.hasWindow || RKNetwork::GetCurrent(); };
    // `isUseful` is asked only after a pass: without a window, the match needs the event that
    // `StartDirectly` adds, and that takes a pass to be handled.
    do
        WaitForNextFrame();
    while (RunPass() && isUseful());
    // With a window this is 0; without one it is 1 if no network is left. It must be found before
    // `Terminate`, which stops the network module too.
    const int exitCode = isUseful() ? 0 : 1;
    Terminate();
    return exitCode;
}

// -- Start and end ----------------------------------------------------------------------------------------------------

bool VeldanApp::Initialize()
{
    if (options.kind == StartOptions::HOST_ONLY && options.mission.empty()) {
        std::fputs("A dedicated host needs a mission, such as Mission=Mission1.\n", stderr);
        return false;
    }
    // The window comes before the modules because `SystemModule` asks for the current one when it
    // starts.
    if (options.hasWindow && !(OpenWindow() && CreateFirstRenderer()))
        return false;
    if (!StartModules())
        return false;
    RKPythonModule::Get().SparePresentObjects();
    PyEmbed_NoteStart();
    PyEmbed_SetExceptionConsoleMode(options.hasWindow && !options.fullScreen);
    // Discard what was typed during loading, and let no time pass for the timers.
    TakeMessages();
    g_kInputManager.DropInput();
    // The first measurement fixes the zero of real time: `start` becomes now, so the real time and
    // the game step are both 0.
    UpdateTime();
    g_kRealtimeTimerManager.ShiftTimes(gameClock.realTime);
    g_kSystemWrapper.SetDefaultScreenShotPath("Screen Shots");
    if (IsDirectStart())
        StartDirectly();
    return true;
}

void VeldanApp::Terminate()
{
    StopModules();
    // Also takes the renderer from the image manager, while the window still exists.
    SetRenderer(nullptr);
    window.reset();
}

bool VeldanApp::OpenWindow()
{
    std::string error;
    window = Window::Open(veldan_app::TITLE, options.width, options.height, options.fullScreen, error);
    if (!window)
        ShowMessageBox(veldan_app::TITLE, error);
    return window != nullptr;
}

bool VeldanApp::CreateFirstRenderer()
{
    // A full-screen mode keeps the size that was asked for; only a window is fitted to the
    // desktop.
    if (!options.fullScreen)
        FitToDesktop(options.width, options.height);
    if (CreateRenderer(options.fullScreen, options.width, options.height, options.depth,
                       veldan_app::FindDevice(options.device)))
        return true;
    ShowMessageBox("Renderer Creation Failure",
                   Format("D3D Render Creation Error\nError string from renderer was:\n\"%s\"\n",
                          NiRenderer::GetLastError().c_str()));
    return false;
}

bool VeldanApp::CreateRenderer(bool fullScreen, int width, int height, int colorDepth,
                               const NiDeviceDescription& device)
{
    // The new renderer is created before `SetRenderer` lets go of the old one, so both exist for a
    // moment. A color depth of 32 passes 16 as the fourth argument, a depth of 16 passes 0.
    SetRenderer(NiRenderer::Create(fullScreen, width, height, colorDepth > 16 ? 16 : 0, &device));
    if (!renderer)
        return false;
    // Written only after success, so that after a failure the getters still report the last mode
    // that worked.
    options.fullScreen = fullScreen, options.depth = colorDepth;
    options.width = width, options.height = height;
    NiImage::SetMipMapDefault(true);
    renderer->SetAccumulator(new NiAlphaAccumulator);
    renderer->SetBackgroundColor({0, 0, 0});
    renderer->Clear(NiRenderer::CLEAR_ALL);
    renderer->Present();
    return true;
}

// Joining stores "Internet Client" as 1 and "Internet Host" as 0, hosting the reverse. The address
// and player name are stored only for a join, the mission only for a host.
void VeldanApp::StoreDirectStart() const
{
    constexpr const char* section = "Multiplayer Options";
    const bool isJoin = options.kind == StartOptions::JOIN;
    g_kConfigMapping.SetIntValue(section, "Internet Client", isJoin);
    g_kConfigMapping.SetIntValue(section, "Internet Host", !isJoin);
    if (isJoin) {
        g_kConfigMapping.SetStringValue(section, "Direct Join Address", options.address);
        g_kConfigMapping.SetStringValue(section, "Player Name", options.playerName);
    } else {
        g_kConfigMapping.SetIntValue(section, "Dedicated Server", options.kind == StartOptions::HOST_ONLY);
        MatchSettings::SetMission(MatchSettings::GetMissionModule(options.mission));
    }
    g_kConfigMapping.SetStringValue(section, "Password", options.password);
}

// Joins or hosts the match that the command line names, as if the player had done so in the lobby.
void VeldanApp::StartDirectly() const
{
    const bool isJoin = options.kind == StartOptions::JOIN;
    StoreDirectStart();
    // These calls build the menu and switch to the pane in which `Find` looks for the lobby below.
    // If it finds none, no start event is sent.
    PyEmbed_CallFunction("MainMenu.mainmenu", "BuildInterface");
    PyEmbed_CallFunction("MainMenu.mainmenu", "SwitchMiddlePane", "Multiplayer");
    localMachine.SetMultiplayer(true);
    // `JOIN` makes this machine a client only, `HOST_ONLY` a host only, and another direct start
    // makes it both.
    localMachine.SetIsClient(options.kind != StartOptions::HOST_ONLY);
    localMachine.SetIsHost(!isJoin);
    if (MultiplayerWindow* lobby = MultiplayerWindow::Find()) {
        lobby->SetDirectJoin(isJoin);
        g_kEventManager.AddEvent(NewEvent(ET_START, nullptr, lobby));
    }
}

// -- The frame --------------------------------------------------------------------------------------------------------

void VeldanApp::WaitForNextFrame()
{
    const bool isSeen = window && window->IsShown() && !g_kVeldanModule.IsMinimized();
    // With no rate set and the window in sight, the interval is 0 and vertical sync does the
    // waiting. A rate that was set counts in either case.
    double interval = frameInterval > 0 || isSeen ? frameInterval : veldan_app::UNSEEN_INTERVAL;
    // The longer interval wins: a limit of 60 frames drops to 20 during a refresh, while a limit
    // of 10 stays.
    if (const GameSpy* listing = g_kVeldanModule.GetGameSpy(); listing && listing->IsRefreshing())
        interval = std::max(interval, veldan_app::REFRESH_INTERVAL);
    // A frame that came a little late does not delay the next one, or a 60 Hz screen would show 30 frames.
    const double now = Clock::Seconds();
    // With an interval of 0.02 and a frame due at 1.00, a call at 1.03 gives 1.02: no sleep, and
    // the next frame is due at 1.04, so the delay is made up. After a hitch until 5.00 it gives
    // 4.98, so at most one interval is made up and no burst of frames follows.
    nextFrame = std::max(nextFrame + interval, now - interval);
    if (nextFrame > now)
        Clock::Sleep(nextFrame - now);
}

bool VeldanApp::RunPass()
{
    TakeMessages();
    // `Quit` only sets this flag. If it is called during the update below, that frame is still
    // completed and the next pass ends the program.
    if (isQuitting)
        return false;
    if (PlayerQuestion::Update()) {
        StandStill();
        return true;
    }
    Tick();
    RKModule::UpdateAll();
    return true;
}

// Only the clocks of the outside world go on: sound, and the connection to others.
void VeldanApp::StandStill()
{
    AudioDevice::Update();
    // The connection is kept up, but messages are held back meanwhile, since the game is not being
    // updated.
    RKNetwork::HoldMessages(true);
    NetworkModule::Get().Update();
    RKNetwork::HoldMessages(false);
    // Without this and the shift of the timers, the whole wait would count as elapsed time once
    // the question is answered.
    SkipElapsedTime();
    g_kRealtimeTimerManager.ShiftTimes(gameClock.realTime);
    g_kVeldanModule.Draw();
}

void VeldanApp::TakeMessages()
{
    WindowMessage message;
    while (NextMessage(message)) {
        switch (message.kind) {
        case WindowMessage::QUIT: Quit(); break;
        case WindowMessage::CLOSE: AskToQuit(); break;
        // Minimizing pauses the game, except in a multiplayer match; see
        // `VeldanModule::ShallPause`.
        case WindowMessage::VISIBILITY: g_kVeldanModule.SetMinimized(!message.active); break;
        case WindowMessage::SIZE: OnSize(); break;
        case WindowMessage::ACTIVATION: g_kMovieManager.SetActive(message.active); break;
        case WindowMessage::OTHER: break;
        }
    }
}

// Without a top window to put the question, or during a movie, the program quits unasked.
void VeldanApp::AskToQuit()
{
    TopWindow* top = TopWindow::GetTopWindow();
    if (top && !g_kMovieManager.IsMovieMode())
        top->AskToQuit();
    else
        Quit();
}

void VeldanApp::OnSize()
{
    // Without a current mode, these two keep their last values; the size is taken from the
    // renderer either way.
    if (const GraphicsModeInfo* mode = GraphicsModeInfo::GetCurrentMode()) {
        options.fullScreen = !mode->windowed;
        options.depth = mode->colorDepth;
    }
    options.width = NiRenderer::GetCurrentWidth(); // a change of mode is complete before its size message is read
    options.height = NiRenderer::GetCurrentHeight();
    SnapToLayout(options.width, options.height);
}

// Sounds react at once, while the base class only notes a request for the next `Tick`.
void VeldanApp::SetPause(bool pause)
{
    RKApplication::SetPause(pause);
    if (pause)
        g_kSoundManager.PauseAllSounds();
    else
        g_kSoundManager.UnpauseAllSounds();
}

// The frame that ends a pause still has a step of 0; game time moves again with the one after it.
void VeldanApp::OnResume() { gameClock.gameStep = 0; }

// -- Screen -----------------------------------------------------------------------------------------------------------

const char* VeldanApp::GetDeviceDesc() const
{
    return renderer ? renderer->GetDeviceDescription().name.c_str() : nullptr;
}

void VeldanApp::SetRenderer(NiRenderer* newRenderer)
{
    // The counted pointer lets go of the previous renderer here.
    renderer = newRenderer;
    g_kImageManager.SetRenderer(newRenderer);
}

void VeldanApp::SetFrameRate(float framesPerSecond)
{
    constexpr float lowestRate = 0.00001f;
    constexpr double unlimited = 0.00001; // seconds
    // In `frameInterval`, 0 means that no rate was set, so "no limit" needs a tiny interval
    // instead. A limit of 50 gives 0.02 seconds.
    frameInterval = framesPerSecond < lowestRate ? unlimited : 1 / static_cast<double>(framesPerSecond);
}
