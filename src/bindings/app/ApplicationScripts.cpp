/*
 * Defines the script classes of the application and the game module as constant objects, which
 * other code reaches through extern declarations, as the appTables list in AppBindings.cpp does.
 * The module's table also answers for time, pausing and start state, which its rows take from
 * gameClock or from the VeldanApp instance. Client, host and multiplayer state come from
 * VeldanModule's own methods. Rows that call VeldanApp::GetApp() use the result at once, so the
 * application has to exist by the time a script reaches them.
 */
#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "engine/NiCamera.h"
#include "framework/GameClock.h"
#include "network/RKNetwork.h"
#include "script/ScriptTable.h"

namespace Bindings {

// Constructing the class from a script yields null; the running instance is reached through
// GetApp, which is bound without a receiver.
static constexpr ScriptFunction applicationFunctions[] = {
    create<+[]() -> VeldanApp* { return nullptr; }>(), // there is one already
    function<&VeldanApp::GetApp>("GetApp"),
    method<&VeldanApp::IsFullscreen>("IsFullscreen"),
    method<&VeldanApp::GetWidth>("GetWidth"),
    method<&VeldanApp::GetHeight>("GetHeight"),
    method<&VeldanApp::GetBitDepth>("GetBitDepth"),
    method<&VeldanApp::GetDeviceDesc>("GetDeviceDesc"),
    method<&VeldanApp::IsDirectStart>("IsDirectStart"),
    method<&VeldanApp::GetTestMenuState>("GetTestMenuState"),
    method<&VeldanApp::SetTestMenuState>("SetTestMenuState"),
    method<&VeldanApp::SetFrameRate>("SetFrameRate"),
};
// The extern gives this const object external linkage; without it the name would be private to
// this file and the declarations elsewhere would not link. With constinit the build fails if the
// object can't be initialized at compile time, so it is complete before any dynamic initializer
// runs, whatever the order of the files.
extern constinit const ScriptClass applicationScript = scriptClass<VeldanApp>(applicationFunctions, SINGLETON);

// Scripts ask the game module for what belongs to the application.
static constexpr ScriptFunction gameModuleFunctions[] = {
    method<&VeldanModule::RenderDefaultCamera>("RenderDefaultCamera"),
    method<&VeldanModule::GetCamera>("GetCamera"),

    method<+[](const VeldanModule&) { return gameClock.gameTime; }>("GetGameTime"),
    method<+[](const VeldanModule&, float seconds) { VeldanApp::GetApp()->SetGameTime(seconds); }>("SetGameTime"),
    method<+[](const VeldanModule&) { return gameClock.realTime; }>("GetRealTime"),
    method<+[](const VeldanModule&, float seconds) { VeldanApp::GetApp()->SetTimeRate(seconds); }>("SetTimeRate"),
    method<+[](const VeldanModule&, float scale) { VeldanApp::GetApp()->SetTimeScale(scale); }>("SetTimeScale"),
    method<+[](const VeldanModule&) { return VeldanApp::GetApp()->IsPaused(); }>("IsGamePaused"),
    method<&VeldanModule::Pause>("Pause"),
    method<&VeldanModule::ForceUnpause>("ForceUnpause"),

    method<+[](const VeldanModule&) { return VeldanApp::GetApp()->IsDirectStart(); }>("IsDirectStart"),
    method<+[](const VeldanModule&) { return VeldanApp::GetApp()->GetTestMenuState(); }>("GetTestMenuState"),
    method<&VeldanModule::IsClient>("IsClient"),
    method<&VeldanModule::SetIsClient>("SetIsClient"),
    method<&VeldanModule::IsHost>("IsHost"),
    method<&VeldanModule::SetIsHost>("SetIsHost"),
    method<&VeldanModule::IsMultiplayer>("IsMultiplayer"),
    method<&VeldanModule::SetMultiplayer>("SetMultiplayer"),

    method<&VeldanModule::InitializeNetwork>("InitializeNetwork", 22101),
    method<&VeldanModule::TerminateNetwork>("TerminateNetwork"),
    method<&VeldanModule::GetNetwork>("GetNetwork"),
    method<+[](const VeldanModule&) { return VeldanModule::DetermineModemConnection(); }>("DetermineModemConnection"),
    method<&VeldanModule::IsModemConnection>("IsModemConnection"),

    method<&VeldanModule::GetGameName>("GetGameName"),
    method<&VeldanModule::SetGameName>("SetGameName"),
    method<&VeldanModule::GetGamePath>("GetGamePath"),
    method<&VeldanModule::SetGamePath>("SetGamePath"),
    method<&VeldanModule::GetDataPath>("GetDataPath"),
    method<&VeldanModule::SetDataPath>("SetDataPath"),
    method<&VeldanModule::LoadEpisodeSounds>("LoadEpisodeSounds", nullptr),
};
// The table above has static storage, so its address is a constant expression and may be used in
// this constinit initializer. It also stays valid for as long as the class object that was built
// from it.
extern constinit const ScriptClass gameModuleScript = scriptClass<VeldanModule>(gameModuleFunctions, SINGLETON);

} // namespace Bindings
