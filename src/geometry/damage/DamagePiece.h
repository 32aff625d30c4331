#pragma once

#include "geometry/voxels/VoxelGrid.h"

#include <cstdint>
#include <vector>

// A set of voxels of a hull's grid: what is left of the hull, or one of the parts into which it has fallen.
class DamagePiece {
public:
    // `voxels` has an entry for each voxel of the grid, 1 for a member. The box holds all members.
    DamagePiece(const VoxelGrid& grid_, std::vector<std::uint8_t> voxels_, std::int32_t voxelCount_,
                const VoxelBox& box_)
        : grid(grid_), voxels(std::move(voxels_)), voxelCount(voxelCount_), box(box_)
    {}

    const VoxelGrid& GetGrid() const { return grid; }
    // As given at construction. A part's members include the layer of voxels around it, but its count does not.
    std::int32_t GetVoxelCount() const { return voxelCount; }

    // In the space of the model.
    NiPoint3 GetMinimum() const { return grid.GetCorner(box.first); }
    NiPoint3 GetMaximum() const { return grid.GetCorner(box.end); }
    NiPoint3 GetCenter() const { return (GetMinimum() + grid.GetCorner(box.end + Voxel{-1, -1, -1})) / 2; }

    const std::vector<std::uint8_t>& GetVoxels() const { return voxels; }
    bool Has(std::size_t index) const { return voxels[index]; }
    bool Has(Voxel voxel) const { return grid.Contains(voxel) && Has(grid.IndexOf(voxel)); }
    // Whether a member lies within that distance of the point, along each axis.
    bool IsNear(const NiPoint3& point, float distance) const;
    // Whether the point lies in a member or on its border.
    bool Touches(const NiPoint3& point) const { return IsNear(point, grid.cell / 1000); }
    // One bit for each side of the box that the point lies clearly beyond. A triangle whose corners have a bit in
    // common touches no member anywhere.
    std::uint8_t FindSidesBeyond(const NiPoint3& point) const;

    void Remove(std::size_t index) { voxels[index] = 0; }
    void SetBox(const VoxelBox& box_) { box = box_; } // a smaller one that still holds all members

private:
    VoxelGrid grid;
    std::vector<std::uint8_t> voxels;
    std::int32_t voxelCount;
    VoxelBox box;
};
