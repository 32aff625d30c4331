#include "bindings/models/ModelBindings.h"

#include "models/ImageManagerClass.h"
#include "models/RKModelManager.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "script/binding/LinkedGlobals.h"
#include "script/binding/ScriptClasses.h"

namespace Bindings {

extern const ScriptClass animNodeScript, animBlenderScript, animationManagerScript;

using Models = RKModelManager;
// A clone or copy belongs to the first who holds it.
static constexpr ScriptFunction modelManagerFunctions[] = {
    method<&Models::LoadModel>("LoadModel", nullptr, nullptr),
    method<&Models::LoadModelIncremental>("LoadModelIncremental", nullptr, nullptr),
    method<&Models::IsModelLoaded>("IsModelLoaded"),
    method<&Models::AddModel>("AddModel"),
    method<&Models::GetModel>("GetModel"),
    method<+[](Models& models, const char* name) { return models.CloneModel(name).HandOut(); }>("CloneModel"),
    method<+[](Models& models, const char* name) { return models.CopyModel(name).HandOut(); }>("CopyModel"),
    method<&Models::GetCamera>("GetCamera"),
    method<+[](Models& models, const char* name) { return models.CloneCamera(name).HandOut(); }>("CloneCamera"),
    method<&Models::FreeModel>("FreeModel"),
    method<&Models::Refer>("Refer"),
    method<&Models::Unrefer>("Unrefer"),
    method<&Models::UnreferAll>("UnreferAll"),
    method<&Models::FreeAllModels>("FreeAllModels"),
    method<&Models::Purge>("Purge"),
    method<&Models::DoIncrementalLoad>("DoIncrementalLoad"),
    method<&Models::ClearIncrementalLoadQueue>("ClearIncrementalLoadQueue"),
};
static constexpr ScriptClass modelManagerScript = scriptClass<Models>(modelManagerFunctions, SINGLETON);

using Images = ImageManagerClass;
static constexpr ScriptFunction imageManagerFunctions[] = {
    {"LOW_IMAGE_DETAIL", Images::LOW},
    {"MED_IMAGE_DETAIL", Images::MEDIUM},
    {"HIGH_IMAGE_DETAIL", Images::HIGH},
    method<&Images::GetImage>("GetImage", true, true),
    method<&Images::FindDetailPath>("FindDetailPath"),
    method<&Images::SetImageDetail>("SetImageDetail"),
    method<&Images::EnableMipMaps>("EnableMipMaps"),
    method<&Images::AreMipMapsEnabled>("AreMipMapsEnabled"),
    method<&Images::SetDefaultTextureFilterQuality>("SetDefaultTextureFilterQuality"),
};
static constexpr ScriptClass imageManagerScript = scriptClass<Images>(imageManagerFunctions, SINGLETON);

// Scripts only hand these on.
static constexpr ScriptClass cameraScript = scriptClass<NiCamera>({}), imageScript = scriptClass<NiImage>({});

static constexpr const ScriptClass* modelTables[] = {
    &animNodeScript,
    &animBlenderScript,
    &animationManagerScript,
    &modelManagerScript,
    &imageManagerScript,
    &cameraScript,
    &imageScript,
};

} // namespace Bindings

void AddModelScripts()
{
    static const LinkedGlobal globals[] = {
        linkedReadOnly(g_kModelManager, "g_kModelManager"),
        linkedReadOnly(g_kImageManager, "g_kImageManager"),
        linkedReadOnly(g_kAnimationManager, "g_kAnimationManager"),
    };
    AddLinkedGlobals(globals);
    ScriptClasses::AddTables(Bindings::modelTables);
}
