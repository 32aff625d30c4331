#pragma once

#include "framework/containers/SortedArray.h"
#include "models/RKModelContainer.h"

#include <deque>

class NiRenderer;

// The model cache, and the only code that reads model files. It is keyed by the exact name that content gives.
//
// Every file is read once and stays; reference counts only decide what `Purge` may free. To show a model, take a clone,
// which shares geometry and textures with it and outlives it. To change vertices, take a copy. Textures that several
// models name are shared until `FreeAllModels`.
//
// A file can also be queued and read incrementally, one step per call of `DoIncrementalLoad`; asking for it sooner
// finishes it at once. A file that cannot be read leaves nothing behind, and the next call tries again.
class RKModelManager {
public:
    static constexpr NiRTTI ms_RTTI{"RKModelManager"};

    // Adds a reference, reading the file if necessary; false if it holds no model. The root node is the one that
    // animations move as a whole ("Bip01" for a character). The texture path lists folders, separated by ";"; without
    // one, textures are looked for beside the file first.
    bool LoadModel(const char* fileName, const char* rootNodeName = nullptr, const char* texturePath = nullptr);
    void LoadModelIncremental(const char* fileName, const char* rootNodeName = nullptr,
                              const char* texturePath = nullptr);
    bool DoIncrementalLoad(); // whether more is waiting
    void ClearIncrementalLoadQueue();
    bool IsModelLoaded(const char* fileName) const { return Find(fileName); } // not while it is queued
    bool IsModelQueued(const char* fileName) const { return FindQueued(fileName); }
    bool AddModel(RKAnimNode* root, const char* name); // with one reference; a name may stand twice

    // The model itself, for all to share. Null when there is none. Only the call that reads the file counts a
    // reference.
    RKAnimNode* GetModel(const char* fileName);
    NiPointer<RKAnimNode> CloneModel(const char* fileName);
    NiPointer<RKAnimNode> CopyModel(const char* fileName); // with geometry of its own
    NiCamera* GetCamera(const char* fileName);             // stored in the file beside the model
    NiPointer<NiCamera> CloneCamera(const char* fileName);

    // Nothing happens for a name that is not loaded.
    void Refer(const char* fileName);
    void Unrefer(const char* fileName);
    void UnreferAll(const char* fileName);
    void FreeModel(const char* fileName); // whatever its count
    void Purge();                         // all that nobody refers to
    void FreeAllModels();                 // with the shared images and what is queued

    NiTextureMap& GetSharedTextures() { return textures; }
    // Once a frame: uploads a few of these that have never been drawn. Else a ship that comes near for the first time
    // would hold up the fight.
    void UploadTextures(NiRenderer& renderer);
    void UploadTexturesAgain() { uploadedTextures = 0; } // for another renderer, or another size

private:
    RKModelContainer* Find(const char* fileName) const;
    RKModelContainer* FindQueued(const char* fileName) const;
    RKModelContainer* FindOrLoad(const char* fileName, const char* rootNodeName = nullptr,
                                 const char* texturePath = nullptr);
    RKModelContainer* Keep(std::unique_ptr<RKModelContainer> read); // null when nothing came out of it

    NiTextureMap textures;
    std::size_t uploadedTextures = 0; // the number of textures when all had last been uploaded
    SortedArray<RKModelContainer, &RKModelContainer::GetFileName> models;
    std::deque<std::unique_ptr<RKModelContainer>> queue;
};

extern RKModelManager& g_kModelManager;
