#include "effects/particles/EffectAction.h"

#include "effects/particles/ExplodeParticleController.h"
#include "effects/particles/SparkParticleController.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SetClass.h"

EffectAction::EffectAction(EffectController* controller_) : controller(controller_) {}

EffectAction::~EffectAction()
{
    if (controller)
        controller->DetachEffect();
}

void EffectAction::Play()
{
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

// -- BridgeEffectAction -----------------------------------------------------------------------------------------------

namespace {

template <class T> T* NewDefaultEmitter(float lifeTime, float emitLife, float emitFrequency)
{
    return new T(lifeTime, emitLife, emitFrequency, T::DEFAULT_VELOCITY, T::DEFAULT_ANGLE);
}

EffectController* NewBridgeEmitter(BridgeEffectAction::Kind kind, float lifeTime, float emitLife, float emitFrequency,
                                   const SetClass* set)
{
    using enum BridgeEffectAction::Kind;
    if (kind == SPARKS)
        return NewDefaultEmitter<SparkParticleController>(lifeTime, emitLife, emitFrequency);
    if (kind == DEBRIS)
        return NewDefaultEmitter<DebrisParticleController>(lifeTime, emitLife, emitFrequency);
    if (kind != EXPLOSION)
        return new PointParticleController(lifeTime, emitLife, emitFrequency);
    auto* const explosion = NewDefaultEmitter<ExplodeParticleController>(lifeTime, emitLife, emitFrequency);
    if (set)
        explosion->SetSceneRoot(std::string(set->GetName()).c_str());
    return explosion;
}

} // namespace

BridgeEffectAction::BridgeEffectAction(Kind kind, float lifeTime, float emitLife, float emitFrequency,
                                       const ObjectClass* bridge, const char* textureName)
    : EffectAction(bridge && textureName
                       ? NewBridgeEmitter(kind, lifeTime, emitLife, emitFrequency, bridge->GetContainingSet())
                       : nullptr)
{}
