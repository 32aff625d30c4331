#include "geometry/damage/MarchingCubes.h"

#include <algorithm>
#include <bit>

namespace MarchingCubes {

// Counter-clockwise, seen from outside the cube.
constexpr int CUBE_FACES[6][4] = {{0, 2, 3, 1}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 6, 7, 3}, {0, 4, 6, 2}, {1, 3, 7, 5}};

namespace {

struct Segment {
    Edge from, to;
};

} // namespace

// The surface's outline on the faces of the cube. Where a face is ambiguous, each corner of the set is cut off alone.
static std::vector<Segment> TraceFaces(unsigned corners)
{
    std::vector<Segment> segments;
    for (const auto& face : CUBE_FACES) {
        const auto isInSet = [&](int i) { return (corners >> face[i % 4] & 1) != 0; };
        const auto edgeAfter = [&](int i) {
            const int a = face[i % 4], b = face[(i + 1) % 4];
            return Edge{a & b, std::countr_zero(static_cast<unsigned>(a ^ b))};
        };
        for (int before = 0; before < 4; ++before) {
            if (isInSet(before) || !isInSet(before + 1))
                continue;
            int last = before + 1;
            while (isInSet(last + 1))
                ++last;
            segments.push_back({edgeAfter(before), edgeAfter(last)});
        }
    }
    return segments;
}

// Joins the segments into loops, and fills each loop with a fan.
static std::vector<Triangle> Triangulate(std::vector<Segment> segments)
{
    std::vector<Triangle> triangles;
    while (!segments.empty()) {
        const Edge start = segments.front().from;
        Edge current = start;
        do {
            const auto segment = std::ranges::find(segments, current, &Segment::from);
            if (current != start && segment->to != start)
                triangles.push_back({start, current, segment->to});
            current = segment->to;
            segments.erase(segment);
        } while (current != start);
    }
    return triangles;
}

// A set and its complement have the same surface. It is traced for the smaller one, which needs fewer triangles.
static std::vector<Triangle> MakeCase(unsigned corners)
{
    const int count = std::popcount(corners);
    if (count < 4 || (count == 4 && corners >= 128))
        return Triangulate(TraceFaces(corners));
    std::vector<Triangle> triangles = MakeCase(255 - corners);
    for (Triangle& triangle : triangles)
        std::swap(triangle[1], triangle[2]);
    return triangles;
}

const std::vector<Triangle>& GetTriangles(std::uint8_t corners)
{
    static const auto table = [] {
        std::array<std::vector<Triangle>, 256> cases;
        for (unsigned i = 0; i < cases.size(); ++i)
            cases[i] = MakeCase(i);
        return cases;
    }();
    return table[corners];
}

} // namespace MarchingCubes
