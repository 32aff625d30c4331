#pragma once

#include "engine/meshes/NiGeometryData.h"

// Three vertices by their numbers, counter-clockwise seen from the front.
struct NiTriangle {
    std::uint16_t vertex[3] = {};

    std::uint16_t operator[](int corner) const { return vertex[corner]; }
    std::uint16_t& operator[](int corner) { return vertex[corner]; }
    friend bool operator==(const NiTriangle&, const NiTriangle&) = default;
};

// Vertices and the triangles between them. Back faces are never drawn: what has two sides holds every triangle twice.
class NiTriShapeData : public NiGeometryData {
    NI_CLASS(NiTriShapeData, NiGeometryData)

    static constexpr int MOST_TRIANGLES = 65535;

    NiTriShapeData() = default;
    NiTriShapeData(NiVertexArrays arrays, std::vector<NiTriangle> triangles);

    int GetTriangleCount() const { return static_cast<int>(triangles.size()); }
    int GetActiveTriangleCount() const { return activeTriangles; }
    std::span<NiTriangle> GetTriangles() { return triangles; }
    std::span<const NiTriangle> GetTriangles() const { return triangles; }

    // Gives every vertex the mean direction of the triangles around it; vertices that merely lie at one place keep
    // their own.
    void MakeSmoothNormals();
    // Makes one vertex of those that are alike in all they have, and drops triangles that became a line.
    void MergeVertices();

    Drawing GetDrawing() const override;
    void Fields(NiStream& stream) override;

protected:
    int activeTriangles = 0;
    std::vector<NiTriangle> triangles;
};
