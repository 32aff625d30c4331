#pragma once

#include "engine/objects/NiObject.h"
#include "geometry/voxels/VoxelGrid.h"
#include "geometry/voxels/VoxelTree.h"

// The solid model of an undamaged hull: a grid of voxels, each of which is empty, interior, or crossed by the surface,
// which a small BSP tree then describes. It also knows which neighbouring voxels are joined by material.
//
// The `Voxelizer` builds it once for a model file. After that it is only read, and all objects with that model share
// it.
class NiBinaryVoxelData : public NiObject {
    NI_CLASS(NiBinaryVoxelData, NiObject)

    // The voxel through which a row enters the interior is both: it has a tree, and its lowest corner counts as solid.
    struct Cell {
        static constexpr std::uint32_t NO_TREE = 0x7FFFFFFF;
        std::uint32_t root : 31 = NO_TREE; // index into the nodes
        std::uint32_t isInterior : 1 = false;

        bool HasTree() const { return root != NO_TREE; }
        bool IsEmpty() const { return !isInterior && !HasTree(); }
    };
    struct Solid {
        VoxelGrid grid;
        std::vector<Cell> cells;
        std::vector<VoxelTree::Node> nodes;
        std::vector<NiPlane> planes;

        VoxelTree GetVoxelTree(std::uint32_t root) const { return {nodes.data(), planes.data(), root}; }
    };

    NiBinaryVoxelData() = default; // to be loaded
    explicit NiBinaryVoxelData(Solid solid_);

    const VoxelGrid& GetGrid() const { return solid.grid; }

    // These take the index of a voxel in the grid.
    bool IsInteriorPoint(std::size_t voxel) const { return solid.cells[voxel].isInterior; }
    std::optional<VoxelTree> FindVoxelTree(std::size_t voxel) const
    {
        if (!solid.cells[voxel].HasTree())
            return std::nullopt;
        return solid.GetVoxelTree(solid.cells[voxel].root);
    }
    // A bit for each of VOXEL_NEIGHBOURS: the face, edge or corner that the two voxels share touches material. No bit
    // points out of the grid.
    std::uint32_t GetNeighbourMask(std::size_t voxel) const { return neighbourMasks[voxel]; }

    // 1 for each voxel that is not empty.
    const std::vector<std::uint8_t>& GetOccupancy() const { return occupancy; }
    std::int32_t GetVoxelCount() const { return voxelCount; }

    bool IsSolid(Voxel latticePoint) const { return IsMarked(latticePoint, CORNER); }

    void Fields(NiStream& stream) override;

private:
    // What begins at a lattice point, numbered by the axes along which it extends: x is 1, y is 2 and z is 4.
    enum Feature { CORNER, X_EDGE, Y_EDGE, XY_FACE, Z_EDGE, XZ_FACE, YZ_FACE, FEATURES };
    struct SharedFeature {
        Voxel offset; // of its lattice point
        Feature feature;
    };
    static SharedFeature GetSharedFeature(Voxel neighbour);

    VoxelBox GetInnerPoints() const { return {{1, 1, 1}, solid.grid.size}; } // the others carry no marks
    bool IsMarked(Voxel latticePoint, Feature feature) const;
    std::uint8_t FindMarks(Voxel latticePoint) const;
    void ComputeMarks();
    void ComputeLookupTables();
    void MarkFields(NiStream& stream, Feature feature);

    Solid solid;
    std::vector<std::uint8_t> marks; // for each voxel's lowest corner, a bit for each feature that touches material

    std::vector<std::uint32_t> neighbourMasks;
    std::vector<std::uint8_t> occupancy;
    std::int32_t voxelCount = 0;
};
