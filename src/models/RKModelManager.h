#pragma once

#include "framework/containers/SortedArray.h"
#include "models/RKModelContainer.h"

#include <deque>

// The one place where model files are read, by the names that content gives them, letter for letter.
//
// Every file is read once and stays: counts only say what `Purge` may free. Whoever shows a model takes a clone, which
// shares geometry and images with it and outlives it; who changes vertices takes a copy. Images that several models
// name are shared until `FreeAllModels`.
//
// A file can also be queued and read in small steps, one a call of `DoIncrementalLoad`; who needs it sooner gets it
// whole at once. One that cannot be read leaves nothing behind, and the next call tries again.
class RKModelManager {
public:
    static constexpr NiRTTI ms_RTTI{"RKModelManager"};

    // One reference more, reading the file if need be; false when there is no model in it. A root node name says which
    // part animations move as a whole ("Bip01" for a figure). A texture path lists the folders of its images, separated
    // by
    // ";"; without one they are looked for beside the file first.
    bool LoadModel(const char* fileName, const char* rootNodeName = nullptr, const char* texturePath = nullptr);
    void LoadModelIncremental(const char* fileName, const char* rootNodeName = nullptr,
                              const char* texturePath = nullptr);
    bool DoIncrementalLoad(); // whether more is waiting
    void ClearIncrementalLoadQueue();
    bool IsModelLoaded(const char* fileName) const { return Find(fileName); } // not while it is queued
    bool AddModel(RKAnimNode* root, const char* name); // with one reference; a name may stand twice

    // The model itself, for all to share. Null when there is none. Only the call that reads the file counts a
    // reference.
    RKAnimNode* GetModel(const char* fileName);
    NiPointer<RKAnimNode> CloneModel(const char* fileName);
    NiPointer<RKAnimNode> CopyModel(const char* fileName); // with geometry of its own
    NiCamera* GetCamera(const char* fileName);             // that stands in the file beside the model
    NiPointer<NiCamera> CloneCamera(const char* fileName);

    // Nothing happens for a name that is not loaded.
    void Refer(const char* fileName);
    void Unrefer(const char* fileName);
    void UnreferAll(const char* fileName);
    void FreeModel(const char* fileName); // whatever its count
    void Purge();                         // all that nobody refers to
    void FreeAllModels();                 // with the shared images and what is queued

    NiTextureMap& GetSharedTextures() { return textures; }

private:
    RKModelContainer* Find(const char* fileName) const;
    RKModelContainer* FindOrLoad(const char* fileName, const char* rootNodeName = nullptr,
                                 const char* texturePath = nullptr);
    RKModelContainer* Keep(std::unique_ptr<RKModelContainer> read); // null when nothing came out of it

    NiTextureMap textures;
    SortedArray<RKModelContainer, &RKModelContainer::GetFileName> models;
    std::deque<std::unique_ptr<RKModelContainer>> queue;
};

extern RKModelManager& g_kModelManager;
