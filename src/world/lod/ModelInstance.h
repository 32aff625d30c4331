#pragma once

#include "engine/scene/NiLODNode.h"
#include "geometry/MetaVolume.h"

#include <memory>
#include <span>
#include <vector>

class HullVolume;
class LODModel;
class OBBModel;

// One object's copy of a level-of-detail model, with the damage that it has taken: a switch node with one clone for
// each level in use. The clones share vertices, textures and bounding-box trees with all other instances.
//
// It holds one reference to its model for as long as it lives, and keeps the levels that it was made with when the
// graphics options change. Below the switch node, lengths are in the units of the model files.
class ModelInstance {
public:
    struct Level { // both are null for a level whose file could not be read
        NiPointer<NiNode> node;
        NiPointer<OBBModel> obbModel; // null also for a level without trees
    };

    // For `LODModel::CreateInstance`. `firstLevel` is the model's index of `levels[0]`.
    ModelInstance(LODModel& model, int firstLevel, std::vector<Level> levels, std::vector<NiLODNode::Range> ranges);
    ~ModelInstance();
    ModelInstance(const ModelInstance&) = delete;
    ModelInstance& operator=(const ModelInstance&) = delete;

    LODModel& GetModel() const { return *model; }
    NiLODNode& GetNode() const { return *node; } // its child slots match the levels
    float GetScale() const { return node->GetScale(); }
    std::span<const Level> GetLevels() const { return levels; }
    NiNode* GetVisibleLevel() const; // the one drawn last, else the finest; null when no file could be read

    // -- Collisions ---------------------------------------------------------------------------------------------------
    OBBModel* GetCollisionRoot() const { return collisionRoot; } // of the finest level that has trees
    const HullVolume* GetHull() const { return hull.get(); }     // null when nothing can lie inside
    std::int32_t GetCollisionTreeDepth() const;

    // -- Damage -------------------------------------------------------------------------------------------------------
    void AddDamageVolume(const MetaVolume& volume) { damageVolumes.push_back(volume); }
    std::span<const MetaVolume> GetDamageVolumes() const { return damageVolumes; }
    int GetDamageLevelIndex() const; // see LODModel::Settings; an index into this instance's levels

    // -- Looks --------------------------------------------------------------------------------------------------------
    void ApplyGlowTextures();

private:
    void AttachLevels();

    const NiPointer<LODModel> model;
    const int firstLevel;
    const std::vector<Level> levels;
    const NiPointer<NiLODNode> node = new NiLODNode;
    OBBModel* collisionRoot = nullptr;
    std::unique_ptr<HullVolume> hull;
    std::vector<MetaVolume> damageVolumes;
};
