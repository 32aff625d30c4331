#pragma once

#include "geometry/OBBModel.h"
#include "geometry/voxels/NiBinaryVoxelData.h"

#include <map>
#include <string>

// Turns a closed, outward-facing model into an `NiBinaryVoxelData`, one row of voxels along x at a time. It clips the
// triangles of a row into its voxels and builds a BSP tree in each; the gaps between them are interior or empty.
//
// Two triangles that lie back to back enclose nothing. They are left out, and named in a report beside the
// model file: "a/b.nif" gets "a/b_VoxelizerDebug.txt".
class Voxelizer {
public:
    // The result is in the space of the model's parent. It is null for a model without triangles, and for a voxel size
    // that would need more than VoxelGrid::MOST_VOXELS.
    static NiPointer<NiBinaryVoxelData> Voxelize(const NiAVObject& model, float voxelSize,
                                                 const std::string& modelFile);

private:
    struct Polygon {
        ConvexPolygon outline;
        std::uint32_t plane = 0;
    };
    struct RowPolygon : Polygon {
        int firstX = 0, lastX = 0; // the voxels that it reaches
        const NiTriShape* shape = nullptr;
    };

    explicit Voxelizer(const NiAVObject& model);

    bool LayGrid(float voxelSize);
    void VoxelizeRow(Voxel start);
    std::vector<RowPolygon> CollectRow(Voxel start);
    void AddToRow(NiTriShape& shape, std::uint16_t triangle, Voxel start, std::vector<RowPolygon>& row);
    void RemoveDoubleSided(std::vector<RowPolygon>& row, const ShapeTriangleLists& shapes);
    void BuildRun(std::span<const RowPolygon> run, Voxel start, int endX);
    VoxelTree::Node BuildTree(std::vector<Polygon> polygons, int level);
    std::optional<std::uint32_t> FindPlane(const NiPlane& wanted) const;
    std::uint32_t FindOrAddPlane(const NiPlane& plane);
    void WriteReport(const std::string& modelFile) const;

    NiPointer<OBBModel> trees; // over a clone of the model
    NiBinaryVoxelData::Solid solid;
    std::multimap<float, std::uint32_t> planesByConstant;
    std::string report;
};
