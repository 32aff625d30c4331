/*
 * Keeps the list of live actions and acts on them singly or in bulk. Command events reach the
 * handlers below, which take the action out of the event and play, complete or skip it. Bulk
 * operations first collect references to the matching actions and then call one member function on
 * each, because ending an action can end others and change the list meanwhile. Saving writes the
 * actions, their groups and the real time; after a load, ResumeAfterLoad needs that saved time to
 * work out how long each action had been playing.
 */
#include "framework/actions/RKActionManager.h"

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/actions/RKSequenceEvent.h"
#include "framework/objects/Record.h"
#include "platform/debug/DebugOutput.h"

#include <algorithm>
#include <string_view>

RKActionManager& g_kRKActionManager = *new RKActionManager(RKObject::ID_ACTION_MANAGER);

// A new entry has no group, so KillActions passes it by until RegisterAction names one.
void RKActionManager::Enter(RKAction& action) { entries.push_back({&action, {}}); }

// The action must be in the list, for the erase below has no check for a failed search.
void RKActionManager::Leave(const RKAction& action)
{
    // Most actions are short-lived, so search from the newest.
    const auto entry =
        std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& e) { return e.action == &action; });
    // A reverse iterator's base is one element further on, hence the step: with entries a, b, c
    // and b found, this erases b and not c.
    entries.erase(std::next(entry).base());
}

template <class Match> RKActionManager::Actions RKActionManager::Find(Match match) const
{
    // Holds references and not entries, since an entry is erased when its action goes, while a
    // reference turns null and can be tested.
    Actions found;
    for (const Entry& entry : entries)
        if (match(entry))
            found.emplace_back(entry.action);
    return found;
}

void RKActionManager::ForEach(const Actions& actions, void (RKAction::*step)())
{
    for (const ObjRef<RKAction>& action : actions)
        if (action)
            (action.Get()->*step)();
}

// -- Ending many ------------------------------------------------------------------------------------------------------

void RKActionManager::RegisterAction(const RKAction* action, const char* group)
{
    // An action that is not in the list is ignored, and a second call replaces the earlier group.
    for (Entry& entry : entries)
        if (entry.action == action)
            entry.group = group ? group : ALL_GROUPS;
}

void RKActionManager::KillActions(const char* group)
{
    // The name "Game" reaches every action that has a group, whereas another name reaches just its
    // own: killing "Bridge" leaves those registered under "Game" alone.
    const std::string_view wanted = group ? group : ALL_GROUPS;
    const Actions killed =
        Find([&](const Entry& e) { return e.group && (wanted == ALL_GROUPS || wanted == *e.group); });
    // All events are released before the first skip, because skipping a sequence also ends its
    // members, and these may come later in the list with their events still attached.
    ForEach(killed, &RKAction::ReleaseCompletedEvents);
    ForEach(killed, &RKAction::Skip);
}

void RKActionManager::SkipEvents()
{
    // The events stay attached here, so what follows a skipped action still gets its signal.
    ForEach(Find([](const Entry& e) { return e.action->IsSkippable() && e.action->IsPlaying(); }), &RKAction::Skip);
}

void RKActionManager::SkipActionsTargeting(const NiObject* object)
{
    ForEach(Find([&](const Entry& e) { return e.action->IsTargeting(object); }), &RKAction::Skip);
}

void RKActionManager::GlobalAbort()
{
    // The list is made once and serves all three passes, so actions created by the endings are not
    // touched.
    const Actions ended = Find([](const Entry& e) { return !e.action->IsGlobalAbortSurvivor(); });
    ForEach(ended, &RKAction::ReleaseCompletedEvents);
    ForEach(ended, &RKAction::Completed);
    ForEach(ended, &RKAction::Skip); // what repeats has started again
}

void RKActionManager::Shutdown()
{
    DebugOutput("Shutting down Action Manager, deleting all valid actions\n");
    // Deleting one action may take others with it; their references are null by the time the loop
    // gets there, and deleting null does nothing.
    for (RKAction* action : Find([](const Entry&) { return true; }))
        delete action;
}

// -- Events -----------------------------------------------------------------------------------------------------------

