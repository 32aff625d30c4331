#pragma once

#include "engine/math/NiPoint3.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <optional>

// The coordinates of a voxel, which are also those of the lattice point at its lowest corner.
struct Voxel {
    int x = 0, y = 0, z = 0;

    constexpr int operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr int& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    friend constexpr Voxel operator+(Voxel a, Voxel b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr bool operator==(Voxel, Voxel) = default;

    // The offset of corner 0 to 7. Bit 0 of the number stands for x, bit 1 for y and bit 2 for z.
    static constexpr Voxel Corner(int number) { return {number & 1, number >> 1 & 1, number >> 2}; }
};

// The offsets of a voxel's 26 neighbours, in the order of the bits of a neighbour mask.
inline constexpr std::array<Voxel, 26> VOXEL_NEIGHBOURS = [] {
    std::array<Voxel, 26> offsets;
    std::size_t bit = 0;
    for (int i = 0; i < 27; ++i)
        if (i != 13)
            offsets[bit++] = {i % 3 - 1, i / 3 % 3 - 1, i / 9 - 1};
    return offsets;
}();

struct VoxelBox {
    Voxel first, end; // `end` is exclusive

    // Visits the voxels in the order in which they are stored.
    template <class Function> void ForEach(const Function& function) const
    {
        for (int z = first.z; z < end.z; ++z)
            for (int y = first.y; y < end.y; ++y)
                for (int x = first.x; x < end.x; ++x)
                    function(Voxel{x, y, z});
    }
};

// An axis-aligned grid of cubic voxels in the space of a model. Arrays over it are indexed by `IndexOf`.
struct VoxelGrid {
    static constexpr std::size_t MOST_VOXELS = 1 << 22;

    Voxel size;
    float cell = 1; // the edge length of a voxel
    NiPoint3 origin;

    friend bool operator==(const VoxelGrid&, const VoxelGrid&) = default;

    std::size_t GetCount() const
    {
        return static_cast<std::size_t>(size.x) * static_cast<std::size_t>(size.y) * static_cast<std::size_t>(size.z);
    }
    VoxelBox GetBox() const { return {{}, size}; }
    VoxelGrid GetLattice() const { return {size + Voxel{1, 1, 1}, cell, origin}; } // to index the voxels' corners

    bool Contains(Voxel v) const
    {
        return v.x >= 0 && v.y >= 0 && v.z >= 0 && v.x < size.x && v.y < size.y && v.z < size.z;
    }
    // Also gives the difference between two indices for an offset, because unsigned sums wrap.
    std::size_t IndexOf(Voxel v) const { return static_cast<std::size_t>(v.x + size.x * (v.y + size.y * v.z)); }

    NiPoint3 GetCorner(Voxel v) const
    {
        return origin + NiPoint3(static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)) * cell;
    }
    NiPoint3 GetCenter(Voxel v) const { return GetCorner(v) + NiPoint3(cell, cell, cell) / 2; }

    std::optional<Voxel> Find(const NiPoint3& point) const // nothing outside the grid
    {
        const NiPoint3 p = (point - origin) / cell;
        if (!(p.x >= 0 && p.y >= 0 && p.z >= 0 && p.x < static_cast<float>(size.x) &&
              p.y < static_cast<float>(size.y) && p.z < static_cast<float>(size.z)))
            return std::nullopt;
        return Voxel{static_cast<int>(p.x), static_cast<int>(p.y), static_cast<int>(p.z)};
    }
    Voxel FindNearest(const NiPoint3& point) const
    {
        const NiPoint3 p = (point - origin) / cell;
        const auto clamp = [](float value, int count) {
            return value > 0 ? static_cast<int>(std::min(value, static_cast<float>(count - 1))) : 0;
        };
        return {clamp(p.x, size.x), clamp(p.y, size.y), clamp(p.z, size.z)};
    }
};
