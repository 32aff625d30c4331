/*
 * Lets scripts create and tune particle effects, wrap them in actions and set up animated
 * textures. Controllers pass through two helpers that belong together: CreateController takes a
 * reference for the script, and AddControllerClass installs the destroy step that gives it back.
 * The key, target and emission calls are in the tables for EffectController and EmitterController,
 * which have no Create entry, while the tables of the concrete controllers add Create and their
 * own extras. Actions and texture classes are registered without the reference handling.
 */
#include "effects/particles/AnimTSParticleController.h"
#include "effects/particles/EffectAction.h"
#include "effects/particles/ExplodeParticleController.h"
#include "effects/particles/SparkParticleController.h"
#include "script/binding/Bindings.h"

namespace Bindings {

// -- Controllers ------------------------------------------------------------------------------------------------------
// A controller is reference counted. The script object that creates one holds a reference, and gives it up when it
// dies.

template <class T, class... Arguments> static T* CreateController(Arguments... arguments)
{
    // The arguments arrive by value in the exact types listed at the table entry, so those types,
    // and not the constructor's, decide what a script may pass.
    T* const controller = new T(arguments...);
    // The hold is taken before the pointer leaves this function, so a target that attaches and
    // later releases the controller cannot bring the count to zero while the script still uses it.
    controller->HoldForScript();
    return controller;
}

// Controller classes have to be registered through this helper and not with a bare AddClass, or
// the hold taken in CreateController would have no matching release.
template <class T> static void AddControllerClass(std::span<const ScriptFunction> functions)
{
    ScriptClass table = scriptClass<T>(functions);
    // The script layer passes an untyped pointer, and the cast is right because the table was
    // built for the same T. Releasing instead of deleting lets the controller live on when a scene
    // object still holds it. The step must be set before the table is handed to AddClass.
    table.destroy = [](void* controller) { static_cast<T*>(controller)->ReleaseScriptHold(); };
    AddClass(table);
}

// Shared by the three emitters whose constructors take five floats and an object. Three defaults
// cover the last three parameters, so a script must give the first three floats; velocity and
// angle then come from T's own constants and the object is null.
template <class T>
constexpr ScriptFunction createEmitter = function<&CreateController<T, float, float, float, float, float, NiAVObject*>>(
                                             "Create", double{T::DEFAULT_VELOCITY}, double{T::DEFAULT_ANGLE}, nullptr)
                                             .Owned();

// The shape may be the controller's last holder, and these take the controller off it.
static void CreateEffectTarget(EffectController& controller, const char* textureName)
{
    // The temporary pointer lasts until the end of the full expression, so its reference is
    // dropped only after CreateTarget has returned. That drop may delete the controller, so
    // nothing may touch it after this statement.
    NiPointer<EffectController>(&controller)->CreateTarget(textureName);
}
// The same guard as in CreateEffectTarget: the controller outlives the call even if detaching
// removes the last other reference.
static void DetachEffect(EffectController& controller) { NiPointer<EffectController>(&controller)->DetachEffect(); }

// The effect level is read and set through function entries, without a controller, so it is one
// setting shared by all effects. CreateTarget and DetachEffect point to the guarded wrappers
// above; binding the member functions directly would lose that protection.
constexpr ScriptFunction effectControllerFunctions[] = {
    {"LOWEST", EffectController::LOWEST},
    {"LOW", EffectController::LOW},
    {"MEDIUM", EffectController::MEDIUM},
    {"HIGH", EffectController::HIGH},
    {"HIGHEST", EffectController::HIGHEST},
    function<&EffectController::SetEffectLevel>("SetEffectLevel"),
    function<&EffectController::GetEffectLevel>("GetEffectLevel"),
    method<&EffectController::SetEffectLifeTime>("SetEffectLifeTime"),
    method<&EffectController::GetEffectLifeTime>("GetEffectLifeTime"),
    method<&CreateEffectTarget>("CreateTarget", nullptr),
    method<&EffectController::SetTargetAlphaBlendModes>("SetTargetAlphaBlendModes"),
    method<&EffectController::GetTargetCast>("GetTargetCast"),
    method<&EffectController::AttachEffect>("AttachEffect"),
    method<&DetachEffect>("DetachEffect"),
    method<&EffectController::AddColorKey>("AddColorKey"),
    method<&EffectController::RemoveAllColorKeys>("RemoveAllColorKeys"),
    method<&EffectController::AddAlphaKey>("AddAlphaKey"),
    method<&EffectController::RemoveAllAlphaKeys>("RemoveAllAlphaKeys"),
    method<&EffectController::AddSizeKey>("AddSizeKey"),
    method<&EffectController::RemoveAllSizeKeys>("RemoveAllSizeKeys"),
};

constexpr ScriptFunction emitterFunctions[] = {
    method<+[](EmitterController& emitter, const NiPoint3& position, const NiPoint3* direction) {
        // The direction is a pointer so that it can be left out; null then means along the
        // positive x axis. The position is a reference and has to be given.
        emitter.SetEmitPositionAndDirection(position, direction ? *direction : NiPoint3::UNIT_X);
    }>("SetEmitPositionAndDirection", nullptr),
    method<&EmitterController::SetEmitFromObject>("SetEmitFromObject"),
    method<&EmitterController::GetEmitFromObject>("GetEmitFromObject"),
    method<&EmitterController::SetDetachEmitObject>("SetDetachEmitObject"),
    method<&EmitterController::SetInheritsVelocity>("SetInheritsVelocity"),
    method<&EmitterController::SetEmitRadius>("SetEmitRadius"),
    method<&EmitterController::SetAngleVariance>("SetAngleVariance"),
    method<&EmitterController::SetEmitVelocity>("SetEmitVelocity"),
    method<&EmitterController::SetEmitLife>("SetEmitLife"),
    method<&EmitterController::SetEmitFrequency>("SetEmitFrequency"),
    method<&EmitterController::SetEmitVelocityVariance>("SetEmitVelocityVariance"),
    method<&EmitterController::SetEmitLifeVariance>("SetEmitLifeVariance"),
    method<&EmitterController::SetEmitFrequencyVariance>("SetEmitFrequencyVariance"),
    method<&EmitterController::SetGravity>("SetGravity"),
    method<&EmitterController::SetDamping>("SetDamping"),
};

constexpr ScriptFunction pointParticleFunctions[] = {
    function<&CreateController<PointParticleController, float, float, float>>("Create").Owned(),
};

constexpr ScriptFunction debrisParticleFunctions[] = {createEmitter<DebrisParticleController>};

constexpr ScriptFunction explodeParticleFunctions[] = {
    createEmitter<ExplodeParticleController>,
    method<&ExplodeParticleController::AddIntensityKey>("AddIntensityKey"),
    method<&ExplodeParticleController::RemoveIntensityKeyAt>("RemoveIntensityKeyAt"),
    method<&ExplodeParticleController::RemoveAllIntensityKeys>("RemoveAllIntensityKeys"),
    method<&ExplodeParticleController::SetSceneRoot>("SetSceneRoot"),
};

constexpr ScriptFunction sparkParticleFunctions[] = {
    createEmitter<SparkParticleController>,
    method<&SparkParticleController::SetTailLength>("SetTailLength"),
    method<&SparkParticleController::SetTailFade>("SetTailFade"),
};

constexpr ScriptFunction animatedParticleFunctions[] = {
    function<&CreateController<AnimTSParticleController>>("Create").Owned(),
    method<&AnimTSParticleController::SetDrawOldToNew>("SetDrawOldToNew"),
};

constexpr ScriptFunction plumeFunctions[] = {
    function<&CreateController<ExplosionPlumeController>>("Create").Owned(),
    method<&ExplosionPlumeController::SetEmitterVelocity>("SetEmitterVelocity"),
    method<&ExplosionPlumeController::SetUpRandomVelocity>("SetUpRandomVelocity", 0.0),
};

// -- Actions ----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction effectActionFunctions[] = {
    function<+[](EffectController* controller) { return new EffectAction(controller); }>("Create", nullptr),
};

