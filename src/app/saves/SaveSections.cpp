#include "app/saves/SaveSections.h"

#include "app/VeldanModule.h"
#include "app/campaign/Game.h"
#include "framework/GameClock.h"
#include "framework/actions/ConditionEventCreator.h"
#include "framework/actions/RKActionManager.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/objects/LoadPointerMap.h"
#include "framework/properties/RKModelPropertyManager.h"
#include "framework/streams/RKFileStream.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "movies/RKMovieManager.h"
#include "script/PyEmbed_State.h"
#include "sound/RKMusic.h"
#include "sound/RKSoundManager.h"
#include "ui/FocusManager.h"
#include "ui/RKRootPane.h"
#include "world/lod/LODModelManager.h"
#include "world/objects/ObjectGroup.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace {

struct Section {
    const char* name; // for the line about a damaged game; null: it writes one itself
    bool (*save)(RKFileStream& stream) = nullptr;
    bool (*load)(RKFileStream& stream) = nullptr;
    // After everything has been read: whether it finds what it refers to, and the step that takes it.
    bool (*fixupReferences)() = nullptr;
    void (*fixupComplete)() = nullptr;
    void (*forget)() = nullptr; // ends what there is: before a load, and after one that failed
};

bool SaveTimerManagers(RKFileStream& stream)
{
    g_kTimerManager.SaveToStream(stream);
    g_kRealtimeTimerManager.SaveToStream(stream);
    return !stream.GetError();
}

bool LoadTimerManagers(RKFileStream& stream)
{
    g_kTimerManager.LoadFromStream(stream);
    g_kRealtimeTimerManager.LoadFromStream(stream);
    return !stream.GetError();
}

bool FindTimers() { return g_kTimerManager.FixupReferences() && g_kRealtimeTimerManager.FixupReferences(); }

// Real time has another value than in the program that saved.
void StartTimers()
{
    g_kTimerManager.FixupComplete();
    g_kRealtimeTimerManager.FixupComplete();
    g_kRealtimeTimerManager.ShiftTimes(gameClock.realTime);
}

// Some objects wait for others.
bool FixupObjects()
{
    constexpr int most_passes = 3;
    for (int i = 0; i < most_passes; ++i)
        if (RKObject::FixupAll())
            return true;
    return false;
}

bool SaveGameTime(RKFileStream& stream)
{
    stream.WriteFloat(gameClock.gameTime);
    stream.WriteFloat(gameClock.gameStep);
    return !stream.GetError();
}

bool LoadGameTime(RKFileStream& stream)
{
    const float time = stream.ReadFloat(), step = stream.ReadFloat();
    if (stream.GetError() || !std::isfinite(time) || !std::isfinite(step))
        return false;
    gameClock.gameTime = time;
    gameClock.gameStep = step;
    return true;
}

// At most one game is played; its record has its episode and mission.
bool SaveCurrentGame(RKFileStream& stream)
{
    Game* game = Game::GetCurrentGame();
    stream.WriteBool(game);
    return (!game || game->Serialize(stream)) && !stream.GetError();
}

bool LoadCurrentGame(RKFileStream& stream) { return !stream.ReadBool() || RKObject::LoadObject<Game>(stream); }

