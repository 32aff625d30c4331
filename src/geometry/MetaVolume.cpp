/*
 * Checks damage volumes, sums their fields at a point and picks those whose boxes meet a given
 * box, by plain loops over the volumes.
 */
#include "geometry/MetaVolume.h"

#include <cmath>

bool MetaVolume::IsValid() const
{
    // A radius such as 1e20 is finite, but its square overflows a float, and FieldAt divides by
    // that square.
    return center.IsFinite() && radius > 0 && std::isfinite(radius * radius) && std::isfinite(strength);
}

bool MetaVolume::Overlaps(const NiPoint3& minimum, const NiPoint3& maximum) const
{
    const NiPoint3 low = GetMinimum(), high = GetMaximum();
    const auto overlaps = [&](int axis) { return minimum[axis] <= high[axis] && maximum[axis] >= low[axis]; };
    return overlaps(0) && overlaps(1) && overlaps(2);
}

float MetaVolume::SumField(const NiPoint3& point, std::span<const MetaVolume> volumes)
{
    float sum = 0;
    for (const MetaVolume& volume : volumes)
        sum += volume.FieldAt(point);
    return sum;
}

void MetaVolume::CollectOverlapping(const NiPoint3& minimum, const NiPoint3& maximum,
                                    std::span<const MetaVolume> volumes, std::vector<MetaVolume>& found)
{
    // `found` is not cleared, so a second call adds to the first.
    for (const MetaVolume& volume : volumes)
        if (volume.Overlaps(minimum, maximum))
            found.push_back(volume);
}
