/*
 * Arms a timer whose ET_ACTION_COMPLETED command ends the action. Restart arms it for the time
 * that is left: 5 seconds with 2 elapsed give 3.
 */
#include "framework/actions/RKTimedAction.h"

#include "framework/EventTypes.h"
#include "framework/events/RKTimer.h"
#include "framework/objects/Record.h"

RKTimedAction::~RKTimedAction() { delete timer.Get(); }

bool RKTimedAction::HasTimer() const { return timer; }

void RKTimedAction::EndAfter(float seconds)
{
    // The old timer must go, or it could end the action too early.
    delete timer.Get();
    timer = ArmTimer(NewCommand(ET_ACTION_COMPLETED), seconds);
}

void RKTimedAction::Play()
{
    // Written this way round, the test also catches NaN.
    if (!(duration >= 0)) {
        Completed();
        return;
    }
    EndAfter(duration);
    RKAction::Play();
}

void RKTimedAction::Restart(float elapsed)
{
    EndAfter(duration - elapsed);
    RKAction::Restart(elapsed);
}

void RKTimedAction::Fields(Record& record)
{
    RKAction::Fields(record);
    record.Values(duration);
    record.Ref(timer);
    record.Values(useRealTime); // the second time
}
