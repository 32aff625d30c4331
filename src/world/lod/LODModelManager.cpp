/*
 * Maps names to models, decides when the map lets go of them, and saves and loads them. The map
 * holds counted pointers, so removing or replacing an entry destroys a model only if nothing else
 * holds it. A model's referenced flag decides whether a purge keeps it, and in a saved game which
 * of two lists it goes into.
 */
#include "world/lod/LODModelManager.h"

#include "framework/objects/Record.h"
#include "models/RKModelManager.h"
#include "world/objects/DamageableObject.h"

#include <algorithm>

// The object is created on the heap and only a reference is kept, so no static destructor runs for
// it at exit.
LODModelManager& g_kLODModelManager = *new LODModelManager;

LODModel* LODModelManager::Find(const char* name) const
{
    const auto found = name ? models.find(name) : models.end();
    return found == models.end() ? nullptr : found->second.Get();
}

LODModel* LODModelManager::Create(const char* name, const LODModel::Settings& settings)
{
    if (!name)
        return nullptr;
    return models[name] = new LODModel(settings);
}

LODModel* LODModelManager::GetModel(const char* name)
{
    LODModel* const model = Find(name);
    if (model)
        model->SetReferenced(true);
    return model;
}

bool LODModelManager::PrepareNextLevel()
{
    // The search stops at the first model that had a file to prepare, so a call prepares one file
    // at most, going through the models by name.
    return std::ranges::any_of(models, [](const auto& entry) { return entry.second->PrepareNextLevel(); });
}

void LODModelManager::Unrefer(const char* name)
{
    if (LODModel* const model = Find(name))
        model->Unrefer();
}

void LODModelManager::Purge()
{
    // Models go first: their destructors return file references, and only then can the model
    // manager drop those files.
    std::erase_if(models, [](const auto& entry) { return !entry.second->IsReferenced(); });
    g_kModelManager.Purge();
}

void LODModelManager::ForgetAll()
{
    models.clear();
    g_kModelManager.Purge();
}

void LODModelManager::SetGlowMapsEnabled(bool on)
{
    // Setting the present value again returns here and spares the walk over all objects.
    if (std::exchange(glowMaps, on) == on)
        return;
    for (DamageableObject* object : RKObject::GetAllObjects<DamageableObject>())
        on ? object->ApplyGlowTextures() : object->DisableGlowAlphaMaps();
}

// -- Saved games ------------------------------------------------------------------------------------------------------
// Two lists, the referenced models first. Each entry begins with true, and false ends a list.

bool LODModelManager::Save(RKFileStream& stream) const
{
    Record record(stream, Record::Task::SAVE);
    // The flag is not written with a model; the list it stands in tells it.
    for (const bool referenced : {true, false}) {
        for (const auto& [name, model] : models) {
            if (model->IsReferenced() != referenced)
                continue;
            stream.WriteBool(true);
            stream.WriteSizedString(name);
            model->Fields(record);
        }
        stream.WriteBool(false);
    }
    return record.IsOk();
}

bool LODModelManager::Load(RKFileStream& stream)
{
    Record record(stream, Record::Task::LOAD);
    for (const bool referenced : {true, false})
        while (record.IsOk() && stream.ReadBool()) {
            LODModel* const model = Create(stream.ReadSizedString().value_or("").c_str());
            // A new model starts as referenced, so this clears the flag for those of the second
            // list.
            model->SetReferenced(referenced);
            model->Fields(record);
        }
    return record.IsOk();
}
