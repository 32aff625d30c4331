#include "app/saves/SaveSections.h"

#include "ai/AIScheduler.h"
#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/campaign/Game.h"
#include "app/saves/MissionStates.h"
#include "app/settings/GraphicsModeInfo.h"
#include "effects/scenery/LensFlare.h"
#include "framework/GameClock.h"
#include "framework/LocalMachine.h"
#include "framework/actions/ConditionEventCreator.h"
#include "framework/actions/RKActionManager.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/input/RKInputManager.h"
#include "framework/objects/LoadPointerMap.h"
#include "framework/objects/Record.h"
#include "framework/objects/SaveObserver.h"
#include "framework/properties/RKModelPropertyManager.h"
#include "framework/streams/RKMemoryFileStream.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "movies/LongTask.h"
#include "movies/RKMovieManager.h"
#include "screens/InterfaceModule.h"
#include "script/PyEmbed_State.h"
#include "ships/subsystems/PlayerSensorTracker.h"
#include "ships/warp/WarpFlash.h"
#include "sound/RKMusic.h"
#include "sound/RKSoundManager.h"
#include "ui/FocusManager.h"
#include "ui/RKRootPane.h"
#include "world/WorldScale.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/lod/LODModelManager.h"
#include "world/objects/ObjectGroup.h"
#include "world/placements/PlacementObject.h"
#include "world/placements/PlacementRegistry.h"
#include "world/scenery/AsteroidTile.h"
#include "world/sets/SetManager.h"

#include <cstdio>
#include <functional>
#include <ranges>
#include <utility>

