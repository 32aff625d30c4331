#pragma once

#include "engine/objects/NiStream.h"
#include "engine/scene/NiCamera.h"
#include "models/animation/RKAnimNode.h"

#include <memory>
#include <string>

// One entry of the model cache: file name, loaded model and reference count.
class RKModelContainer {
public:
    // Empty for no name of an animated root, and for no texture path of its own.
    RKModelContainer(std::string fileName_, std::string rootNodeName_, std::string texturePath_)
        : fileName(std::move(fileName_)), rootNodeName(std::move(rootNodeName_)), texturePath(std::move(texturePath_))
    {}
    // A model that was made in memory.
    RKModelContainer(std::string name, RKAnimNode* root_) : fileName(std::move(name)), root(root_) {}

    const std::string& GetFileName() const { return fileName; }
    RKAnimNode* GetRoot() const { return root; } // null until the file has been read, and for a file without a model
    NiCamera* GetCamera() const { return camera; }

    // Images are shared through the map.
    void Load(NiTextureMap& textures);
    bool LoadIncrementalStep(NiTextureMap& textures); // false when finished

    std::int32_t refCount = 0;

private:
    bool Start(NiTextureMap& textures);
    void ExtractModel();

    std::string fileName, rootNodeName, texturePath;
    NiPointer<RKAnimNode> root;
    NiPointer<NiCamera> camera;       // stored in the file beside the model
    std::unique_ptr<NiStream> stream; // while the file is being read
};
