#pragma once

#include "framework/events/SweptList.h"
#include "framework/objects/RKObject.h"

class RKConditionHandler;

// A boolean fact about the game: a ship is in range, a subsystem is down. Subclasses evaluate it and call `SetStatus`;
// observers derive from RKConditionHandler.
//
// A condition dies when its last watcher lets go of it, also in the middle of `SetStatus`.
class RKCondition : public RKObject {
    RK_CLASS(RKCondition, RKObject, CT_RK_CONDITION)
    using RKObject::RKObject;

    bool GetStatus() const { return status; }
    virtual void SetStatus(bool newStatus); // tells the watchers when it changes

    // Whether any observer needs it now. Subclasses stop evaluating while none does.
    bool IsActive() const { return isActive; }
    virtual void SetActive() { isActive = true; }
    virtual void SetInactive() { isActive = false; }

    // For watchers, which call these themselves.
    void AddHandler(RKConditionHandler* handler);
    void RemoveHandler(RKConditionHandler* handler); // removes every occurrence

    void Fields(Record& record) override; // the watchers come back by themselves

private:
    bool status = false;
    bool isActive = true;
    SweptList<RKConditionHandler*> handlers;
};
