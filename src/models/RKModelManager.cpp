/*
 * Keeps models by file name with a count of references, and loads them at once or through a queue
 * that advances one step per call. Both ways end in Keep, which discards a file that gave no
 * model. Clones are made from the cached original, and Purge removes models whose count has
 * dropped to 0. The loads share one map of textures, which UploadTextures passes to the renderer
 * in portions.
 */
#include "models/RKModelManager.h"

#include "engine/renderer/NiRenderer.h"
#include "models/ModelTree.h"

RKModelManager& g_kModelManager = *new RKModelManager;

static std::unique_ptr<RKModelContainer> NewContainer(const char* fileName, const char* rootNodeName,
                                                      const char* texturePath)
{
    // Null becomes the empty text that the container takes for "not given". The file name is not
    // covered: callers must check it first.
    const auto text = [](const char* given) { return given ? given : ""; };
    return std::make_unique<RKModelContainer>(fileName, text(rootNodeName), text(texturePath));
}

RKModelContainer* RKModelManager::Find(const char* fileName) const
{
    return fileName ? models.FindEntry(std::string_view(fileName)) : nullptr;
}

RKModelContainer* RKModelManager::Keep(std::unique_ptr<RKModelContainer> read)
{
    // A container without a root is destroyed here, together with its count, so a later request
    // reads the file again.
    return read->GetRoot() ? &models.Insert(std::move(read)) : nullptr;
}

// -- Loading ----------------------------------------------------------------------------------------------------------

RKModelContainer* RKModelManager::FindOrLoad(const char* fileName, const char* rootNodeName, const char* texturePath)
{
    if (!fileName || !*fileName)
        return nullptr;
    RKModelContainer* model = Find(fileName);
    if (!model) {
        std::unique_ptr<RKModelContainer> read;
        // A file that is waiting or half read is taken from the queue and finished now, instead of
        // being read twice. Its references come along: queued twice and then loaded, it has a
        // count of 3. It also keeps the root name and texture path it was queued with.
        for (auto it = queue.begin(); it != queue.end(); ++it)
            if ((*it)->GetFileName() == fileName) {
                read = std::move(*it);
                queue.erase(it);
                break;
            }
        if (!read)
            read = NewContainer(fileName, rootNodeName, texturePath);
        read->Load(textures);
        model = Keep(std::move(read));
    }
    if (model)
        ++model->refCount;
    return model;
}

bool RKModelManager::LoadModel(const char* fileName, const char* rootNodeName, const char* texturePath)
{
    // Each call that succeeds adds a reference, even when the model was already there.
    return FindOrLoad(fileName, rootNodeName, texturePath);
}

RKModelContainer* RKModelManager::FindQueued(const char* fileName) const
{
    for (const auto& waiting : queue)
        if (fileName && waiting->GetFileName() == fileName)
            return waiting.get();
    return nullptr;
}

void RKModelManager::LoadModelIncremental(const char* fileName, const char* rootNodeName, const char* texturePath)
{
    if (!fileName || !*fileName)
        return;
    RKModelContainer* model = Find(fileName);
    if (!model)
        model = FindQueued(fileName);
    if (!model)
        model = queue.emplace_back(NewContainer(fileName, rootNodeName, texturePath)).get();
    // Counted while still in the queue, so that a Purge after the load does not remove the model.
    ++model->refCount;
}

bool RKModelManager::DoIncrementalLoad()
{
    // Only the front is worked on, so files finish in the order of the queue. The result also
    // tells whether others still wait after one has finished.
    if (!queue.empty() && !queue.front()->LoadIncrementalStep(textures)) {
        Keep(std::move(queue.front()));
        queue.pop_front();
    }
    return !queue.empty();
}

// The references collected by the waiting entries are lost with them.
void RKModelManager::ClearIncrementalLoadQueue() { queue.clear(); }

bool RKModelManager::AddModel(RKAnimNode* root, const char* name)
{
    // Starts with one reference, or the next Purge would remove it.
    models.Insert(std::make_unique<RKModelContainer>(name ? name : "", root)).refCount = 1;
    return true;
}

