#include "geometry/SphereListShape.h"

#include <algorithm>
#include <limits>

void SphereListShape::AddSphere(const NiBound& sphere)
{
    spheres.push_back(sphere);
    intervals.resize(spheres.size());
}

// The parts of the segment that lie in each sphere, sorted by where they begin.
std::span<const SphereListShape::Interval> SphereListShape::FindIntervals(const NiPoint3& from,
                                                                          const NiPoint3& to) const
{
    NiPoint3 direction = to - from;
    const float length = direction.Unitize();
    std::size_t count = 0;
    for (const NiBound& sphere : spheres) {
        const NiPoint3 toCenter = sphere.center - from;
        const float middle = toCenter.Dot(direction);
        const float sqrHalfChord = sphere.radius * sphere.radius - (toCenter - direction * middle).SqrLength();
        if (!(sqrHalfChord > 0))
            continue;
        const float halfChord = std::sqrt(sqrHalfChord);
        const Interval inside{std::max(middle - halfChord, 0.0f), std::min(middle + halfChord, length)};
        if (inside.begin <= inside.end)
            intervals[count++] = inside;
    }
    const std::span<Interval> found(intervals.data(), count);
    std::ranges::sort(found, {}, &Interval::begin);
    return found;
}

float SphereListShape::GetLengthInside(const NiPoint3& from, const NiPoint3& to) const
{
    float total = 0, reached = 0;
    for (const Interval& interval : FindIntervals(from, to))
        if (interval.end > reached) {
            total += interval.end - std::max(interval.begin, reached);
            reached = interval.end;
        }
    return total;
}

float SphereListShape::GetModifiedDistance(float distance, const NiPoint3& from, const NiPoint3& to) const
{
    return distance + (factor - 1) * GetLengthInside(from, to);
}

std::optional<NiPoint3> SphereListShape::FindEntry(const NiPoint3& from, const NiPoint3& to) const
{
    const std::span<const Interval> inside = FindIntervals(from, to);
    if (inside.empty())
        return std::nullopt;
    return from + (to - from).Unitized() * inside.front().begin;
}

bool SphereListShape::Touches(const NiBound& other) const
{
    return std::ranges::any_of(spheres, [&other](const NiBound& sphere) {
        const float reach = sphere.radius + other.radius;
        return (sphere.center - other.center).SqrLength() <= reach * reach;
    });
}

float SphereListShape::GetGap(const NiBound& other) const
{
    float gap = std::numeric_limits<float>::max();
    for (const NiBound& sphere : spheres)
        gap = std::min(gap, (sphere.center - other.center).Length() - sphere.radius - other.radius);
    return std::max(gap, 0.0f);
}
