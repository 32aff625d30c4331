#pragma once

#include "geometry/HullVolume.h"
#include "geometry/damage/DamageMeshClipper.h"
#include "geometry/damage/VoxelDamageState.h"

#include <memory>

// The damage of one level of detail of one object. It ties together the voxels that are left (`VoxelDamageState`) and
// the skin that is drawn (`DamageMeshClipper`), and makes picks and collisions meet the hull as it is now.
//
// A hit only marks the skin that it reaches, and queues its volume for the voxels. The owner does the rest when it has
// time:
//
//     geometry.ApplyPendingDamage();
//     const std::vector<DamagePiece> parts = geometry.FindPieces();
//     ... `CloneForPiece` for the parts that fly off, then `RestrictToPiece` for the one that stays ...
//     geometry.UpdateVisibleMesh();
//
// Volumes and pieces are in the space of the model's root, in the units of the model file.
class HullDamageGeometry final : public HullVolume, private OBBHitFilter {
public:
    // Without trees the skin shows no damage. Without voxels it has no inside, and cannot break.
    HullDamageGeometry(NiNode& root, OBBModel* trees_, NiBinaryVoxelData* voxelData, DamageSettings settings_);
    ~HullDamageGeometry() override;
    HullDamageGeometry(const HullDamageGeometry&) = delete;
    HullDamageGeometry& operator=(const HullDamageGeometry&) = delete;

    void SetSwitches(const DamageSwitches& switches); // before the first damage; all are off at first

    NiNode& GetModelRoot() const { return nodes.GetRoot(); }
    OBBModel* GetOBBModel() const { return trees; }
    bool HasVoxelModel() const { return voxels.has_value(); }
    std::int32_t GetVoxelCount() const; // of the undamaged hull

    // -- Damage -------------------------------------------------------------------------------------------------------
    void AddDamageVolume(const MetaVolume& volume);
    bool HasPendingDamage() const { return voxels && voxels->HasPendingDamage(); }
    void ApplyPendingDamage(); // to the voxels
    void UpdateVisibleMesh();
    bool IsUpToDate() const; // neither of the two has anything to do

    // -- Breaking -----------------------------------------------------------------------------------------------------
    // The parts into which the last `ApplyPendingDamage` has cut the hull; none if it has stayed in one.
    std::vector<DamagePiece> FindPieces();
    // A geometry under a new root that shows only this part. It takes damage, but never breaks again.
    std::unique_ptr<HullDamageGeometry> CloneForPiece(const DamagePiece& piece);
    // Keeps only this part, which may have been found in another level of the same model.
    void RestrictToPiece(const DamagePiece& piece);

    // -- HullVolume ---------------------------------------------------------------------------------------------------
    bool Contains(const NiPoint3& place) const override;
    bool IsCutAway(const NiPoint3& place) const override;
    std::optional<NiPoint3> FindSolidNear(const NiPoint3& place) const override;

private:
    const NiTransform& GetPlace() const; // of the model's root in the world
    bool FilterTriangle(NiTriShape& shape, int triangle, NiTriangle& vertices, std::int32_t& state) override;
    Answer ConfirmRayHit(const Line& line, Hit& hit, std::int32_t state) override;
    Answer ConfirmSegmentHit(const Line& line, Hit& hit, std::int32_t state) override;

    const DamageSettings settings;
    const NiPointer<OBBModel> trees;
    DamageNodes nodes;
    std::optional<VoxelDamageState> voxels;
    std::optional<DamageMeshClipper> clipper;
    NiPointer<NiTriShape> craterShape;
};
