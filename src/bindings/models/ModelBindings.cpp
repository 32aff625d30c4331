/*
 * Gives scripts the model and image managers, both singletons reachable through read-only globals.
 * Ownership decides how a model entry is written: clones and copies are new objects, so their
 * lambdas finish with HandOut() to pass the result to the script, while GetModel and GetCamera are
 * bound directly. A new entry that creates an object needs the same step as the cloning ones.
 */
#include "models/ImageManagerClass.h"
#include "models/RKModelManager.h"
#include "script/binding/Bindings.h"

namespace Bindings {

using Models = RKModelManager;
// A clone or copy belongs to its first holder.
constexpr ScriptFunction modelManagerFunctions[] = {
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

using Images = ImageManagerClass;
// The script names carry an _IMAGE_DETAIL suffix that the C++ constants lack. GetImage passes true
// for its last two parameters when a script omits them.
constexpr ScriptFunction imageManagerFunctions[] = {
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

void AddModelBindings()
{
    AddClass(scriptClass<Models>(modelManagerFunctions, SINGLETON));
    AddClass(scriptClass<Images>(imageManagerFunctions, SINGLETON));
    // Cameras and images have empty tables: scripts can receive them from the managers and pass
    // them on, but find no functions here.
    AddClass(scriptClass<NiCamera>({}));
    AddClass(scriptClass<NiImage>({}));
    AddLinkedGlobals({
        linkedReadOnly(g_kModelManager, "g_kModelManager"),
        linkedReadOnly(g_kImageManager, "g_kImageManager"),
    });
}

} // namespace Bindings
