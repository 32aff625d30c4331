#pragma once

#include "effects/particles/EffectController.h"
#include "framework/actions/RKTimedAction.h"

// Plays an effect: starts its controller, stops it when the time is up, and takes the effect out of the scene when the
// action is deleted. Without a duration of its own it lasts for the controller's life time.
//
// It is saved as a plain timed action, so after a load it only takes the rest of its time.
class EffectAction : public RKTimedAction {
    RK_CLASS(EffectAction, RKTimedAction, TYPE_OF_BASE)

    explicit EffectAction(EffectController* controller = nullptr);
    ~EffectAction() override;

    void Play() override;
    void Completed() override;
    void Skip() override;

protected:
    const NiPointer<EffectController> controller;
};
