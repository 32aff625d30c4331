/*
 * Creates the particle emitter for a damage effect and lets the bridge place it. The constructor
 * chooses a controller by kind, gives it to the base class, then fetches it back and passes it to
 * the bridge with the property type that suits the kind.
 */
#include "bridge/BridgeEffectAction.h"

#include "bridge/BridgeObjectClass.h"
#include "effects/particles/ExplodeParticleController.h"
#include "effects/particles/SparkParticleController.h"
#include "world/sets/SetClass.h"

template <class T> static T* NewDefaultEmitter(float lifeTime, float emitLife, float emitFrequency)
{
    return new T(lifeTime, emitLife, emitFrequency, T::DEFAULT_VELOCITY, T::DEFAULT_ANGLE);
}

static EffectController* NewBridgeEmitter(BridgeEffectAction::Kind kind, float lifeTime, float emitLife,
                                          float emitFrequency, const SetClass* set)
{
    using enum BridgeEffectAction::Kind;
    if (kind == SPARKS)
        return NewDefaultEmitter<SparkParticleController>(lifeTime, emitLife, emitFrequency);
    if (kind == DEBRIS)
        return NewDefaultEmitter<DebrisParticleController>(lifeTime, emitLife, emitFrequency);
    // PLAIN and SMOKE share the point emitter; here they differ only in the property type looked
    // up for them.
    if (kind != EXPLOSION)
        return new PointParticleController(lifeTime, emitLife, emitFrequency);
    auto* const explosion = NewDefaultEmitter<ExplodeParticleController>(lifeTime, emitLife, emitFrequency);
    // The scene root goes by the name of the set, so a bridge outside any set leaves it unset.
    if (set)
        explosion->SetSceneRoot(set->GetName());
    return explosion;
}

// By `Kind`.
constexpr std::int32_t BRIDGE_EMITTER_TYPES[] = {CT_EFFECT_EMITTER_PROPERTY, CT_SMOKE_EMITTER_PROPERTY,
                                                 CT_SPARK_EMITTER_PROPERTY, CT_EXPLODE_EMITTER_PROPERTY,
                                                 CT_EXPLODE_EMITTER_PROPERTY};

BridgeEffectAction::BridgeEffectAction(Kind kind, float lifeTime, float emitLife, float emitFrequency,
                                       BridgeObjectClass* bridge, const char* emitterName, const char* textureName)
    : EffectAction(bridge && textureName
                       ? NewBridgeEmitter(kind, lifeTime, emitLife, emitFrequency, bridge->GetContainingSet())
                       : nullptr)
{
    // A controller exists only if there was a bridge, so the pointer needs no check of its own
    // here. The kind is the index into the table, whose order must follow the enum: DEBRIS is 4
    // and shares its property type with EXPLOSION, 3.
    if (auto* emitter = GetController<EmitterController>())
        hardpointName =
            bridge->CreateEffect(*emitter, BRIDGE_EMITTER_TYPES[static_cast<int>(kind)], textureName, emitterName);
}
