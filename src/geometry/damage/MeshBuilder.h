#pragma once

#include "engine/meshes/NiTriShapeData.h"

// Collects a triangle mesh whose size is not known in advance. All vertices must be given the same attributes.
//
// A shape holds at most 65,535 vertices and as many triangles. A builder refuses more and remembers that it has
// overflowed, so callers need to check only once, at the end.
class MeshBuilder {
public:
    static constexpr std::uint16_t NO_VERTEX = 0xFFFF;

    void Reset(); // keeps its memory

    // These return the new vertex's index, or NO_VERTEX when the builder is full.
    std::uint16_t AddVertex(const NiPoint3& position, NiPoint2 texture);
    std::uint16_t AddVertex(const NiPoint3& position, NiPoint2 texture, const NiPoint3& normal, const NiColorA& color);
    void AddPolygon(std::span<const std::uint16_t> corners); // a convex one, as a fan of triangles
    void AddBackFaces();                                     // of all triangles so far

    bool HasOverflowed() const { return hasOverflowed; }
    NiPointer<NiTriShapeData> Build() const; // null without triangles

private:
    void AddTriangle(NiTriangle triangle);

    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    bool hasOverflowed = false;
};
