#pragma once

#include "engine/math/NiPoint2.h"
#include "engine/math/NiPoint3.h"

#include <cmath>

// The watertight ray-triangle test of all picks.
//
// Vertices are projected onto the plane across the ray, where the ray is the origin, and a triangle is hit if it
// surrounds that point. An edge decides alike for both of its triangles, so nothing slips through between them.
class NiRayProjection {
public:
    NiRayProjection(const NiPoint3& origin_, const NiPoint3& direction) : origin(origin_)
    {
        const NiPoint3 ahead = direction / direction.Length();
        right = ahead.Cross(std::abs(ahead.x) < 0.7f ? NiPoint3::UNIT_X : NiPoint3::UNIT_Y).Unitized();
        down = ahead.Cross(right);
    }

    NiPoint2 Project(const NiPoint3& point) const
    {
        const NiPoint3 way = point - origin;
        return {way.Dot(right), way.Dot(down)};
    }

    // Whether the line hits a triangle with these projected corners, also behind the origin. The weights are then the
    // corners' shares in the point that is hit. A triangle seen edge-on is never hit.
    static bool Hits(NiPoint2 a, NiPoint2 b, NiPoint2 c, bool frontOnly, float (&weights)[3])
    {
        const float areas[3] = {Cross(b, c), Cross(c, a), Cross(a, b)};
        const bool isFront = areas[0] <= 0 && areas[1] <= 0 && areas[2] <= 0;
        const bool isBack = !frontOnly && areas[0] >= 0 && areas[1] >= 0 && areas[2] >= 0;
        const float sum = areas[0] + areas[1] + areas[2];
        if (!(isFront || isBack) || sum == 0)
            return false;
        for (int i = 0; i < 3; ++i)
            weights[i] = areas[i] / sum;
        return true;
    }

private:
    static float Cross(NiPoint2 a, NiPoint2 b) { return a.x * b.y - a.y * b.x; }

    NiPoint3 origin, right, down;
};
