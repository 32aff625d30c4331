/*
 * Exposes the campaign to scripts: script objects, the game, its episodes and missions, and the
 * actions that change the rendered set or load an episode or mission. A script can walk down from
 * GetCurrentGame through GetCurrentEpisode to GetCurrentMission, and from there reach the
 * mission's groups. Most rows bind a C++ method directly; SetMultipliers and GetGroup adapt those
 * whose parameters or results scripts could not use as they are. AddGameBindings registers all the
 * tables.
 */
#include "app/campaign/ChangeRenderedSetAction.h"
#include "app/campaign/Episode.h"
#include "app/campaign/LoadScriptObjectAction.h"
#include "app/campaign/Mission.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "script/binding/Bindings.h"
#include "ships/ShipClass.h"
#include "sound/RKSound.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectGroup.h"
#include "world/sets/SetClass.h"

// A script object of which the reference of the module App says that it is a group.
struct GroupObject : ScriptRef {};
// Inherits the conversion of ScriptRef unchanged and replaces only the declared result type, so
// that the reference is announced as an ObjectGroup. It must come before the rows that bind
// GetGroup, since they return a GroupObject.
template <> struct ScriptCodes::Code<GroupObject> : Code<ScriptRef> {
    static constexpr ScriptType result{ScriptKind::SCRIPT, &ObjectGroup::ms_RTTI};
};

