// The surface that lines the holes. Each voxel keeps its own part, so a hit remakes only those that it changes.

#include "geometry/damage/VoxelDamageState.h"
#include "geometry/damage/MarchingCubes.h"
#include "geometry/damage/MeshBuilder.h"

void VoxelDamageState::BuildCraterCell(Voxel voxel, const CornerValues& values)
{
    const VoxelGrid lattice = GetGrid().GetLattice();
    const std::size_t index = GetGrid().IndexOf(voxel);
    const auto& triangles = MarchingCubes::GetTriangles(static_cast<std::uint8_t>(~FindCornersAboveThreshold(values)));
    if (triangles.empty()) {
        craterChanged |= crater.erase(index) > 0;
        return;
    }
    CraterCell& cell = crater[index];
    if (cell.values == values)
        return;
    cell.values = values;
    cell.triangles.clear();
    cell.clipped.clear();
    craterChanged = true;

    // All voxels around an edge go along it the same way, so they get the same point to the last bit.
    const auto vertexOn = [&](MarchingCubes::Edge edge) {
        const Voxel start = voxel + Voxel::Corner(edge.corner);
        const float from = values[static_cast<std::size_t>(edge.corner)];
        const float share = (threshold - from) / (values[static_cast<std::size_t>(edge.GetOtherCorner())] - from);
        NiPoint3 position = lattice.GetCorner(start);
        position[edge.axis] += share > 0 ? lattice.cell * share : 0; // not a number where the field has overflowed
        return CraterCell::Vertex{position, 3 * lattice.IndexOf(start) + static_cast<std::size_t>(edge.axis)};
    };
    const std::optional<VoxelTree> tree = data->FindVoxelTree(index);
    for (const MarchingCubes::Triangle& triangle : triangles) {
        const CraterCell::Vertex a = vertexOn(triangle[0]), b = vertexOn(triangle[1]), c = vertexOn(triangle[2]);
        if (tree)
            tree->ClipPolygonToSolid({a.position, b.position, c.position}, cell.clipped);
        else
            cell.triangles.insert(cell.triangles.end(), {a, b, c});
    }
}

void VoxelDamageState::RebuildCraterMesh(MeshBuilder& builder)
{
    constexpr float texturesPerUnit = 0.05f;

    const auto addVertex = [&](const NiPoint3& position) {
        const NiPoint3 mapped = (position - GetGrid().origin) * texturesPerUnit; // projected along x
        return builder.AddVertex(position, {mapped.z, mapped.y});
    };
    // All hulls share this large table. Between two calls it has no vertex anywhere, so nothing needs to be cleared.
    static std::vector<std::uint16_t> edgeVertices;
    edgeVertices.resize(std::max(edgeVertices.size(), 3 * field.size()), MeshBuilder::NO_VERTEX);
    std::vector<std::uint16_t> corners;
    for (const auto& [index, cell] : crater) {
        for (const CraterCell::Vertex& vertex : cell.triangles) {
            std::uint16_t& shared = edgeVertices[vertex.edge];
            if (shared == MeshBuilder::NO_VERTEX)
                shared = addVertex(vertex.position);
            corners.push_back(shared);
            if (corners.size() == 3) {
                builder.AddPolygon(corners);
                corners.clear();
            }
        }
        for (const ConvexPolygon& polygon : cell.clipped) {
            for (const NiPoint3& position : polygon.GetVertices())
                corners.push_back(addVertex(position));
            builder.AddPolygon(corners);
            corners.clear();
        }
    }
    for (const auto& [index, cell] : crater)
        for (const CraterCell::Vertex& vertex : cell.triangles)
            edgeVertices[vertex.edge] = MeshBuilder::NO_VERTEX;
    craterChanged = false;
}
