#pragma once

#include "engine/math/NiPoint3.h"

// A bounding sphere. Radius 0 at the origin is the empty bound.
struct NiBound {
    NiPoint3 center;
    float radius = 0;

    bool IsEmpty() const { return radius <= 0; }

    // Grows to the smallest sphere around both; an empty bound adds nothing.
    void Merge(const NiBound& other);
};

// The plane of all p with normal . p = constant; the positive side is where the normal points.
struct NiPlane {
    NiPoint3 normal;
    float constant = 0;

    static NiPlane Through(const NiPoint3& p0, const NiPoint3& p1, const NiPoint3& p2)
    {
        const NiPoint3 n = (p1 - p0).Cross(p2 - p1).Unitized();
        return {n, n.Dot(p0)};
    }
    float Distance(const NiPoint3& p) const { return normal.Dot(p) - constant; }
};
