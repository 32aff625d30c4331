/*
 * Gives scripts access to the manager that creates models and to the models it hands back. Two
 * adapters take flat script arguments and pack them into the settings structures that the C++
 * calls expect, while the other entries bind member functions directly. A script reaches the
 * manager through the published global, creates a model by name, and then calls the model's own
 * functions on the result. Nothing can be called until AddLODModelBindings has registered both
 * tables.
 */
#include "script/binding/Bindings.h"
#include "world/lod/LODModelManager.h"

namespace Bindings {

// Packs four loose numbers into one settings value, in the member order the braces rely on. The
// last parameter is accepted so that calls which pass it still match, but its value has no effect.
static LODModel* CreateLODModel(LODModelManager& manager, const char* name, std::int32_t collisionTreeDepth,
                                std::int32_t maximumDropLevel, std::int32_t damageLevelIndex, float scale,
                                const char* /*ignored*/)
{
    return manager.Create(name, {collisionTreeDepth, maximumDropLevel, damageLevelIndex, scale});
}

static constexpr LODModel::Settings lodDefaults;
// Values after a script name are defaults for the last parameters. Create has five, so only the
// name is required.
constexpr ScriptFunction lodModelManagerFunctions[] = {
    method<&CreateLODModel>("Create", lodDefaults.collisionTreeDepth, lodDefaults.maximumDropLevel,
                            lodDefaults.damageLevelIndex, double{lodDefaults.scale}, nullptr),
    method<&LODModelManager::Contains>("Contains"),
    method<&LODModelManager::Unrefer>("Unrefer"),
    method<&LODModelManager::ForgetAll>("ForgetAll"),
    method<&LODModelManager::Purge>("Purge"),
    method<&LODModelManager::AreGlowMapsEnabled>("AreGlowMapsEnabled"),
    method<&LODModelManager::SetGlowMapsEnabled>("SetGlowMapsEnabled"),
    method<&LODModelManager::AreSpecularMapsEnabled>("AreSpecularMapsEnabled"),
    method<&LODModelManager::SetSpecularMapsEnabled>("SetSpecularMapsEnabled"),
    method<&LODModelManager::IsMotionBlurEnabled>("IsMotionBlurEnabled"),
    method<&LODModelManager::SetMotionBlurEnabled>("SetMotionBlurEnabled"),
    method<&LODModelManager::GetDropLODLevel>("GetDropLODLevel"),
    method<&LODModelManager::SetDropLODLevel>("SetDropLODLevel"),
};

// The seven null defaults in the table cover rimFile through extraName, so a script must pass the
// first ten arguments.
static void AddLOD(LODModel& model, const char* modelFile, std::int32_t leafSize, float switchDistance,
                   float subdivisionLength, float voxelSize, float innerThreshold, float outerThreshold,
                   const char* glowText, const char* glossFilter, const char* specularSuffix, const char* rimFile,
                   const char* rimIcons, const char* deepFile, const char* deepIcons, const char* innerFile,
                   const char* innerIcons, const char* extraName)
{
    // The braces fill the structure by position, so a swap of two neighbouring strings would still
    // compile. Each file and its icons form a nested pair.
    model.AddLOD({modelFile,
                  leafSize,
                  switchDistance,
                  subdivisionLength,
                  voxelSize,
                  innerThreshold,
                  outerThreshold,
                  glowText,
                  glossFilter,
                  specularSuffix,
                  {rimFile, rimIcons},
                  {deepFile, deepIcons},
                  {innerFile, innerIcons},
                  extraName});
}

constexpr ScriptFunction lodModelFunctions[] = {
    method<&AddLOD>("AddLOD", nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr),
    method<&LODModel::SetTextureSharePath>("SetTextureSharePath"),
    method<&LODModel::AddGlowPassTexture>("AddGlowPassTexture"),
    method<&LODModel::Load>("Load"),
    method<&LODModel::LoadIncremental>("LoadIncremental"),
};

void AddLODModelBindings()
{
    AddClass(scriptClass<LODModelManager>(lodModelManagerFunctions, SINGLETON));
    AddClass(scriptClass<LODModel>(lodModelFunctions));
    AddLinkedGlobals({linkedReadOnly(g_kLODModelManager, "g_kLODModelManager")});
}

} // namespace Bindings
