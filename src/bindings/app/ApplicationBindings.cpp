/*
 * Exposes the application object and the game module to scripts through two function tables, which
 * AddApplicationBindings turns into classes. Many rows of the module's table take the module only
 * as receiver and work on gameClock, localMachine, RKNetwork, MissionStates or the VeldanApp
 * instance. Rows that go through VeldanApp::GetApp() use its result at once, so the application
 * must exist before a script calls them. Both unit conversions read the global kilometersPerUnit:
 * at 0.5, 10 units give 5 kilometers and 5 kilometers give 10 units, while at 0 the conversion to
 * units returns 0 instead of dividing.
 */
#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/saves/MissionStates.h"
#include "engine/scene/NiCamera.h"
#include "framework/GameClock.h"
#include "framework/LocalMachine.h"
#include "framework/ProgramConstants.h"
#include "match/lobby/GameSpy.h"
#include "network/RKNetwork.h"
#include "script/binding/Bindings.h"
#include "world/WorldScale.h"

namespace Bindings {

// The maker in the first row returns null, so constructing this class from a script produces no
// second application. GetApp is static and therefore bound with function, which lets a script call
// it before it holds any instance; the method rows need a VeldanApp to act on.
constexpr ScriptFunction applicationFunctions[] = {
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

// Field is a pointer to member fixed at compile time, so each instantiation is a plain function
// with its own address, which is what method needs as a template argument.
// GetRule<&FriendlyFire::warning>, for example, returns module.friendlyFire.warning and is bound
// as GetFriendlyFireWarningPoints.
template <float VeldanModule::FriendlyFire::* Field> static float GetRule(const VeldanModule& module)
{
    return module.friendlyFire.*Field;
}
// Stores the value as given, without a clamp or a comparison with the other rules. The script
// names of a pair need not match: FriendlyFire::most is read through GetFriendlyFireTolerance but
// written through SetMaxFriendlyFire, so go by the member in the row.
template <float VeldanModule::FriendlyFire::* Field> static void SetRule(VeldanModule& module, float value)
{
    module.friendlyFire.*Field = value;
}

// Load selects which TorpedoLoad member of the module is read, so the maximum load and the
// starbase load share this body. The type goes straight to TorpedoLoad::Get, which decides what an
// unknown one yields.
template <VeldanModule::TorpedoLoad VeldanModule::* Load>
static std::int32_t GetLoad(const VeldanModule& module, std::int32_t type)
{
    // The parentheses are required: a call binds tighter than .*, so without them the compiler
    // would look for Get on the pointer to member itself.
    return (module.*Load).Get(type);
}
// The writing counterpart of GetLoad. Nothing here compares the count with the other load, so
// setting the starbase load does not consult the maximum.
template <VeldanModule::TorpedoLoad VeldanModule::* Load>
static void SetLoad(VeldanModule& module, std::int32_t type, std::int32_t count)
{
    (module.*Load).Set(type, count);
}

// Lets a method of the global localMachine be bound as if it belonged to VeldanModule. The module
// parameter only supplies the receiver type and stays unnamed because it is not used. Arguments
// must be spelled out in the row, as in OnMachine<&LocalMachine::SetIsHost, bool>, since taking a
// function's address gives no call to deduce them from; without the bool the pack would be empty
// and the setter would get no value.
template <auto Function, class... Arguments> static auto OnMachine(const VeldanModule&, Arguments... arguments)
{
    // Returning a void expression is legal in a function whose deduced type is void, so this one
    // line serves getters and setters alike. Plain auto drops references, so results come back by
    // value.
    return (localMachine.*Function)(arguments...);
}

using FriendlyFire = VeldanModule::FriendlyFire;

// Scripts ask the game module for what belongs to the application.
constexpr ScriptFunction gameModuleFunctions[] = {
    method<&VeldanModule::RenderDefaultCamera>("RenderDefaultCamera"),
    method<&VeldanModule::GetCamera>("GetCamera"),

    method<+[](const VeldanModule&) { return gameClock.gameTime; }>("GetGameTime"),
    method<+[](const VeldanModule&, float seconds) { VeldanModule::SetGameTime(seconds); }>("SetGameTime"),
    method<+[](const VeldanModule&) { return gameClock.realTime; }>("GetRealTime"),
    method<+[](const VeldanModule&, float seconds) { VeldanApp::GetApp()->SetTimeRate(seconds); }>("SetTimeRate"),
    method<+[](const VeldanModule&, float scale) { VeldanApp::GetApp()->SetTimeScale(scale); }>("SetTimeScale"),
    method<+[](const VeldanModule&) { return VeldanApp::GetApp()->IsPaused(); }>("IsGamePaused"),
    method<&VeldanModule::Pause>("Pause"),
    method<&VeldanModule::ForceUnpause>("ForceUnpause"),

    method<+[](const VeldanModule&) { return VeldanApp::GetApp()->IsDirectStart(); }>("IsDirectStart"),
    method<+[](const VeldanModule&) { return VeldanApp::GetApp()->GetTestMenuState(); }>("GetTestMenuState"),
    method<&OnMachine<&LocalMachine::IsClient>>("IsClient"),
    method<&OnMachine<&LocalMachine::SetIsClient, bool>>("SetIsClient"),
    method<&OnMachine<&LocalMachine::IsHost>>("IsHost"),
    method<&OnMachine<&LocalMachine::SetIsHost, bool>>("SetIsHost"),
    method<&OnMachine<&LocalMachine::IsMultiplayer>>("IsMultiplayer"),
    method<&OnMachine<&LocalMachine::SetMultiplayer, bool>>("SetMultiplayer"),

    method<&VeldanModule::InitializeNetwork>("InitializeNetwork", 22101),
    method<&VeldanModule::TerminateNetwork>("TerminateNetwork"),
    method<+[](const VeldanModule&) { return RKNetwork::GetCurrent(); }>("GetNetwork"),
    method<&VeldanModule::CreateGameSpy>("CreateGameSpy"),
    method<&VeldanModule::TerminateGameSpy>("TerminateGameSpy"),
    method<&VeldanModule::GetGameSpy>("GetGameSpy"),
    method<+[](const VeldanModule&) { return VeldanModule::DetermineModemConnection(); }>("DetermineModemConnection"),
    method<&VeldanModule::IsModemConnection>("IsModemConnection"),

    method<&OnMachine<&LocalMachine::IsProcessingPackets>>("IsProcessingPackets"),
    method<&OnMachine<&LocalMachine::SetProcessingPackets, bool>>("SetProcessingPackets"),

    method<&OnMachine<&LocalMachine::IsLoading>>("IsLoading"),
    method<&VeldanModule::SaveToFile>("SaveToFile"),
    method<&VeldanModule::LoadFromFile>("LoadFromFile"),
    method<&VeldanModule::SetLoadFromFileName>("SetLoadFromFileName"),
    method<&VeldanModule::SetLoadFromFileName>("SetInternalLoadFileName"),
    method<&VeldanModule::GetSaveFilename>("GetSaveFilename"),
    method<&VeldanModule::GetLoadFilename>("GetLoadFilename"),
    method<&VeldanModule::GetSaveError>("GetSaveError"),
    method<+[](const VeldanModule&, const char* name) { return MissionStates::Save(name); }>("SaveMissionState"),
    method<+[](const VeldanModule&, const char* name) { return MissionStates::Load(name); }>("LoadMissionState"),

    {"CLIENT_RANGE", LocalMachine::CLIENT_RANGE},
    method<&OnMachine<&LocalMachine::GetPlayerNumber>>("GetPlayerNumber"),
    method<&OnMachine<&LocalMachine::SetPlayerNumber, std::int32_t>>("SetPlayerNumber"),
    method<&OnMachine<&LocalMachine::GetUnusedClientID>>("GetUnusedClientID"),
    method<&OnMachine<&LocalMachine::SetUnusedClientID, std::int32_t>>("SetUnusedClientID"),
    method<&OnMachine<&LocalMachine::IncrementClientID>>("IncrementClientID"),
    method<&OnMachine<&LocalMachine::IsIgnoreClientIDForObjectCreation>>("IsIgnoreClientIDForObjectCreation"),
    method<&OnMachine<&LocalMachine::SetIgnoreClientIDForObjectCreation, bool>>("SetIgnoreClientIDForObjectCreation"),

    method<&GetRule<&FriendlyFire::most>>("GetFriendlyFireTolerance"),
    method<&SetRule<&FriendlyFire::most>>("SetMaxFriendlyFire"),
    method<&GetRule<&FriendlyFire::current>>("GetCurrentFriendlyFire"),
    method<&SetRule<&FriendlyFire::current>>("SetCurrentFriendlyFire"),
    method<&GetRule<&FriendlyFire::warning>>("GetFriendlyFireWarningPoints"),
    method<&SetRule<&FriendlyFire::warning>>("SetFriendlyFireWarningPoints"),
    method<&GetRule<&FriendlyFire::tractorTime>>("GetFriendlyTractorTime"),
    method<&SetRule<&FriendlyFire::tractorTime>>("SetFriendlyTractorTime"),
    method<&GetRule<&FriendlyFire::tractorWarning>>("GetFriendlyTractorWarning"),
    method<&SetRule<&FriendlyFire::tractorWarning>>("SetFriendlyTractorWarning"),
    method<&GetRule<&FriendlyFire::mostTractorTime>>("GetMaxFriendlyTractorTime"),
    method<&SetRule<&FriendlyFire::mostTractorTime>>("SetMaxFriendlyTractorTime"),
    method<&GetLoad<&VeldanModule::maxTorpedoLoad>>("GetMaxTorpedoLoad"),
    method<&SetLoad<&VeldanModule::maxTorpedoLoad>>("SetMaxTorpedoLoad"),
    method<&GetLoad<&VeldanModule::starbaseTorpedoLoad>>("GetCurrentStarbaseTorpedoLoad"),
    method<&SetLoad<&VeldanModule::starbaseTorpedoLoad>>("SetCurrentStarbaseTorpedoLoad"),

    method<+[](const VeldanModule& module) { return RKString(module.GetCaptainName()); }>("GetCaptainName"),
    method<&VeldanModule::SetCaptainName>("SetCaptainName"),
    function<+[] { return g_kVeldanModule.GetNextEventType(); }>("GetNextEventType"),
    function<+[] { return GAME_VERSION; }>("GetGameVersion"),
    function<+[](float units) { return units * kilometersPerUnit; }>("ConvertGameUnitsToKilometers"),
    function<+[](float kilometers) { return kilometersPerUnit != 0 ? kilometers / kilometersPerUnit : 0; }>(
        "ConvertKilometersToGameUnits"),
    function<+[](float kilometers) { kilometersPerUnit = kilometers; }>("SetGameUnitConversionFactor"),

    method<&VeldanModule::GetGameName>("GetGameName"),
    method<&VeldanModule::SetGameName>("SetGameName"),
    method<&VeldanModule::GetGamePath>("GetGamePath"),
    method<&VeldanModule::SetGamePath>("SetGamePath"),
    method<&VeldanModule::GetDataPath>("GetDataPath"),
    method<&VeldanModule::SetDataPath>("SetDataPath"),
    method<&VeldanModule::LoadEpisodeSounds>("LoadEpisodeSounds", nullptr),
};

// Neither class offers scripts a way to make a new instance: the application's maker returns null
// and the module's table has no create row. SetLoadFromFileName and SetInternalLoadFileName are
// two script names for one method, so a call to either replaces what the other set.
void AddApplicationBindings()
{
    AddClass(scriptClass<VeldanApp>(applicationFunctions, SINGLETON));
    AddClass(scriptClass<VeldanModule>(gameModuleFunctions, SINGLETON));
    // Gives scripts the module object that serves as receiver for the method rows. The
    // GetNextEventType row is bound without a receiver and reads this same global directly.
    AddLinkedGlobals({
        linkedReadOnly(g_kVeldanModule, "g_kVeldanModule"),
    });
}

} // namespace Bindings