namespace Bindings {

constexpr ScriptFunction scriptObjectFunctions[] = {
    create<ScriptObject, const char*, std::int32_t>(0),
    method<&ScriptObject::PreLoadAssets>("PreLoadAssets"),
    method<&ScriptObject::Initialize>("Initialize", nullptr),
    method<&ScriptObject::Load>("Load"),
    method<&ScriptObject::OnIdle>("OnIdle"),
    method<&ScriptObject::Unload>("Unload"),
    method<&ScriptObject::Terminate>("Terminate", nullptr),
    method<&ScriptObject::GetScript>("GetScript"),
    method<&ScriptObject::SetOnIdleFunc>("SetOnIdleFunc"),
    method<&ScriptObject::AddPersistentModule>("AddPersistentModule"),
    method<&ScriptObject::AreAssetsLoaded>("AreAssetsLoaded"),
    method<&ScriptObject::SetAssetsLoaded>("SetAssetsLoaded"),
    method<&ScriptObject::GetInstanceNextEventType>("GetInstanceNextEventType"),
    method<&ScriptObject::SetEventCount>("SetEventCount"),
    method<&ScriptObject::SetDatabase>("SetDatabase"),
    method<&ScriptObject::GetDatabase>("GetDatabase"),
    method<&ScriptObject::LoadSound>("LoadSound", RKSound::LS_STREAMED),
    method<&ScriptObject::LoadDatabaseSound>("LoadDatabaseSound", RKSound::LS_STREAMED),
};

// Offensive and defensive, level by level.
template <void (*Set)(const Game::Multipliers (&)[Game::DIFFICULTIES])>
static void SetMultipliers(float easyOffensive, float easyDefensive, float offensive, float defensive,
                           float hardOffensive, float hardDefensive)
{
    // The braces build a temporary array, one pair per level in the order easy, middle, hard, that
    // lives only until Set returns, so Set must copy what it keeps. Arguments 1.5, 1.2, 1, 1, 0.8,
    // 0.7 become {1.5, 1.2}, {1, 1}, {0.8, 0.7}. Should DIFFICULTIES grow, this would still
    // compile with the extra levels filled by default, so extend the parameters along with it.
    Set({{easyOffensive, easyDefensive}, {offensive, defensive}, {hardOffensive, hardDefensive}});
}

// Rows bound with function, such as Create, GetCurrentGame and those for difficulty, work without
// a Game object, while those bound with method need one. The two multiplier getters each pick one
// field from GetDifficultyMultipliers(), which takes no level, so a script can't ask for a
// particular one.
constexpr ScriptFunction gameFunctions[] = {
    {"EASY", Game::EASY},
    {"MEDIUM", Game::MEDIUM},
    {"HARD", Game::HARD},
    function<&Game::Create>("Create"),
    function<&Game::GetCurrentGame>("GetCurrentGame"),
    function<&Game::GetCurrentPlayer>("GetCurrentPlayer"),
    function<&Game::GetNextEventType>("GetNextEventType"),
    method<&Game::LoadEpisode>("LoadEpisode", nullptr),
    method<&Game::GetCurrentEpisode>("GetCurrentEpisode"),
    method<&Game::SetPreLoadDoneEvent>("SetPreLoadDoneEvent"),
    method<&Game::LoadSoundInGroup>("LoadSoundInGroup", RKSound::LS_STREAMED),
    method<&Game::LoadDatabaseSoundInGroup>("LoadDatabaseSoundInGroup", RKSound::LS_STREAMED),
    method<&Game::GetPlayer>("GetPlayer"),
    method<&Game::SetPlayer>("SetPlayer"),
    method<&Game::GetPlayerSet>("GetPlayerSet"),
    method<&Game::GetPlayerCamera>("GetPlayerCamera"),
    method<&Game::GetPlayerGroup>("GetPlayerGroup"),
    method<&Game::InGodMode>("InGodMode"),
    method<&Game::SetGodMode>("SetGodMode"),
    method<&Game::GetScore>("GetScore"),
    method<&Game::GetRating>("GetRating"),
    method<&Game::GetKills>("GetKills"),
    method<&Game::GetTorpsFired>("GetTorpsFired"),
    method<&Game::GetTorpsHit>("GetTorpsHit"),
    method<&Game::GetLastSavedGame>("GetLastSavedGame"),
    method<&Game::SetLastSavedGame>("SetLastSavedGame"),
    function<&Game::GetDifficulty>("GetDifficulty"),
    function<&Game::SetDifficulty>("SetDifficulty"),
    function<&Game::SetDifficultyReallyIMeanIt>("SetDifficultyReallyIMeanIt"),
    function<&SetMultipliers<&Game::SetDifficultyMultipliers>>("SetDifficultyMultipliers"),
    function<&SetMultipliers<&Game::SetDefaultDifficultyMultipliers>>("SetDefaultDifficultyMultipliers"),
    function<+[] { return Game::GetDifficultyMultipliers().offensive; }>("GetOffensiveDifficultyMultiplier"),
    function<+[] { return Game::GetDifficultyMultipliers().defensive; }>("GetDefensiveDifficultyMultiplier"),
    function<&Game::GetPlayerHardpointFileName>("GetPlayerHardpointFileName"),
    function<&Game::SetPlayerHardpointFileName>("SetPlayerHardpointFileName"),
};

// Mission loading sits on the episode just as episode loading sits on the game, so a script needs
// the episode object before it can load or fetch a mission.
constexpr ScriptFunction episodeFunctions[] = {
    function<&Episode::GetNextEventType>("GetNextEventType"),
    method<&Episode::LoadMission>("LoadMission", nullptr),
    method<&Episode::GetCurrentMission>("GetCurrentMission"),
    method<&Episode::RegisterGoal>("RegisterGoal"),
    method<&Episode::RemoveGoal>("RemoveGoal"),
};

// Turns the group pointer of a Mission getter into the script object that stands for the group.
// The getter is a template argument, so the friendly, enemy, neutral and tractor rows share this
// body, and each instantiation has an address that method can bind.
template <ObjectGroup* (Mission::*Get)() const> static GroupObject GetGroup(const Mission& mission)
{
    ObjectGroup* const group = (mission.*Get)();
    // A mission without the group gives an empty reference, which avoids calling through a null
    // pointer. GroupObject has no members of its own, so the braces initialize its ScriptRef base;
    // the wrapper exists only so that the return type selects the specialized Code.
    return {group ? group->GetKeptScriptObject() : ScriptRef()};
}

constexpr ScriptFunction missionFunctions[] = {
    function<&Mission::GetNextEventType>("GetNextEventType"),
    method<&GetGroup<&Mission::GetFriendlyGroup>>("GetFriendlyGroup"),
    method<&GetGroup<&Mission::GetEnemyGroup>>("GetEnemyGroup"),
    method<&GetGroup<&Mission::GetNeutralGroup>>("GetNeutralGroup"),
    method<&GetGroup<&Mission::GetTractorGroup>>("GetTractorGroup"),
    method<&Mission::AddPrecreatedShip>("AddPrecreatedShip", 1),
    method<&Mission::GetPrecreatedShip>("GetPrecreatedShip"),
};

// CreateFromSet is listed twice, as the maker used when a script constructs the class and as a
// function called by name, so both routes run the same code. Create is reached by name only.
constexpr ScriptFunction changeRenderedSetFunctions[] = {
    create<&ChangeRenderedSetAction::CreateFromSet>(),
    function<&ChangeRenderedSetAction::Create>("Create"),
    function<&ChangeRenderedSetAction::CreateFromSet>("CreateFromSet"),
    method<&ChangeRenderedSetAction::SetName>("SetName"),
};

constexpr ScriptFunction loadEpisodeFunctions[] = {
    function<&LoadEpisodeAction::Create>("Create"),
};

// Like the episode action, this one has no create row and is made through its Create function. The
// two lambdas spell out their return types because a bare nullptr would deduce std::nullptr_t,
// which says nothing about the class a script is to expect.
constexpr ScriptFunction loadMissionFunctions[] = {
    function<&LoadMissionAction::Create>("Create"),
    // Never set: it loads into whatever runs when it is played.
    method<+[](const LoadMissionAction&) -> Game* { return nullptr; }>("GetGame"),
    method<+[](const LoadMissionAction&) -> Episode* { return nullptr; }>("GetEpisode"),
};

// Game, Episode and Mission have no create row in their tables. Game offers its Create function
// instead, while a script gets the current episode and mission from the object one level up.
void AddGameBindings()
{
    AddClass(scriptClass<ScriptObject>(scriptObjectFunctions));
    AddClass(scriptClass<Game>(gameFunctions, NOT_MADE_BY_ID));
    AddClass(scriptClass<Episode>(episodeFunctions));
    AddClass(scriptClass<Mission>(missionFunctions, NOT_MADE_BY_ID));
    AddClass(scriptClass<ChangeRenderedSetAction>(changeRenderedSetFunctions));
    AddClass(scriptClass<LoadEpisodeAction>(loadEpisodeFunctions));
    AddClass(scriptClass<LoadMissionAction>(loadMissionFunctions));
}

} // namespace Bindings
