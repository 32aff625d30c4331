#include "geometry/damage/DamagePiece.h"

bool DamagePiece::IsNear(const NiPoint3& point, float distance) const
{
    if (const std::optional<Voxel> own = grid.Find(point); own && Has(grid.IndexOf(*own)))
        return true; // the usual case, which needs no search
    const NiPoint3 reach(distance, distance, distance), low = point - reach, high = point + reach;
    const NiPoint3 minimum = GetMinimum(), maximum = GetMaximum();
    for (int axis = 0; axis < 3; ++axis)
        if (high[axis] < minimum[axis] || low[axis] > maximum[axis])
            return false;

    bool isNear = false;
    VoxelBox{grid.FindNearest(low), grid.FindNearest(high) + Voxel{1, 1, 1}}.ForEach(
        [&](Voxel voxel) { isNear |= Has(grid.IndexOf(voxel)); });
    return isNear;
}

std::uint8_t DamagePiece::FindSidesBeyond(const NiPoint3& point) const
{
    const float margin = grid.cell / 100; // more than what `Touches` allows
    const NiPoint3 minimum = GetMinimum(), maximum = GetMaximum();
    int sides = 0;
    for (int axis = 0; axis < 3; ++axis) {
        sides |= (point[axis] < minimum[axis] - margin) << (2 * axis);
        sides |= (point[axis] > maximum[axis] + margin) << (2 * axis + 1);
    }
    return static_cast<std::uint8_t>(sides);
}