// -- Models -----------------------------------------------------------------------------------------------------------

RKAnimNode* RKModelManager::GetModel(const char* fileName)
{
    // Looked up first because FindOrLoad adds a reference on each call. This way a first GetModel
    // that has to load a new file leaves the count at 1, and later ones do not change it.
    RKModelContainer* model = Find(fileName);
    if (!model)
        model = FindOrLoad(fileName);
    return model ? model->GetRoot() : nullptr;
}

NiCamera* RKModelManager::GetCamera(const char* fileName)
{
    RKModelContainer* model = Find(fileName);
    if (!model)
        model = FindOrLoad(fileName);
    return model ? model->GetCamera() : nullptr;
}

template <class T> static NiPointer<T> CloneOf(const T* original)
{
    // The pointer that Clone returns lives until the result has taken its own reference, so the
    // clone is not freed in between.
    return original ? static_cast<T*>(original->Clone().Get()) : nullptr;
}

NiPointer<RKAnimNode> RKModelManager::CloneModel(const char* fileName) { return CloneOf(GetModel(fileName)); }
NiPointer<NiCamera> RKModelManager::CloneCamera(const char* fileName) { return CloneOf(GetCamera(fileName)); }

NiPointer<RKAnimNode> RKModelManager::CopyModel(const char* fileName)
{
    NiPointer<RKAnimNode> copy = CloneModel(fileName);
    // Geometry that the clone shares is copied, so it can be changed without altering the cached
    // model. A null copy is passed over.
    UniquifyGeometryInTree(copy);
    return copy;
}

// -- References -------------------------------------------------------------------------------------------------------

void RKModelManager::Refer(const char* fileName)
{
    if (RKModelContainer* const model = Find(fileName))
        ++model->refCount;
}

void RKModelManager::Unrefer(const char* fileName)
{
    // The count stops at 0, so one call too many does not cancel a later Refer.
    if (RKModelContainer* const model = Find(fileName); model && model->refCount > 0)
        --model->refCount;
}

void RKModelManager::UnreferAll(const char* fileName)
{
    // The model itself stays in the cache until a Purge, and can be referred to again before that.
    if (RKModelContainer* const model = Find(fileName); model && model->refCount > 0)
        model->refCount = 0;
}

void RKModelManager::FreeModel(const char* fileName)
{
    // Removes the entry whatever its count. A root still held by an NiPointer elsewhere outlives
    // it.
    if (fileName)
        models.Remove(std::string_view(fileName));
}

void RKModelManager::Purge()
{
    // Runs from the end, so that a removal does not shift entries still to be visited.
    for (std::int32_t i = models.GetCount(); i-- > 0;)
        if (models.At(i)->refCount < 1)
            models.RemoveAt(i);
}

void RKModelManager::FreeAllModels()
{
    models.DeleteAll();
    textures.clear();
    // Otherwise a new map with as many textures as the old one would pass for uploaded.
    UploadTexturesAgain();
    ClearIncrementalLoadQueue();
}

// -- Textures ---------------------------------------------------------------------------------------------------------

void RKModelManager::UploadTextures(NiRenderer& renderer)
{
    // 1048576 pixels, the size of one texture of 1024 by 1024.
    constexpr int mostPixels = 1 << 20; // in a frame
    // The size of the map at the last complete pass is the marker: a texture added since then
    // makes it differ and starts another pass.
    if (uploadedTextures == textures.size())
        return;
    int pixelsLeft = mostPixels;
    bool isAnyLeft = false;
    for (const auto& [path, image] : textures) {
        // An image still being decoded in the background is left for a later frame, and keeps the
        // pass from counting as complete.
        if (!image->IsDecoded())
            isAnyLeft = true;
        else
            pixelsLeft -= renderer.UploadPart(*image, pixelsLeft);
        // With the budget used up, the size is not recorded, so the next frame goes through the
        // map again.
        if (pixelsLeft <= 0)
            return;
    }
    if (!isAnyLeft)
        uploadedTextures = textures.size();
}
