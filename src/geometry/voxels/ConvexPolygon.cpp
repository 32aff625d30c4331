/*
 * Cuts convex polygons by planes, using the signed distances of their vertices. Each cut measures
 * the distances first, and `KeepSide` then walks round the edges and gathers one side into a new
 * polygon. Distances match vertices by index, so a second cut has to measure the result of the
 * first.
 */
#include "geometry/voxels/ConvexPolygon.h"

ConvexPolygon::ConvexPolygon(std::initializer_list<NiPoint3> corners)
{
    for (const NiPoint3& corner : corners)
        Add(corner);
}

void ConvexPolygon::Add(const NiPoint3& vertex)
{
    if (count < CAPACITY)
        vertices[count++] = vertex;
}

// Distances within the tolerance become 0.
ConvexPolygon::Distances ConvexPolygon::GetDistances(const NiPlane& plane, float tolerance) const
{
    Distances distances{};
    // The zero keeps a vertex near the plane from getting a crossing point right beside it.
    for (std::size_t i = 0; i < count; ++i)
        if (const float distance = plane.Distance(vertices[i]); std::abs(distance) > tolerance)
            distances[i] = distance;
    return distances;
}

// `side` is 1 for the front and -1 for the back. Vertices in the plane belong to both.
ConvexPolygon ConvexPolygon::KeepSide(const Distances& distances, float side) const
{
    ConvexPolygon kept;
    for (std::size_t i = 0, previous = count - 1; i < count; previous = i++) {
        const float from = distances[previous], to = distances[i];
        // Only a strict change of sign adds a point, so a vertex in the plane is not doubled.
        // Distances 3 and -1 give 3 / (3 + 1), three quarters of the way along.
        if ((from < 0 && to > 0) || (from > 0 && to < 0))
            kept.Add(vertices[previous] + (vertices[i] - vertices[previous]) * (from / (from - to)));
        if (to * side >= 0)
            kept.Add(vertices[i]);
    }
    return kept;
}

ConvexPolygon ConvexPolygon::ClipToSlab(int axis, float low, float high) const
{
    NiPoint3 normal;
    normal[axis] = 1;
    const ConvexPolygon above = KeepSide(GetDistances({normal, low}, 0), 1);
    return above.KeepSide(above.GetDistances({normal, high}, 0), -1);
}

ConvexPolygon::Sides ConvexPolygon::FindSides(const NiPlane& plane, float tolerance) const
{
    Sides sides;
    for (const NiPoint3& vertex : GetVertices()) {
        const float distance = plane.Distance(vertex);
        sides.front |= distance > tolerance;
        sides.back |= distance < -tolerance;
    }
    return sides;
}

void ConvexPolygon::Split(const NiPlane& plane, float tolerance, ConvexPolygon& front, ConvexPolygon& back) const
{
    const Sides sides = FindSides(plane, tolerance);
    const Distances distances = GetDistances(plane, tolerance);
    // Neither output may be this polygon, whose own count would be lost here.
    front.count = back.count = 0;
    if (sides.front)
        front = sides.back ? KeepSide(distances, 1) : *this;
    if (sides.back)
        back = sides.front ? KeepSide(distances, -1) : *this;
}
