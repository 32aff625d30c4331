#pragma once

#include "engine/meshes/NiGeometryData.h"

// Three vertex indices, counter-clockwise seen from the front.
struct NiTriangle {
    std::uint16_t vertex[3] = {};

    std::uint16_t operator[](int corner) const { return vertex[corner]; }
    std::uint16_t& operator[](int corner) { return vertex[corner]; }
    friend bool operator==(const NiTriangle&, const NiTriangle&) = default;
};

// Vertices and triangle indices. Back faces are always culled, so a two-sided surface holds every triangle twice.
class NiTriShapeData : public NiGeometryData {
    NI_CLASS(NiTriShapeData, NiGeometryData)

    static constexpr int MOST_TRIANGLES = 65535;

    NiTriShapeData() = default;
    NiTriShapeData(NiVertexArrays arrays, std::vector<NiTriangle> triangles);

    int GetTriangleCount() const { return static_cast<int>(triangles.size()); }
    int GetActiveTriangleCount() const { return activeTriangles; }
    std::span<NiTriangle> GetTriangles() { return triangles; }
    std::span<const NiTriangle> GetTriangles() const { return triangles; }

    // Sets each vertex normal to the mean of the adjacent triangles. Vertices that only share a position are not
    // smoothed together.
    void MakeSmoothNormals();
    // Welds vertices whose attributes are all equal, and drops degenerate triangles.
    void MergeVertices();

    Drawing GetDrawing() const override;
    void Fields(NiStream& stream) override;

protected:
    int activeTriangles = 0;
    std::vector<NiTriangle> triangles;
};
