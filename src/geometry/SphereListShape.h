#pragma once

#include "engine/math/NiBound.h"
#include "geometry/VolumeShape.h"

#include <optional>
#include <span>
#include <vector>

// The union of a list of spheres, in world space. Where spheres overlap, a line counts once. Queries allocate nothing.
class SphereListShape : public VolumeShape {
public:
    using VolumeShape::VolumeShape;

    void AddSphere(const NiBound& sphere);
    std::span<const NiBound> GetSpheres() const { return spheres; } // in the order of adding

    float GetModifiedDistance(float distance, const NiPoint3& from, const NiPoint3& to) const override;
    float GetLengthInside(const NiPoint3& from, const NiPoint3& to) const;
    // The first point of the segment that lies inside, which may be its start.
    std::optional<NiPoint3> FindEntry(const NiPoint3& from, const NiPoint3& to) const;

    bool Touches(const NiBound& other) const;
    float GetGap(const NiBound& other) const; // 0 when they touch; the largest float without spheres

private:
    struct Interval { // distances from the start of a segment
        float begin, end;
    };
    std::span<const Interval> FindIntervals(const NiPoint3& from, const NiPoint3& to) const;

    std::vector<NiBound> spheres;
    mutable std::vector<Interval> intervals; // scratch space, one for each sphere
};
