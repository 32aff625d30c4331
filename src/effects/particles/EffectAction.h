#pragma once

#include "effects/particles/EffectController.h"
#include "framework/actions/RKTimedAction.h"

class ObjectClass;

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

// An effect action that builds its own damage effect for the bridge. Without a bridge or a texture it has no
// controller.
//
// Stand-in: there is no bridge object yet that could place the effect at a hardpoint, so it only takes its time.
class BridgeEffectAction : public EffectAction {
    RK_CLASS(BridgeEffectAction, EffectAction, TYPE_OF_BASE)

    enum class Kind { PLAIN, SMOKE, SPARKS, EXPLOSION, DEBRIS };

    BridgeEffectAction(Kind kind, float lifeTime, float emitLife, float emitFrequency, const ObjectClass* bridge,
                       const char* textureName);

    template <class T> T* GetController() const { return NiDynamicCast<T>(controller.Get()); }
    const char* GetHardpointName() const { return nullptr; } // where the bridge has placed it
};
