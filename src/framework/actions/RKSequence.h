#pragma once

#include "framework/actions/RKAction.h"

// An action made of other actions. Each member starts with the sequence or when another member has ended, at once or
// after a delay. The sequence ends when all its members have.
//
//   auto* scene = new RKSequence;
//   scene->AddAction(turnToCaptain);
//   scene->AppendAction(sayLine);              // after the turn
//   scene->AddAction(music, nullptr, 0.5f);    // half a second after the start
//   scene->Play();
//
// Members are actions like any other and end by themselves. `Completed` ends those that are open with their events,
// `Skip` and `Abort` without: a line that is skipped sets off nothing that should follow it.
class RKSequence : public RKAction {
    RK_CLASS(RKSequence, RKAction, CT_RK_SEQUENCE, Creatable{})
    using RKAction::RKAction;
    ~RKSequence() override;

    void Play() override;
    void Skip() override;
    void Completed() override;

    // Without a trigger it starts with the sequence, else when that member has ended. The action is deleted if the
    // trigger is no member or has ended already. Seconds on the action's own clock.
    void AddAction(RKAction* action, RKAction* trigger = nullptr, float delay = 0);
    // After the last member that has not ended.
    void AppendAction(RKAction* action, float delay = 0);

    // Those that have ended too.
    std::int32_t GetNumActions() const { return static_cast<std::int32_t>(members.size()); }
    RKAction* GetAction(std::int32_t index) const; // null when it has ended; throws std::out_of_range

    void Fields(Record& record) override;

private:
    friend class RKAction;

    struct Member {
        ObjRef<RKAction> action;
        ObjRef<RKAction> trigger;
        float delay = 0; // seconds
    };

    void ActionCompleted(const RKAction& action); // called by members that end
    void AddTimer(RKTimer& timer);                // dies with the sequence
    bool HasOpenMembers() const;
    bool Contains(const RKAction& action) const; // at any depth
    bool WouldContainItself(RKAction& action) const;

    std::vector<Member> members;
    std::vector<ObjRef<RKTimer>> timers;
    bool isDone = false;
};
