#pragma once

#include "engine/math/NiPoint3.h"

#include <algorithm>
#include <cstring>
#include <span>

// Four points in vector registers, for the few loops that go over thousands of vertices in each frame.
struct FourPoints {
    using Lanes [[gnu::vector_size(16)]] = float;
    Lanes x, y, z;

    explicit FourPoints(const NiPoint3* points)
    {
        static_assert(sizeof(NiPoint3) == 3 * sizeof(float));
        Lanes a, b, c; // x y z x, y z x y, z x y z
        std::memcpy(&a, points, sizeof a);
        std::memcpy(&b, &points[1].y, sizeof b);
        std::memcpy(&c, &points[2].z, sizeof c);
        x = __builtin_shufflevector(__builtin_shufflevector(a, b, 0, 3, 6, 6), c, 0, 1, 2, 5);
        y = __builtin_shufflevector(__builtin_shufflevector(a, b, 1, 4, 7, 7), c, 0, 1, 2, 6);
        z = __builtin_shufflevector(__builtin_shufflevector(a, b, 2, 5, 5, 5), c, 0, 1, 4, 7);
    }

    // Visits all points. The last four may hold one of them several times.
    template <class Visit> static void ForEach(std::span<const NiPoint3> points, Visit visit)
    {
        std::size_t i = 0;
        for (; i + 4 <= points.size(); i += 4)
            visit(FourPoints(&points[i]));
        if (i == points.size())
            return;
        NiPoint3 rest[4];
        for (NiPoint3& point : rest)
            point = points[i + 1 < points.size() ? i++ : i];
        visit(FourPoints(rest));
    }

    static Lanes Min(Lanes a, Lanes b) { return a < b ? a : b; }
    static Lanes Max(Lanes a, Lanes b) { return a > b ? a : b; }
    static float Lowest(Lanes v) { return std::min({v[0], v[1], v[2], v[3]}); }
    static float Highest(Lanes v) { return std::max({v[0], v[1], v[2], v[3]}); }
};
