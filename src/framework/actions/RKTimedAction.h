#pragma once

#include "framework/actions/RKAction.h"

// An action that lasts a known time: it ends itself after so many seconds on its clock. The base of all that show
// something for a while.
class RKTimedAction : public RKAction {
    RK_CLASS(RKTimedAction, RKAction, CT_RK_TIMED_ACTION, Creatable{})
    using RKAction::RKAction;
    ~RKTimedAction() override;

    void Play() override; // over at once when the duration is below 0
    void Restart(float elapsed) override;

    float GetDuration() const { return duration; } // seconds
    void SetDuration(float seconds) { duration = seconds; }

    void Fields(Record& record) override;

protected:
    bool HasTimer() const; // which will end it

    float duration = -1;

private:
    void EndAfter(float seconds);

    ObjRef<RKTimer> timer;
};