ClassHandlers RKActionManager::Handlers()
{
    return {
        On<&RKActionManager::ActionCompletedHandler>(ET_ACTION_COMPLETED, "RKActionManager::ActionCompletedHandler"),
        On<&RKActionManager::ActionSkipHandler>(ET_ACTION_SKIP, "RKActionManager::ActionSkipHandler"),
        On<&RKActionManager::PlaySequenceActionHandler>(ET_SEQUENCE_PLAY_ACTION,
                                                        "RKActionManager::PlaySequenceActionHandler"),
        On<&RKActionManager::PlaySequenceActionDelayedHandler>(ET_SEQUENCE_PLAY_ACTION_DELAYED,
                                                               "RKActionManager::PlaySequenceActionDelayedHandler"),
    };
}

// The action that the event names, unless it has ended.
static RKAction* ActionOf(RKEvent* event)
{
    const auto* naming = Cast<RKObjPtrEvent>(event);
    return naming ? Cast<RKAction>(naming->GetValue()) : nullptr;
}

void RKActionManager::ActionCompletedHandler(RKEvent* event)
{
    if (RKAction* action = ActionOf(event))
        action->Completed();
}

void RKActionManager::ActionSkipHandler(RKEvent* event)
{
    if (RKAction* action = ActionOf(event))
        action->Skip();
}

void RKActionManager::PlaySequenceActionHandler(RKEvent* event)
{
    if (RKAction* action = ActionOf(event))
        action->Play();
}

void RKActionManager::PlaySequenceActionDelayedHandler(RKEvent* event)
{
    // The event is sent when the trigger ends, so the delay counts from that moment. An event that
    // carries no delay starts nothing.
    if (RKAction* action = ActionOf(event))
        if (const auto* delayed = Cast<RKSequenceEvent>(event))
            action->PlayAfter(delayed->GetDelay());
}

// -- Saved games ------------------------------------------------------------------------------------------------------

constexpr std::int32_t ACTION_BEGINS = 5543, ACTION_ENDS = 5555;

void RKActionManager::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    if (record.IsSaving() && !Save(record.GetStream()))
        record.Fail();
    if (record.IsLoading() && !Load(record.GetStream()))
        record.GetStream().Refuse();
}

// Two actions are written as count 2, then begin mark, action and end mark twice, then two groups,
// then the real time. Load depends on this order.
bool RKActionManager::Save(RKFileStream& stream) const
{
    bool ok = true;
    stream.WriteInt(static_cast<std::int32_t>(entries.size()));
    for (const Entry& entry : entries) {
        stream.WriteInt(ACTION_BEGINS);
        // The call stands on the right of &= so that it runs even after a failure, and the stream
        // keeps its full layout.
        ok &= entry.action->Serialize(stream);
        stream.WriteInt(ACTION_ENDS);
    }
    for (const Entry& entry : entries)
        stream.WriteSizedString(entry.group);
    stream.WriteFloat(gameClock.realTime);
    return ok;
}

bool RKActionManager::Load(RKFileStream& stream)
{
    // Keeps the order of the file, by which the groups that follow are matched to their actions.
    Actions loaded(static_cast<std::size_t>(stream.ReadCount(16)));
    for (ObjRef<RKAction>& action : loaded)
        if (stream.ReadInt() != ACTION_BEGINS || !(action = LoadObject<RKAction>(stream)) ||
            stream.ReadInt() != ACTION_ENDS)
            return false;
    for (const ObjRef<RKAction>& action : loaded)
        if (const auto group = stream.ReadSizedString())
            RegisterAction(action, group->c_str());
    savedRealTime = stream.ReadFloat();
    return !stream.GetError();
}

// Real time has another value than in the program that saved, game time has the saved one again.
void RKActionManager::ResumeAfterLoad()
{
    // A real-time action that started at 100 and was saved at 130 gets 30 elapsed seconds,
    // whatever the real clock shows now.
    for (const ObjRef<RKAction>& action : Find([](const Entry& e) { return e.action->IsPlaying(); }))
        if (action)
            action->ResumeAfterLoad((action->useRealTime ? savedRealTime : gameClock.gameTime) - action->startTime);
}