namespace SaveSections {
// -- Kinds of sections ------------------------------------------------------------------------------------------------

namespace {

struct Section {
    const char* name;
    std::function<bool(RKFileStream&)> save, load;
    // Deletes what it holds. Empty when there is nothing, or when the modules' Purge has done it.
    std::function<void()> clear = {};
    // The same for a section of objects that others own. It runs after every `clear` and deletes those that remain.
    std::function<void()> sweep = {};
};

} // namespace

// A manager with `SaveToStream` and `LoadFromStream`, or with `Save` and `Load`. These may return bool or nothing.
template <class T> static Section Manager(const char* name, T& manager, std::function<void()> clear = {})
{
    const auto call = [&manager]<class Method>(Method method) {
        return [&manager, method](RKFileStream& stream) {
            if constexpr (std::is_void_v<std::invoke_result_t<Method, T&, RKFileStream&>>)
                return (manager.*method)(stream), true;
            else
                return (manager.*method)(stream);
        };
    };
    if constexpr (requires { &T::SaveToStream; })
        return {name, call(&T::SaveToStream), call(&T::LoadFromStream), std::move(clear)};
    else
        return {name, call(&T::Save), call(&T::Load), std::move(clear)};
}

// The record of an object with a fixed ID, which is read into the living object.
template <class T> static Section Singleton(const char* name, T& object, std::function<void()> clear)
{
    return {.name = name,
            .save = [&object](RKFileStream& stream) { return object.Serialize(stream); },
            .load = [&object](RKFileStream& stream) { return RKObject::LoadObject<T>(stream) == &object; },
            .clear = std::move(clear)};
}

// All living objects of a class: their number, then their records.
template <class T> static Section AllObjects(const char* name)
{
    return {name, RKObject::SaveAll<T>, RKObject::LoadAll<T>, {}, RKObject::DeleteAll<T>};
}

// Plain values, named once for both directions.
static Section Values(const char* name, void (*fields)(Record&))
{
    const auto run = [fields](Record::Task task) {
        return [fields, task](RKFileStream& stream) {
            Record record(stream, task);
            fields(record);
            return record.IsOk();
        };
    };
    return {name, run(Record::Task::SAVE), run(Record::Task::LOAD)};
}

// -- Sections that belong to no class ---------------------------------------------------------------------------------

static View view; // of the file that is being written or read

static View GetPresentView()
{
    const SetClass* set = g_kSetManager.GetRenderedSet();
    const CameraObjectClass* camera = set ? set->GetActiveCamera() : nullptr;
    return {.resolutionIndex = GraphicsModeInfo::GetCurrentMode()->GetResolutionIndex(),
            .renderedSetID = set ? set->GetObjID() : 0,
            .cameraID = camera ? camera->GetObjID() : 0};
}

static void ResolutionFields(Record& record)
{
    record.Values(view.resolutionIndex);
    if (view.resolutionIndex < GraphicsModeInfo::RES_640x480 || view.resolutionIndex > GraphicsModeInfo::RES_1600x1200)
        record.Fail();
}

static void RenderedSetFields(Record& record)
{
    record.Values(view.renderedSetID);
    if (view.renderedSetID != 0)
        record.Values(view.cameraID);
}

static void ViewscreenFields(Record& record)
{
    if (record.IsSaving())
        view.isViewscreenOn = PyEmbed_CallFunction<std::int32_t>("MissionLib", "IsViewscreenOn").value_or(0) != 0;
    record.Values(view.isViewscreenOn);
}

// The ID of the paragraph that holds the text cursor. It is always 0, because the cursor follows the focus.
static void TextCursorFields(Record& record)
{
    std::int32_t paragraphID = 0;
    record.Values(paragraphID);
}

// The game's record contains its episode and its mission.
static void CurrentGameFields(Record& record)
{
    Game* game = Game::GetCurrentGame();
    if (!record.Flag(game != nullptr))
        return;
    if (record.IsSaving() ? !game->Serialize(record.GetStream()) : !RKObject::LoadObject<Game>(record.GetStream()))
        record.Fail();
}

// Without running the scripts' Terminate: the game may be half loaded.
static void DeleteGame()
{
    RKObject::DeleteAll<ScriptObject>();
    Game::ClearStatics();
}

static Section CurrentGame()
{
    Section section = Values("game", CurrentGameFields);
    section.clear = DeleteGame;
    return section;
}

static Section LensFlares()
{
    Section section = Values("lens flares", LensFlare::AllFields);
    section.clear = LensFlare::DeleteAll;
    return section;
}

// A field deletes its spare tiles by event, and no event is delivered before a load.
static Section AsteroidCounter()
{
    Section section = Values("asteroid counter", AsteroidTile::CounterFields);
    section.sweep = RKObject::DeleteAll<AsteroidTile>;
    return section;
}

static void ProgramValueFields(Record& record)
{
    g_kVeldanModule.RuleFields(record);
    g_kVeldanModule.CaptainFields(record);
    VeldanApp::GetApp()->TimeScaleFields(record);
    Game::DifficultyFields(record);
    record.Values(kilometersPerUnit);
}

// What scripts see while a load reads their objects: first no game and no sets, then both, with references that are
// null until the fix-up.
static Game* hiddenGame = nullptr;
static SetManager hiddenSets;

static void SwapHiddenGame()
{
    Game* const game = Game::GetCurrentGame();
    Game::SetCurrent(std::exchange(hiddenGame, game));
    std::swap(hiddenSets, g_kSetManager);
}

static void BeginTrial()
{
    localMachine.SetLoading(true);
    PyEmbed_ForgetModulesExcept("Autoexec"); // which has run at the program's start and would show the main menu again
    RKObject::UndoFixups();
    SwapHiddenGame();
}

static bool StartScriptState(RKFileStream& stream)
{
    return PyEmbed_StartSave(stream) && (PyEmbed_AddTrialStep(BeginTrial), true);
}

static bool SavePlacements(RKFileStream& stream)
{
    PyEmbed_AddTrialStep(SwapHiddenGame); // the sections before this one have brought game and sets
    return g_kPlacementRegistry.SaveRegistry(stream);
}

static std::string valuesBeforeLoad; // empty unless a loaded game runs

static void KeepProgramValues()
{
    RKMemoryFileStream stream;
    Record record(stream, Record::Task::SAVE);
    ProgramValueFields(record);
    valuesBeforeLoad = stream.GetContents();
}

void RestoreProgramValues()
{
    if (valuesBeforeLoad.empty())
        return;
    RKMemoryFileStream stream(std::exchange(valuesBeforeLoad, {}));
    Record record(stream, Record::Task::LOAD);
    ProgramValueFields(record);
}

static bool SaveEvents(RKFileStream& stream) { return g_kEventManager.SaveEvents(stream); }

static void DeleteSounds()
{
    g_kSoundManager.ForgetPlayingSlots();
    g_kSoundManager.DeleteAllSounds();
}

static void DeleteTemplates()
{
    g_kModelPropertyManager.ClearLocalTemplates();
    g_kModelPropertyManager.ClearGlobalTemplates();
}

// -- The file ---------------------------------------------------------------------------------------------------------

// Built on first use: most managers are references that other files initialise.
static std::span<const Section> GetSections()
{
    static const Section sections[] = {
        Values("rules", [](Record& record) { g_kVeldanModule.RuleFields(record); }),
        Values("paths", [](Record& record) { g_kVeldanModule.PathFields(record); }),
        {"position of the script state", StartScriptState, PyEmbed_StartLoad, PyEmbed_DropPass},
        {.name = "timers",
         .save = RKTimer::SaveTimers,
         .load = RKTimer::LoadTimers,
         .sweep = RKObject::DeleteAll<RKTimer>},
        Manager("text databases", g_kLocalizationManager),
        Manager("game timers", g_kTimerManager),
        Manager("real-time timers", g_kRealtimeTimerManager),
        {.name = "events",
         .save = SaveEvents,
         .load = RKEventManager::LoadEvents,
         .sweep = RKObject::DeleteAll<RKEvent>},
        Manager("event queue", g_kEventManager, [] { g_kEventManager.AbandonLoad(); }),
        Manager("level-of-detail models", g_kLODModelManager, [] { g_kLODModelManager.ForgetAll(); }),
        Singleton("actions", g_kRKActionManager, [] { g_kRKActionManager.Shutdown(); }),
        Singleton("sounds", g_kSoundManager, DeleteSounds),
        Singleton("music", g_kMusicManager, [] { g_kMusicManager.Forget(); }),
        AllObjects<RKSoundRegion>("sound regions"),
        Singleton("interface", g_kRootWindow, [] { g_kRootWindow.ForgetAll(); }),
        Manager("movies", g_kMovieManager, [] { g_kMovieManager.CloseAllMovies(); }),
        Manager("cursor glide", g_kInputManager),
        Values("text cursor", TextCursorFields),
        CurrentGame(),
        Manager("sets", g_kSetManager, [] { g_kSetManager.DeleteAllSetsAndMembers(); }),
        {"placements",
         SavePlacements,
         [](RKFileStream& stream) { return g_kPlacementRegistry.LoadRegistry(stream); },
         {},
         RKObject::DeleteAll<PlacementObject>},
        AllObjects<CameraMode>("camera modes"),
        Manager("model properties", g_kModelPropertyManager, DeleteTemplates),
        AllObjects<ObjectGroup>("object groups"),
        AllObjects<RKCondition>("conditions"),
        Manager("AI", AIScheduler::Get(), [] { AIScheduler::Get().Clear(); }),
        Manager("animations", g_kAnimationManager, [] { g_kAnimationManager.ClearAnimations(); }),
        Manager("tab order", g_kFocusManager),
        {"script modules", PyEmbed_SerializeModules, PyEmbed_UnserializeModules},
        Manager("sensors", PlayerSensorTracker::Get(), [] { PlayerSensorTracker::Get().Clear(); }),
        LensFlares(),
        Values("warp flash counter", WarpFlash::CounterFields),
        AsteroidCounter(),
        AllObjects<ConditionEventCreator>("condition event creators"),
        Values("game time", [](Record& record) { VeldanApp::GetApp()->GameTimeFields(record); }),
        Values("pause counter", [](Record& record) { g_kVeldanModule.PauseFields(record); }),
        Values("resolution", ResolutionFields),
        Values("rendered set", RenderedSetFields),
        Values("interface module", InterfaceModule::StaticFields),
        Values("captain's name", [](Record& record) { g_kVeldanModule.CaptainFields(record); }),
        Values("viewscreen", ViewscreenFields),
        {"mission states", MissionStates::SaveToStream, MissionStates::LoadFromStream, MissionStates::DeleteAll},
        Values("script counters", [](Record& record) { g_kVeldanModule.CounterFields(record); }),
        Values("time scale", [](Record& record) { VeldanApp::GetApp()->TimeScaleFields(record); }),
        {"script state", PyEmbed_FinishSave, PyEmbed_FinishLoad},
    };
    return sections;
}

// -- The fix-up -------------------------------------------------------------------------------------------------------

namespace {

struct Fixup {
    const char* name;
    std::function<bool()> run;
};

} // namespace

// A manager with `FixupReferences`, which tests whether everything it refers to is there, and `FixupComplete`.
template <class T> static Fixup InTwoSteps(const char* name, T& manager)
{
    return {name, [&manager] { return manager.FixupReferences() && (manager.FixupComplete(), true); }};
}

// Some objects wait for others. What no record holds will never come, and the load goes on without it.
static bool FixUpObjects()
{
    constexpr int mostPasses = 3;
    for (int pass = 0; pass < mostPasses; ++pass)
        if (RKObject::FixupAll())
            return true;
    RKObject::FixupWithoutMissingObjects();
    return true;
}

// Real time has another value than in the program that saved, and the load itself does not count.
static bool ShiftRealTimeTimers()
{
    VeldanApp::GetApp()->SkipElapsedTime();
    g_kRealtimeTimerManager.ShiftTimes(gameClock.realTime);
    return true;
}

static bool FixUpLensFlares()
{
    Record record(Record::Task::FIX_UP);
    LensFlare::AllFields(record);
    return record.IsOk();
}

static std::span<const Fixup> GetFixups()
{
    static const Fixup fixups[] = {
        InTwoSteps("event queue", g_kEventManager),
        InTwoSteps("game timers", g_kTimerManager),
        InTwoSteps("real-time timers", g_kRealtimeTimerManager),
        {"objects", FixUpObjects},
        {"real-time timers", ShiftRealTimeTimers},
        {"sensors", [] { return PlayerSensorTracker::Get().FixupComplete(), true; }},
        {"lens flares", FixUpLensFlares},
        {"interface module", InterfaceModule::FixupStatics},
        {"movies", [] { return g_kMovieManager.CheckReferences() && (g_kMovieManager.ResolveReferences(), true); }},
        InTwoSteps("AI", AIScheduler::Get()),
        {"placements", [] { return g_kPlacementRegistry.FixupRegistry(), true; }},
    };
    return fixups;
}

static bool SaveSection(const Section& section, RKFileStream& stream)
{
    if (SaveObserver::current)
        SaveObserver::current->BeginSection(section.name, stream.GetPos());
    if (section.save(stream) && !stream.GetError())
        return true;
    std::fprintf(stderr, "The game cannot be saved: the section \"%s\" has failed.\n", section.name);
    return false;
}

static void ReportDamage(const char* name)
{
    std::fprintf(stderr, "The section \"%s\" of the saved game cannot be loaded.\n", name);
}

bool Save(RKFileStream& stream)
{
    view = GetPresentView();
    PyEmbed_DropPass(); // of a script that has not finished its own
    LoadPointerMap::Clear();
    const bool ok =
        std::ranges::all_of(GetSections(), [&stream](const Section& section) { return SaveSection(section, stream); });
    PyEmbed_DropPass();
    LoadPointerMap::Clear(); // it keeps alive what it has numbered
    return ok;
}

// From back to front, so that the events which destructors post are deleted too.
void Clear()
{
    for (const auto step : {&Section::clear, &Section::sweep})
        for (const Section& section : GetSections() | std::views::reverse)
            if (section.*step)
                (section.*step)();
    RestoreProgramValues();
    RKObject::DropPendingFixups();
    LoadPointerMap::Clear();
}

std::optional<View> Load(RKFileStream& stream)
{
    view = {};
    KeepProgramValues();
    for (const Section& section : GetSections()) {
        LongTask::Service();
        if (!section.load(stream) || stream.GetError()) {
            ReportDamage(section.name);
            return std::nullopt;
        }
    }
    return view;
}

bool FixUp()
{
    for (const Fixup& fixup : GetFixups()) {
        LongTask::Service();
        if (!fixup.run()) {
            ReportDamage(fixup.name);
            return false;
        }
    }
    LoadPointerMap::Clear();
    return true;
}

} // namespace SaveSections
