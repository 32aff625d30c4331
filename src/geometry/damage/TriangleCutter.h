#pragma once

#include "geometry/damage/DamageSettings.h"
#include "geometry/damage/MeshBuilder.h"
#include "geometry/damage/TriangleGrid.h"

// Cuts triangles of one shape along the two thresholds of the damage field, and collects the parts in a mesh for each
// zone. Triangles that share an edge share the vertices that are made on it, so no cracks open between them.
//
// It keeps its memory from one `Begin` to the next.
class TriangleCutter {
public:
    enum Zone { HULL, RIM, DEEP, ZONES };            // by rising field. Only flat damage has a deep mesh
    static constexpr float DAMAGE_TEXTURE_SCALE = 5; // damage textures repeat so often on the shape's own

    // `field` has the damage field at each vertex of the shape. Both must stay until the last triangle is cut.
    void Begin(const NiTriShapeData& shape, std::span<const float> field, const DamageSettings& settings, bool isFlat_);
    void Cut(const NiTriangle& triangle) { Cut(original, triangle); }
    // `field` has the damage field at each point of the triangle's grid.
    void CutLarge(const NiTriangle& triangle, const TriangleGrid& grid, std::span<const float> field);

    MeshBuilder& GetMesh(Zone zone) { return meshes[zone]; }

private:
    struct Point {
        NiPoint3 position, normal;
        NiPoint2 texture;
        float field;
    };
    // The vertices of the shape, or the points of one grid.
    struct Source {
        std::span<const NiPoint3> positions, normals;
        std::span<const NiPoint2> textures;
        std::span<const float> field;
        std::vector<std::uint16_t> built;        // for each, its vertex in the mesh of its zone
        std::vector<std::int32_t> lastCrossings; // for each, the last one on an edge that starts there, or NONE

        void Reset(std::span<const float> newField);
        Point Get(std::size_t index) const;
    };
    // Where an edge crosses a border, as a vertex in the mesh of one zone. The crossings of the edges that start at the
    // same point are a linked list: neighbouring triangles find them in the cache, as they would not in a hash table.
    struct Crossing {
        std::uint16_t end, vertex;
        std::int8_t border, zone;
        std::int32_t previous;
    };
    static constexpr std::int32_t NONE = -1;

    Zone GetZone(float field) const { return field < thresholds[HULL] ? HULL : field < thresholds[RIM] ? RIM : DEEP; }
    bool IsEven(std::span<const float> field) const;
    void Cut(Source& source, const NiTriangle& triangle);
    std::uint16_t AddCorner(Source& source, std::uint16_t index, Zone zone);
    std::uint16_t AddCrossing(Source& source, std::uint16_t a, std::uint16_t b, int border, Zone zone);
    std::uint16_t AddVertex(const Point& point, Zone zone);

    float thresholds[2] = {}; // at which the hull and the rim end
    bool isFlat = false;
    Source original, subdivided;
    NiVertexArrays gridPoints;
    std::vector<Crossing> crossings;
    MeshBuilder meshes[ZONES];
};