constexpr Section sections[] = {
    {nullptr, PyEmbed_StartSave, PyEmbed_StartLoad},
    {"rules", [](RKFileStream& stream) { return g_kVeldanModule.SaveToStream(stream); },
     [](RKFileStream& stream) { return g_kVeldanModule.LoadFromStream(stream); }},
    {"timers", RKTimer::SaveTimers, RKTimer::LoadTimers, nullptr, nullptr, RKObject::DeleteAll<RKTimer>},
    {"texts", [](RKFileStream& stream) { return g_kLocalizationManager.SaveToStream(stream); },
     [](RKFileStream& stream) { return g_kLocalizationManager.LoadFromStream(stream); }},
    {"clocks", SaveTimerManagers, LoadTimerManagers, FindTimers, StartTimers},
    {"events", [](RKFileStream& stream) { return g_kEventManager.SaveEvents(stream); }, RKEventManager::LoadEvents,
     nullptr, nullptr, RKObject::DeleteAll<RKEvent>},
    {"handlers", [](RKFileStream& stream) { return g_kEventManager.SaveToStream(stream); },
     [](RKFileStream& stream) { return g_kEventManager.LoadFromStream(stream); },
     [] { return g_kEventManager.FixupReferences(); }, [] { g_kEventManager.FixupComplete(); },
     [] { g_kEventManager.AbandonLoad(); }},
    {"levels of detail", [](RKFileStream& stream) { return g_kLODModelManager.Save(stream); },
     [](RKFileStream& stream) { return g_kLODModelManager.Load(stream); }},
    {"objects", nullptr, nullptr, FixupObjects, nullptr, RKObject::DropPendingFixups},
    {"actions", [](RKFileStream& stream) { return g_kRKActionManager.Serialize(stream); },
     [](RKFileStream& stream) { return RKObject::LoadObject<RKActionManager>(stream) != nullptr; }, nullptr, nullptr,
     [] { g_kRKActionManager.Shutdown(); }},
    {"interface", [](RKFileStream& stream) { return g_kRootWindow.Serialize(stream); },
     [](RKFileStream& stream) { return RKObject::LoadObject<RKRootPane>(stream) != nullptr; }, nullptr, nullptr,
     [] { g_kRootWindow.ForgetAll(); }},
    {"game", SaveCurrentGame, LoadCurrentGame, nullptr, nullptr, RKObject::DeleteAll<ScriptObject>},
    {"model properties", [](RKFileStream& stream) { return g_kModelPropertyManager.SaveToStream(stream); },
     [](RKFileStream& stream) { return g_kModelPropertyManager.LoadFromStream(stream); }, nullptr, nullptr,
     [] { g_kModelPropertyManager.ClearLocalTemplates(), g_kModelPropertyManager.ClearGlobalTemplates(); }},
    {"groups", RKObject::SaveAll<ObjectGroup>, RKObject::LoadAll<ObjectGroup>, nullptr, nullptr,
     RKObject::DeleteAll<ObjectGroup>},
    {"conditions", RKObject::SaveAll<RKCondition>, RKObject::LoadAll<RKCondition>, nullptr, nullptr,
     RKObject::DeleteAll<RKCondition>},
    {"animations", [](RKFileStream& stream) { return g_kAnimationManager.SaveToStream(stream); },
     [](RKFileStream& stream) { return g_kAnimationManager.LoadFromStream(stream); }},
    {"films", [](RKFileStream& stream) { return g_kMovieManager.Save(stream); },
     [](RKFileStream& stream) { return g_kMovieManager.Load(stream); },
     [] { return g_kMovieManager.CheckReferences(); }, [] { g_kMovieManager.ResolveReferences(); },
     [] { g_kMovieManager.CloseAllMovies(); }},
    {"places of sounds", RKObject::SaveAll<RKSoundRegion>, RKObject::LoadAll<RKSoundRegion>, nullptr, nullptr,
     RKObject::DeleteAll<RKSoundRegion>},
    {"sounds", [](RKFileStream& stream) { return g_kSoundManager.Serialize(stream); },
     [](RKFileStream& stream) { return RKObject::LoadObject<RKSoundManager>(stream) != nullptr; }, nullptr,
     [] { g_kSoundManager.RebuildPlayingSlots(); }, [] { g_kSoundManager.ForgetPlayingSlots(); }},
    {"music", [](RKFileStream& stream) { return g_kMusicManager.Serialize(stream); },
     [](RKFileStream& stream) { return RKObject::LoadObject<RKMusic>(stream) != nullptr; }, nullptr, nullptr,
     [] { g_kMusicManager.Forget(); }},
    {"focus order", [](RKFileStream& stream) { return g_kFocusManager.SaveToStream(stream); },
     [](RKFileStream& stream) { return g_kFocusManager.LoadFromStream(stream); }},
    {nullptr, PyEmbed_SerializeModules, PyEmbed_UnserializeModules},
    {"watchers of conditions", RKObject::SaveAll<ConditionEventCreator>, RKObject::LoadAll<ConditionEventCreator>,
     nullptr, nullptr, RKObject::DeleteAll<ConditionEventCreator>},
    {"time", SaveGameTime, LoadGameTime},
    {nullptr, PyEmbed_FinishSave, PyEmbed_FinishLoad},
};

bool Report(const char* what, const Section& section)
{
    if (section.name)
        std::fprintf(stderr, "%s: its %s.\n", what, section.name);
    return false;
}

void Forget()
{
    for (const Section& section : sections)
        if (section.forget)
            section.forget();
}

bool LoadAll(RKFileStream& stream)
{
    constexpr const char* damaged = "The saved game is damaged";
    for (const Section& section : sections)
        if (section.load && !section.load(stream))
            return Report(damaged, section);
    for (const Section& section : sections) {
        if (section.fixupReferences && !section.fixupReferences())
            return Report(damaged, section);
        if (section.fixupComplete)
            section.fixupComplete();
    }
    return true;
}

} // namespace

bool SaveSections::Save(RKFileStream& stream)
{
    LoadPointerMap::Clear();
    const auto failed = std::find_if(std::begin(sections), std::end(sections), [&stream](const Section& section) {
        return section.save && !section.save(stream);
    });
    LoadPointerMap::Clear(); // it keeps alive what it knows
    return failed == std::end(sections) || Report("The game cannot be saved", *failed);
}

bool SaveSections::Load(RKFileStream& stream)
{
    Forget();
    const bool ok = LoadAll(stream);
    LoadPointerMap::Clear();
    if (!ok)
        Forget();
    return ok;
}
