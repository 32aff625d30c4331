#pragma once

#include "geometry/MetaVolume.h"
#include "geometry/damage/DamagePiece.h"
#include "geometry/voxels/NiBinaryVoxelData.h"

#include <map>

class MeshBuilder;

// The voxel side of one damaged hull, in the space of its model.
//
// It keeps the damage field at every corner of the grid. A corner where the field exceeds the threshold is destroyed,
// and a voxel with eight destroyed corners is gone. Two voxels hold together while all corners that they share are
// intact. The crater surface, which lines the holes, is the iso-surface of the field at the same threshold.
//
// A copy is independent of the original, which is how a piece that breaks off gets its state.
class VoxelDamageState {
public:
    VoxelDamageState(NiBinaryVoxelData& data_, float threshold_);

    // With both off, damage volumes are ignored.
    void SetMeshEnabled(bool on) { meshEnabled = on; }
    void SetPiecesEnabled(bool on) { piecesEnabled = on; }

    // -- Damage -------------------------------------------------------------------------------------------------------
    void AddDamageVolume(const MetaVolume& volume); // queues it
    bool HasPendingDamage() const { return !pending.empty(); }
    void ApplyPendingDamage();

    // -- Queries ------------------------------------------------------------------------------------------------------
    const DamagePiece& GetHullVoxels() const { return hull; } // its count stays that of the undamaged hull
    bool TestPoint(const NiPoint3& point) const;
    bool IsCutAway(const NiPoint3& point) const;                        // see HullVolume
    std::optional<NiPoint3> FindSolidNear(const NiPoint3& point) const; // see HullVolume
    // Whether a line that has met the skin where it is gone goes on to meet what is left of the hull.
    bool AcceptRayHit(const NiPoint3& point, const NiPoint3& direction) const;

    // -- Pieces (_Pieces) ---------------------------------------------------------------------------------------------
    // The parts into which the last `ApplyPendingDamage` has cut the hull; none if it has stayed in one.
    std::vector<DamagePiece> FindPieces();
    // Keeps the voxels whose centres are within that distance of the piece, which may belong to another grid. From then
    // on the hull has a crater surface in any case, because nothing else would close its broken end.
    void RestrictToPiece(const DamagePiece& piece, float distance);

    // -- The crater surface (_Crater) ---------------------------------------------------------------------------------
    bool HasCraterChanged() const { return craterChanged; } // since its mesh was last built
    void RebuildCraterMesh(MeshBuilder& builder);

private:
    using CornerValues = std::array<float, 8>;
    struct CraterCell {
        struct Vertex {
            NiPoint3 position;
            std::size_t edge; // shared with the neighbouring voxels, which find the same vertex by this number
        };
        CornerValues values{};
        std::vector<Vertex> triangles;      // of a voxel without a tree, three vertices each
        std::vector<ConvexPolygon> clipped; // of a voxel with one
    };
    class PartSearch;

    const VoxelGrid& GetGrid() const { return data->GetGrid(); }
    VoxelBox GetDamageBox(const MetaVolume& volume) const;
    CornerValues GetCornerValues(Voxel voxel) const;
    std::uint8_t FindCornersAboveThreshold(const CornerValues& values) const;
    void StampDamageBox(const VoxelBox& box, std::vector<bool>& isStamped);
    void StampVoxel(Voxel voxel);
    bool IsVoxelSolid(Voxel voxel) const; // in the undamaged hull

    // _Pieces
    bool IsCut(std::size_t index) const;
    std::uint32_t GetConnectivity(std::size_t index) const;

    // _Crater
    void BuildCraterCell(Voxel voxel, const CornerValues& values);

    NiPointer<NiBinaryVoxelData> data;
    float threshold;
    bool meshEnabled = false, piecesEnabled = false;
    DamagePiece hull;
    std::vector<MetaVolume> pending;

    // These two are empty until the first damage.
    std::vector<float> field;                   // for each lattice point
    std::vector<std::uint8_t> destroyedCorners; // for each voxel, one bit a corner

    std::vector<std::size_t> cutVoxels;       // of the last pass: where the search for parts begins
    std::map<std::size_t, CraterCell> crater; // by voxel
    bool craterChanged = false;
};
