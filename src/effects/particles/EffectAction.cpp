/*
 * Ties an effect's controller to a timed action: playing starts it, completing or skipping stops
 * it, and destruction detaches it.
 */
#include "effects/particles/EffectAction.h"

EffectAction::EffectAction(EffectController* controller_) : controller(controller_) {}

EffectAction::~EffectAction()
{
    if (controller)
        controller->DetachEffect();
}

void EffectAction::Play()
{
    // The negated comparison lets a NaN duration count as unset too.
    if (controller && !(duration > 0))
        duration = controller->GetEffectLifeTime();
    if (!(duration > 0))
        return Completed();
    if (controller)
        controller->Start();
    RKTimedAction::Play();
}

void EffectAction::Completed()
{
    if (controller)
        controller->Stop();
    RKTimedAction::Completed();
}

void EffectAction::Skip()
{
    if (controller)
        controller->Stop();
    RKTimedAction::Skip();
}