// -- Sprite sheets ----------------------------------------------------------------------------------------------------

constexpr ScriptFunction textureAnimManagerFunctions[] = {method<&TextureAnimManager::AddContainer>("AddContainer")};

constexpr ScriptFunction textureAnimContainerFunctions[] = {
    method<&TextureAnimContainer::AddTextureTrack>("AddTextureTrack"),
};

constexpr ScriptFunction textureAnimTrackFunctions[] = {
    method<+[](TextureAnimTrack& track, std::int32_t index, float u1, float v1, float u2, float v2) {
        // SetFrame reports an index the track doesn't have by returning false. Throwing makes a
        // wrong index visible, where a dropped result would leave the frame unset without notice.
        if (!track.SetFrame(index, u1, v1, u2, v2))
            throw std::out_of_range("the track has no such frame");
    }>("SetFrame"),
};

void AddEffectBindings()
{
    AddControllerClass<EffectController>(effectControllerFunctions);
    AddControllerClass<EmitterController>(emitterFunctions);
    AddControllerClass<PointParticleController>(pointParticleFunctions);
    AddControllerClass<DebrisParticleController>(debrisParticleFunctions);
    AddControllerClass<ExplodeParticleController>(explodeParticleFunctions);
    AddControllerClass<SparkParticleController>(sparkParticleFunctions);
    AddControllerClass<AnimTSParticleController>(animatedParticleFunctions);
    AddControllerClass<ExplosionPlumeController>(plumeFunctions);
    AddClass(scriptClass<EffectAction>(effectActionFunctions));
    // The manager has no Create entry; scripts reach it through the read-only global added at the
    // end of this function.
    AddClass(scriptClass<TextureAnimManager>(textureAnimManagerFunctions, SINGLETON));
    AddClass(scriptClass<TextureAnimContainer>(textureAnimContainerFunctions));
    AddClass(scriptClass<TextureAnimTrack>(textureAnimTrackFunctions));
    AddLinkedGlobals({linkedReadOnly(g_kTextureAnimManager, "g_kTextureAnimManager")});
}

} // namespace Bindings
