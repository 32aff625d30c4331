/*
 * Registers the torpedo in flight, the tube that fires it and the torpedo system with script
 * access. Most rows bind methods directly. Three static functions adapt the rest: two build a
 * graphic from script arguments and attach it to the torpedo, and one guards a collision test
 * against a null object.
 */
#include "bindings/ships/SubsystemBindings.h"
#include "bindings/world/ClassLookups.h"
#include "effects/weapons/DisruptorGraphic.h"
#include "effects/weapons/TorpedoGraphic.h"
#include "ships/properties/TorpedoTubeProperty.h"
#include "ships/weapons/Torpedo.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TorpedoTube.h"

namespace Bindings {

static void CreateTorpedoModel(Torpedo& torpedo, const char* coreTexture, const NiColorA& coreColor, float coreSize,
                               float spin, const char* glowTexture, const NiColorA& glowColor, float pulseSpeed,
                               float smallestGlow, float largestGlow, const char* flareTexture,
                               const NiColorA& flareColor, std::int32_t flareCount, float flareWidth, float flareLife)
{
    // The pointer is kept in a variable because the model is needed twice, once itself and once
    // for its light. Nothing here frees it: the torpedo receives it in the next call.
    auto* const model =
        new TorpedoGraphic(coreTexture, coreColor, coreSize, spin, glowTexture, glowColor, pulseSpeed, smallestGlow,
                           largestGlow, flareTexture, flareColor, flareCount, flareWidth, flareLife);
    // coreSize goes to the graphic and to the torpedo, so both work from the same value.
    torpedo.SetTorpedoModel(*model, model->GetLight(), coreSize);
}

// Attaches a bolt instead of a glowing core. The script's parameter order differs from the
// constructor's.
static void CreateDisruptorModel(Torpedo& torpedo, const NiColorA& outerColor, const NiColorA& innerColor, float length,
                                 float width, std::int32_t segments, float innerWidth, float innerLength)
{
    // segments moves ahead of length and width here. A script call with length 2 and width 0.1 and
    // the table's trailing values reaches the constructor as 12, 2, 0.1, 0.5, 0.8 after the two
    // colors. Numbers convert silently, so a swapped pair would still compile.
    torpedo.SetBoltModel(
        *new DisruptorGraphic(outerColor, innerColor, segments, length, width, innerWidth, innerLength));
}

// Takes a pointer because the script's object may be null, while DetectCollision needs a
// reference. Null is ignored, and the script gets no result in either case.
static void DetectTorpedoCollision(Torpedo& torpedo, ObjectClass* other)
{
    if (other)
        torpedo.DetectCollision(*other);
}

// GetMaxLifetime is a function without a torpedo argument, since it returns a class constant. The
// three values after CreateDisruptorModel line up with segments, innerWidth and innerLength.
// GetGuidanceLifeTime and SetGuidanceLifetime differ in the capital T, and scripts must spell each
// as it stands.
constexpr ScriptFunction torpedoFunctions[] = {
    function<&Torpedo::Create>("Create", 0),
    function<+[] { return Torpedo::MAX_LIFETIME; }>("GetMaxLifetime"),
    CLASS_LOOKUPS(Torpedo),
    method<&CreateTorpedoModel>("CreateTorpedoModel"),
    method<&CreateDisruptorModel>("CreateDisruptorModel", 12, 0.5f, 0.8f),
    method<&DetectTorpedoCollision>("DetectCollision"),
    method<&Torpedo::GetModuleName>("GetModuleName"),
    method<&Torpedo::GetLaunchSpeed>("GetLaunchSpeed"),
    method<&Torpedo::GetLaunchSound>("GetLaunchSound"),
    method<&Torpedo::GetParentID>("GetParentID"),
    method<&Torpedo::SetParent>("SetParent"),
    method<&Torpedo::GetPlayerID>("GetPlayerID"),
    method<&Torpedo::SetPlayerID>("SetPlayerID"),
    method<&Torpedo::GetTargetID>("GetTargetID"),
    method<&Torpedo::SetTarget>("SetTarget"),
    method<&Torpedo::SetTargetOffset>("SetTargetOffset"),
    method<&Torpedo::GetDamage>("GetDamage"),
    method<&Torpedo::SetDamage>("SetDamage"),
    method<&Torpedo::GetLifetime>("GetLifetime"),
    method<&Torpedo::SetLifetime>("SetLifetime"),
    method<&Torpedo::GetMaxAngularAccel>("GetMaxAngularAccel"),
    method<&Torpedo::SetMaxAngularAccel>("SetMaxAngularAccel"),
    method<&Torpedo::GetGuidanceLifeTime>("GetGuidanceLifeTime"),
    method<&Torpedo::SetGuidanceLifetime>("SetGuidanceLifetime"),
    method<&Torpedo::TurnTowardOrientation>("TurnTowardOrientation"),
};

// The ready count can be set outright with SetNumReady or changed through IncNumReady and
// DecNumReady; reloading and unloading have rows of their own.
constexpr ScriptFunction torpedoTubeSubsystemFunctions[] = {
    createSubsystem<TorpedoTube>,
    method<&TorpedoTube::GetProperty>("GetProperty"),
    method<&TorpedoTube::SetProperty>("SetProperty"),
    method<&TorpedoTube::GetDirection>("GetDirection"),
    method<&TorpedoTube::GetRight>("GetRight"),
    method<&TorpedoTube::GetImmediateDelay>("GetImmediateDelay"),
    method<&TorpedoTube::GetReloadDelay>("GetReloadDelay"),
    method<&TorpedoTube::GetMaxReady>("GetMaxReady"),
    method<&TorpedoTube::GetNumReady>("GetNumReady"),
    method<&TorpedoTube::SetNumReady>("SetNumReady"),
    method<&TorpedoTube::IncNumReady>("IncNumReady"),
    method<&TorpedoTube::DecNumReady>("DecNumReady"),
    method<&TorpedoTube::ReloadTorpedo>("ReloadTorpedo"),
    method<&TorpedoTube::UnloadTorpedo>("UnloadTorpedo"),
    method<&TorpedoTube::GetLastFireTime>("GetLastFireTime"),
    method<&TorpedoTube::SetLastFireTime>("SetLastFireTime"),
    method<&TorpedoTube::IsSkewFire>("IsSkewFire"),
    method<&TorpedoTube::SetSkewFire>("SetSkewFire"),
    method<&TorpedoTube::IsInArc>("IsInArc"),
    method<&TorpedoTube::CanHit>("CanHit"),
};

// GetAmmoTypeNumber and GetCurrentAmmoTypeNumber are two script names for one method, so both give
// the same answer and a change to that method affects scripts using either.
constexpr ScriptFunction torpedoSystemSubsystemFunctions[] = {
    createSubsystem<TorpedoSystem>,
    method<&TorpedoSystem::SetAmmoType>("SetAmmoType", true),
    method<&TorpedoSystem::GetCurrentAmmoTypeNumber>("GetAmmoTypeNumber"),
    method<&TorpedoSystem::GetCurrentAmmoTypeNumber>("GetCurrentAmmoTypeNumber"),
    method<&TorpedoSystem::GetCurrentAmmoType>("GetCurrentAmmoType"),
    method<&TorpedoSystem::GetAmmoType>("GetAmmoType"),
    method<&TorpedoSystem::GetNumAmmoTypes>("GetNumAmmoTypes"),
    method<&TorpedoSystem::GetProperty>("GetProperty"),
    method<&TorpedoSystem::GetNumAvailableTorpsToType>("GetNumAvailableTorpsToType"),
    method<&TorpedoSystem::LoadAmmoType>("LoadAmmoType"),
    method<&TorpedoSystem::FillAmmoType>("FillAmmoType"),
    method<&TorpedoSystem::RemoveAmmoType>("RemoveAmmoType"),
    method<&TorpedoSystem::GetNumReady>("GetNumReady"),
    method<&TorpedoSystem::IsTubeReady>("IsTubeReady"),
    method<&TorpedoSystem::SetSkewFire>("SetSkewFire"),
};

void AddTorpedoBindings()
{
    AddClass(scriptClass<Torpedo>(torpedoFunctions));
    AddClass(scriptClass<TorpedoTube>(torpedoTubeSubsystemFunctions));
    AddClass(scriptClass<TorpedoSystem>(torpedoSystemSubsystemFunctions));
}

} // namespace Bindings
