#pragma once

#include "engine/math/NiBound.h"

#include <array>
#include <initializer_list>
#include <span>

// A flat convex polygon that is cut by planes without allocating. With two vertices it serves as a line segment.
class ConvexPolygon {
public:
    ConvexPolygon() = default;
    ConvexPolygon(std::initializer_list<NiPoint3> corners);

    std::span<const NiPoint3> GetVertices() const { return {vertices.data(), count}; }
    bool IsEmpty() const { return count == 0; }

    // The part whose coordinate on that axis lies from `low` to `high`, both included.
    ConvexPolygon ClipToSlab(int axis, float low, float high) const;

    // The sides of the plane that a vertex reaches by more than the tolerance; none for a polygon in the plane.
    struct Sides {
        bool front = false, back = false;
    };
    Sides FindSides(const NiPlane& plane, float tolerance) const;
    // A side that the polygon does not reach stays empty.
    void Split(const NiPlane& plane, float tolerance, ConvexPolygon& front, ConvexPolygon& back) const;

private:
    static constexpr std::size_t CAPACITY = 16; // each cut adds one vertex at most; further ones are dropped
    using Distances = std::array<float, CAPACITY>;

    void Add(const NiPoint3& vertex);
    Distances GetDistances(const NiPlane& plane, float tolerance) const;
    ConvexPolygon KeepSide(const Distances& distances, float side) const;

    std::array<NiPoint3, CAPACITY> vertices;
    std::size_t count = 0;
};
