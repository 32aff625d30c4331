#pragma once

#include "engine/images/NiImage.h"
#include "engine/scene/NiLODNode.h"
#include "geometry/OBBModel.h"
#include "world/lod/LODLevel.h"
#include "world/lod/ModelInstance.h"

#include <memory>
#include <optional>
#include <vector>

// The model of a class of ships: one model file for each level of detail, the finest first. Scripts define it once
// through `LODModelManager`, and each object that shows it gets a `ModelInstance`.
//
// The first instance reads the voxels, and prepares the files in the model manager (merged shapes, bounding-box trees,
// gloss maps) unless that was done while a mission's models were read. Later ones only clone them. Instances keep their
// model alive, also when the manager has let go of it.
class LODModel : public NiObject {
    NI_CLASS(LODModel, NiObject)

    struct Settings {
        std::int32_t collisionTreeDepth =
            0; // 0: vertices probe other hulls; else triangles, found this deep in the trees
        std::int32_t maximumDropLevel = 10000; // the graphics options skip at most so many of the finest levels
        std::int32_t damageLevelIndex =
            10000;           // this level's damage is kept up to date besides that of the one on screen
        float scale = 0.01f; // from the units of the files to world units
    };
    explicit LODModel(const Settings& settings_);
    ~LODModel() override; // gives its files back to the model manager

    // -- Definition ---------------------------------------------------------------------------------------------------
    void AddLOD(LODLevel level);
    // The folder for textures that do not lie beside a model file. Null: "data/Models/SharedTextures".
    void SetTextureSharePath(const char* path) { textureSharePath = path; }
    // Shapes whose texture's file name contains the target name show this image in the glow pass. An image that cannot
    // be read is left out.
    void AddGlowPassTexture(const char* targetName, const char* imageFile);

    const Settings& GetSettings() const { return settings; }
    int GetLevelCount() const { return static_cast<int>(levels.size()); }
    const LODLevel& GetLevel(int index) const { return levels[static_cast<std::size_t>(index)].description; }
    int GetFirstLevel() const; // the finest one that the graphics options allow at present

    // -- Use ----------------------------------------------------------------------------------------------------------
    // Request the files of the levels in use ahead of the first instance: at once, or through the incremental queue.
    void Load() { RequestFiles(false); }
    void LoadIncremental() { RequestFiles(true); }
    // Prepares one of the files that have been read. False when there is none left.
    bool PrepareNextLevel();
    std::unique_ptr<ModelInstance> CreateInstance(); // counts as a reference until it is destroyed

    // A model is referenced from its creation until the count of references falls back to 0. The manager purges the
    // others.
    bool IsReferenced() const { return referenced; }
    void SetReferenced(bool on) { referenced = on; }
    void Unrefer();

    using NiObject::Fields;
    void Fields(Record& record); // loading it also loads the files

private:
    struct Level {
        LODLevel description;
        bool holdsModelFile = false, holdsVoxelCache = false; // a reference in the model manager
        NiPointer<OBBModel> sharedTrees = {};                 // of the prepared file; instances copy its boxes
        std::optional<DamageSettings> damageSettings = {};    // once the damage textures are loaded
    };
    struct GlowPassTexture {
        OptionalText targetName, imageFile;
        NiPointer<NiImage> image;
    };

    void RequestFiles(bool incrementally);
    void RequestFiles(Level& level, bool incrementally);

    // _Build
    ModelInstance::Level LoadLevel(Level& level);
    NiNode* GetSharedModel(Level& level);
    NiNode* GetPreparedModel(Level& level);
    static NiBinaryVoxelData* GetVoxels(Level& level, NiNode& sharedModel);
    std::vector<NiLODNode::Range> GetSwitchRanges(int levelsUsed) const;

    Settings settings;
    OptionalText textureSharePath;
    std::vector<Level> levels;
    std::vector<GlowPassTexture> glowPassTextures;
    std::int32_t references = 0;
    bool referenced = true;
};
