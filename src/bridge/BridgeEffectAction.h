#pragma once

#include "effects/particles/EffectAction.h"

#include <optional>
#include <string>

class BridgeObjectClass;

// An effect action that builds a damage effect and has the bridge place it at an emitter point: the named one, or
// a random one that suits the kind. Without a bridge or a texture it has no controller and shows nothing.
class BridgeEffectAction : public EffectAction {
    RK_CLASS(BridgeEffectAction, EffectAction, TYPE_OF_BASE)

    enum class Kind { PLAIN, SMOKE, SPARKS, EXPLOSION, DEBRIS };

    BridgeEffectAction(Kind kind, float lifeTime, float emitLife, float emitFrequency, BridgeObjectClass* bridge,
                       const char* emitterName, const char* textureName);

    template <class T> T* GetController() const { return NiDynamicCast<T>(controller.Get()); }
    const char* GetHardpointName() const { return hardpointName ? hardpointName->c_str() : nullptr; }

private:
    std::optional<std::string> hardpointName; // where the bridge has placed it
};
