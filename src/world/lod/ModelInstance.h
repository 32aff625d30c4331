#pragma once

#include "engine/scene/NiLODNode.h"
#include "geometry/MetaVolume.h"
#include "geometry/damage/HullDamageGeometry.h"

#include <memory>
#include <span>
#include <vector>

class LODModel;

// One object's copy of a level-of-detail model, with the damage that it has taken: a switch node with one clone for
// each level in use. The clones share vertices, textures and bounding-box trees with all other instances.
//
// It holds one reference to its model for as long as it lives, and keeps the levels that it was made with when the
// graphics options change. Below the switch node, lengths are in the units of the model files.
//
// A piece that has broken off a hull has an instance too, with a single level and without a model.
class ModelInstance {
public:
    struct Level { // all are null for a level whose file could not be read
        NiPointer<NiNode> node;
        NiPointer<OBBModel> obbModel;                 // null also for a level without trees
        std::unique_ptr<HullDamageGeometry> geometry; // null also for a level that shows no damage
    };

    // A part that has broken off, and waits to become an object. Its instance has its origin at the part's centre.
    struct LoosePiece {
        std::unique_ptr<ModelInstance> instance;
        NiPoint3 center; // in the hull that it came from
        float share = 0; // of that hull's voxels before any damage
    };

    // For `LODModel::CreateInstance`. `firstLevel` is the model's index of `levels[0]`.
    ModelInstance(LODModel& model, int firstLevel, std::vector<Level> levels, std::vector<NiLODNode::Range> ranges);
    ~ModelInstance();
    ModelInstance(const ModelInstance&) = delete;
    ModelInstance& operator=(const ModelInstance&) = delete;

    LODModel* GetModel() const { return model; } // null for a piece
    NiLODNode& GetNode() const { return *node; } // its child slots match the levels
    float GetScale() const { return node->GetScale(); }
    std::span<const Level> GetLevels() const { return levels; }
    NiNode* GetVisibleLevel() const; // the one drawn last, else the finest; null when no file could be read

    // -- Collisions ---------------------------------------------------------------------------------------------------
    OBBModel* GetCollisionRoot() const { return collisionRoot; } // of the finest level that has trees
    // The geometry of the finest level that has voxels. It decides where the hull breaks. Null: nothing can lie inside.
    HullDamageGeometry* GetHull() const { return hull; }
    std::int32_t GetCollisionTreeDepth() const;

    // -- Damage -------------------------------------------------------------------------------------------------------
    void SetDamageSwitches(const DamageSwitches& switches); // before the first damage
    void AddDamageVolume(const MetaVolume& volume);         // shown by the next update
    std::span<const MetaVolume> GetDamageVolumes() const { return damageVolumes; }
    void CutHull(); // applies the queued damage to `GetHull()`
    // How many volumes there were after each cut. Those of one cut decide together which part is the largest.
    const std::vector<std::int32_t>& GetCuts() const { return cuts; }
    int GetDamageLevelIndex() const;                  // see LODModel::Settings; an index into this instance's levels
    HullDamageGeometry* GetGeometry(int level) const; // null also for a level that it does not have
    bool IsDamageUpToDate() const;                    // in all levels, and no loose piece waits

    // Whether the damage last applied to `GetHull()` has cut it apart. If so the largest part stays, and the others
    // become loose pieces. Crumbs vanish.
    bool BreakApart();
    std::vector<LoosePiece> TakeLoosePieces();

    // -- Looks --------------------------------------------------------------------------------------------------------
    void ApplyGlowTextures();

private:
    ModelInstance(LODModel* model, int firstLevel, std::vector<Level> levels, std::vector<NiLODNode::Range> ranges,
                  const NiTransform& placement);
    void AttachLevels();
    LoosePiece CreatePiece(const DamagePiece& part);
    void KeepLargestPart(const DamagePiece& part); // in all levels, or what is lost would grow back in the distance

    const NiPointer<LODModel> model;
    const int firstLevel;
    const std::vector<Level> levels;
    const NiPointer<NiLODNode> node = new NiLODNode;
    OBBModel* collisionRoot = nullptr;
    HullDamageGeometry* hull = nullptr;
    std::vector<MetaVolume> damageVolumes;
    std::vector<std::int32_t> cuts;
    std::vector<LoosePiece> loosePieces;
};
