/*
 * Plays a movie as an action and runs other actions when it reaches their frames. Play opens the
 * movie through the manager, and FireFrameActions moves entries that are due from the pending list
 * to the fired one. Skip and Completed both end the frame actions first, then close the movie and
 * leave movie mode; isDone makes sure that this ending happens once. Other actions run in between
 * may destroy this one, so the code checks for that before it goes on.
 */
#include "movies/RKMovieAction.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "movies/RKMovieManager.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"

#include <algorithm>
#include <utility>

RKMovieAction::RKMovieAction(const char* fileName, bool switchToMovieMode_, bool stayInMovieMode_, bool repeats_,
                             bool isPlain_)
    : movieName(fileName), stayInMovieMode(stayInMovieMode_), switchToMovieMode(switchToMovieMode_), repeats(repeats_),
      isPlain(isPlain_)
{}

RKMovieAction::~RKMovieAction()
{
    isDone = true; // a frame action may try to end it again
    EndFrameActions();
    g_kMovieManager.CloseMovieOfAction(this);
}

// -- Playing ----------------------------------------------------------------------------------------------------------

// Without a movie it still completes, but not before the caller has returned.
void RKMovieAction::Open()
{
    hasMovie = g_kMovieManager.OpenMovie(movieName.Get(), *this);
    if (!hasMovie)
        g_kEventManager.AddEvent(NewCommand(ET_ACTION_COMPLETED));
}

void RKMovieAction::Play()
{
    if (isDone)
        return;
    if (switchToMovieMode)
        g_kMovieManager.SwitchToMovieMode();
    Open();
    RKAction::Play();
}

void RKMovieAction::LeaveMovieMode() const
{
    if (!stayInMovieMode)
        g_kMovieManager.SwitchOutOfMovieMode();
}

void RKMovieAction::Skip()
{
    // The flag is set before anything else runs, so a nested Skip or Completed returns at once.
    // EndFrameActions gives false when this action has died meanwhile.
    if (std::exchange(isDone, true) || !EndFrameActions())
        return;
    g_kMovieManager.CloseMovieOfAction(this);
    LeaveMovieMode();
    RKAction::Skip();
}

void RKMovieAction::Abort()
{
    // Cleared first, so that a Completed during the abort cannot start the movie again.
    repeats = false;
    RKAction::Abort();
}

void RKMovieAction::Completed()
{
    if (isDone || !EndFrameActions())
        return;
    g_kMovieManager.CloseMovieOfAction(this);
    // Without hasMovie, a file that cannot be opened would complete and restart for ever. Both
    // lists are empty by now, so a repeat has only the frame actions added since.
    if (repeats && hasMovie && IsPlaying())
        return Play();
    isDone = true;
    LeaveMovieMode();
    RKAction::Completed();
}

// The manager has reopened the movie, if the file still exists.
void RKMovieAction::ResumeAfterLoad(float elapsed)
{
    if (!g_kMovieManager.IsPlaying(this))
        Open();
    Restart(elapsed);
}

// -- Actions at frames ------------------------------------------------------------------------------------------------

void RKMovieAction::Insert(FrameActions& list, const FrameAction& entry)
{
    const auto isLater = [](std::int32_t frame, const FrameAction& other) { return frame < other.frame; };
    // Goes behind entries of the same frame, so these play in the order in which they were added.
    list.insert(std::upper_bound(list.begin(), list.end(), entry.frame, isLater), entry);
}

void RKMovieAction::AddFrameAction(RKAction* action, std::int32_t frame, bool skipWithMovie)
{
    // A frame that has already passed is allowed: the action then plays at the next
    // FireFrameActions.
    if (action && action != this)
        Insert(pending, {action, frame, skipWithMovie});
}

void RKMovieAction::DeleteFrameAction(std::int32_t frame)
{
    const auto found =
        std::find_if(pending.begin(), pending.end(), [frame](const auto& entry) { return entry.frame == frame; });
    if (found == pending.end())
        return;
    // Held and taken off the list before Skip, which may run code that changes the list. Only the
    // first entry for the frame goes.
    const ObjRef<RKAction> action = found->action;
    pending.erase(found);
    if (action)
        action->Skip();
}

void RKMovieAction::FireFrameActions(std::int32_t frame)
{
    const ObjRef<RKMovieAction> self = this;
    // Compares with <=, so frames that were jumped over still count: with entries at 10, 20 and
    // 30, a call for 25 plays those at 10 and 20. The front is read afresh each time because Play
    // may change the list or destroy this action.
    while (self && !pending.empty() && pending.front().frame <= frame) {
        const FrameAction due = pending.front();
        pending.erase(pending.begin());
        // Recorded before it plays, so that an end of the movie from within Play finds it in the
        // fired list.
        Insert(fired, due);
        if (due.action)
            due.action->Play();
    }
}

bool RKMovieAction::EndFrameActions()
{
    const ObjRef<RKMovieAction> self = this;
    // Both lists are emptied before any Skip runs, so a nested call finds nothing to end twice.
    // Pending entries go latest first, whatever their flag, then the flagged fired ones: pending
    // 30 and 40 with a flagged 10 are skipped as 40, 30, 10.
    FrameActions ended = std::exchange(pending, {});
    std::reverse(ended.begin(), ended.end());
    for (const FrameAction& entry : std::exchange(fired, {}))
        if (entry.skipWithMovie)
            ended.push_back(entry);
    for (const FrameAction& entry : ended)
        if (entry.action)
            entry.action->Skip();
    return self;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void RKMovieAction::Fields(Record& record)
{
    RKAction::Fields(record);
    record.TextOrNull(movieName);
    if (record.IsSaving() || record.IsLoading())
        DebugOutput(
            Format("%s movie action %s\n", record.IsSaving() ? "Saving" : "Loading", movieName.value_or("").c_str()));
    record.Values(stayInMovieMode, switchToMovieMode, offsetX, offsetY, isPlain, repeats);
    // Fired entries are kept as well, since EndFrameActions still needs them after a load.
    for (FrameActions* list : {&pending, &fired})
        record.List(
            *list,
            [&](FrameAction& entry) {
                record.Ref(entry.action);
                record.Values(entry.frame, entry.skipWithMovie);
            },
            9);
}
