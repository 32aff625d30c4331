/*
 * Runs member actions in an order set by triggers. Play starts the members without a trigger; each
 * other member is started by an event that AddAction hangs on its trigger and that goes through
 * the action manager. A member that ends reports to ActionCompleted, which empties its slot and
 * completes the sequence when no slot is filled. Calls to members can delete the sequence, so the
 * loops hold a reference to it and test that before going on.
 */
#include "framework/actions/RKSequence.h"

#include "framework/EventTypes.h"
#include "framework/actions/RKActionManager.h"
#include "framework/actions/RKSequenceEvent.h"
#include "framework/events/RKTimer.h"
#include "framework/objects/Record.h"

#include <algorithm>
#include <stdexcept>

RKSequence::~RKSequence()
{
    // Stops delayed starts that are still pending; a timer that is already gone is null here.
    for (RKTimer* timer : timers)
        delete timer;
}

bool RKSequence::HasOpenMembers() const
{
    return std::any_of(members.begin(), members.end(), [](const Member& member) { return member.action; });
}

// -- Members ----------------------------------------------------------------------------------------------------------

bool RKSequence::Contains(const RKAction& action) const
{
    return std::any_of(members.begin(), members.end(), [&](const Member& member) {
        const auto* const inner = Cast<RKSequence>(member.action.Get());
        return member.action == &action || (inner && inner->Contains(action));
    });
}

// A sequence that plays itself would never end. An action knows only the last sequence that it was added to, so this
// asks from above.
bool RKSequence::WouldContainItself(RKAction& action) const
{
    const auto* inner = Cast<RKSequence>(&action);
    // If A contains B, adding A to B is refused, since A is found to contain B.
    return inner && (inner == this || inner->Contains(*this));
}

void RKSequence::AddAction(RKAction* action, RKAction* trigger, float delay)
{
    // A refused action is left alive, unlike one whose trigger is missing.
    if (!action || WouldContainItself(*action))
        return;
    if (trigger) {
        // The slot of an ended member is null, so an ended trigger is not found either.
        const auto isTrigger = [trigger](const Member& member) { return member.action == trigger; };
        if (std::none_of(members.begin(), members.end(), isTrigger)) {
            delete action;
            return;
        }
        const EventType type = delay > 0 ? ET_SEQUENCE_PLAY_ACTION_DELAYED : ET_SEQUENCE_PLAY_ACTION;
        auto* event = NewEvent<RKSequenceEvent>(type, nullptr, &g_kRKActionManager, action);
        event->SetDelay(delay);
        // The start hangs on the trigger's own events: releasing those also cancels this member.
        trigger->AddCompletedEvent(event);
    }
    members.push_back({action, trigger, delay});
    action->SetSequence(this);
}

void RKSequence::AppendAction(RKAction* action, float delay)
{
    // With A open and B and C ended, the new action waits for A. If none is open it gets no
    // trigger, and only Play starts it. A negative delay counts as 0.
    const auto last =
        std::find_if(members.rbegin(), members.rend(), [](const Member& member) { return member.action; });
    AddAction(action, last != members.rend() ? last->action.Get() : nullptr, delay >= 0 ? delay : 0);
}

RKAction* RKSequence::GetAction(std::int32_t index) const
{
    if (index < 0 || index >= GetNumActions())
        throw std::out_of_range("the sequence has no such action");
    return members[static_cast<std::size_t>(index)].action;
}

void RKSequence::AddTimer(RKTimer& timer)
{
    std::erase_if(timers, [](const ObjRef<RKTimer>& other) { return !other; });
    timers.emplace_back(&timer);
}

// -- Playing ----------------------------------------------------------------------------------------------------------

// Each member may end the sequence, and add others to it, while it starts or ends.

void RKSequence::Play()
{
    RKAction::Play();
    const ObjRef<RKSequence> self = this;
    for (std::size_t i = 0; self && i < members.size(); ++i) {
        // A copy, because a member that starts may add others and so move the vector's storage.
        const Member member = members[i];
        // Members with a trigger are left to its completed event.
        if (!member.action || !member.trigger.IsNone())
            continue;
        if (member.delay != 0)
            member.action->PlayAfter(member.delay);
        else
            member.action->Play();
    }
    // Needed for a sequence with nothing open from the start, as no member will report its end.
    if (self && !HasOpenMembers())
        Completed();
}

void RKSequence::ActionCompleted(const RKAction& action)
{
    for (Member& member : members)
        if (member.action == &action)
            member.action = nullptr;
    // While Completed skips the members, each one reports back here; without the flag the last
    // would complete the sequence a second time.
    if (!isDone && !HasOpenMembers())
        Completed();
}

void RKSequence::Completed()
{
    isDone = true;
    const ObjRef<RKSequence> self = this;
    // Members go before the base call, so their events are sent ahead of the sequence's own. The
    // size is read anew each time, since those events may add members.
    for (std::size_t i = 0; self && i < members.size(); ++i)
        if (members[i].action)
            members[i].action->Skip();
    if (self)
        RKAction::Completed();
}

void RKSequence::Skip()
{
    const ObjRef<RKSequence> self = this;
    for (std::size_t i = 0; self && i < members.size(); ++i)
        if (const ObjRef<RKAction> action = members[i].action) {
            // Without this, the skipped member's events would start the members that wait for it.
            // The sequence's own events are kept and sent when it completes.
            action->ReleaseCompletedEvents();
            action->Skip();
        }
    // A member that is still open after its skip keeps the sequence going.
    if (self && !HasOpenMembers())
        Completed();
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void RKSequence::Fields(Record& record)
{
    RKAction::Fields(record);
    // Both counts come before the contents, and saving and loading share this order.
    record.Count(timers, 4);
    record.Count(members, 4);
    for (ObjRef<RKTimer>& timer : timers)
        record.Ref(timer);
    for (Member& member : members) {
        record.NeededRef(member.action);
        if (!member.action && !member.action.IsStored())
            continue; // it has ended, and nothing else of it is kept
        record.NeededRef(member.trigger);
        record.Values(member.delay);
        // Only the fix-up turns stored references into actions, so the link back to the sequence
        // is made then.
        if (!record.IsFixingUp() || !member.action)
            continue;
        // Applies the rule of AddAction to loaded data too, as Contains would recurse without end
        // in a cycle.
        if (WouldContainItself(*member.action))
            member.action = nullptr;
        else
            member.action->SetSequence(this);
    }
}
