#include "geometry/voxels/Voxelizer.h"

#include "platform/Format.h"
#include "platform/files/File.h"

#include <limits>

NiPointer<NiBinaryVoxelData> Voxelizer::Voxelize(const NiAVObject& model, float voxelSize, const std::string& modelFile)
{
    Voxelizer voxelizer(model);
    if (!voxelizer.LayGrid(voxelSize))
        return nullptr;
    const Voxel size = voxelizer.solid.grid.size;
    VoxelBox{{}, {1, size.y, size.z}}.ForEach([&voxelizer](Voxel start) { voxelizer.VoxelizeRow(start); });
    voxelizer.WriteReport(modelFile);
    return new NiBinaryVoxelData(std::move(voxelizer.solid));
}

// A clone has no parent, so its world space is the one wanted. It shares the trees that the model already has.
Voxelizer::Voxelizer(const NiAVObject& model)
{
    constexpr int leafSize = 8;

    const NiPointer<NiNode> top = new NiNode;
    top->AttachChild(static_cast<NiAVObject*>(model.Clone().Get()));
    top->Update(0);
    trees = new OBBModel(top, leafSize);
}

// The grid is centred on the model and up to one voxel longer, so the model lies strictly inside it.
bool Voxelizer::LayGrid(float voxelSize)
{
    constexpr float longestSide = std::numeric_limits<std::uint16_t>::max();

    const NiBox& bounds = trees->GetModelBounds();
    VoxelGrid& grid = solid.grid;
    grid.cell = voxelSize;
    for (int axis = 0; axis < 3; ++axis) {
        const float count = std::floor(2 * bounds.extent[axis] / voxelSize + 1);
        if (!(count >= 1 && count <= longestSide))
            return false;
        grid.size[axis] = static_cast<int>(count);
        grid.origin[axis] = bounds.center[axis] - count * voxelSize / 2;
    }
    if (trees->GetShapes().empty() || grid.GetCount() > VoxelGrid::MOST_VOXELS)
        return false;
    solid.cells.resize(grid.GetCount());
    return true;
}

// -- Rows -------------------------------------------------------------------------------------------------------------

void Voxelizer::VoxelizeRow(Voxel start)
{
    std::vector<RowPolygon> polygons = CollectRow(start);
    std::ranges::stable_sort(polygons, {}, &RowPolygon::firstX);
    NiBinaryVoxelData::Cell* const cells = &solid.cells[solid.grid.IndexOf(start)];

    // A run is a stretch of voxels that all have polygons.
    for (auto next = polygons.begin(); next != polygons.end();) {
        const auto first = next;
        int endX = first->firstX;
        for (; next != polygons.end() && next->firstX <= endX; ++next)
            endX = std::max(endX, next->lastX + 1);
        BuildRun({first, next}, start, endX);
        if (next == polygons.end())
            break;

        // No surface crosses the gap up to the next run, so it is what the far side of this run is.
        const NiPoint3 farSide = solid.grid.GetCenter(start + Voxel{endX, 0, 0}) - NiPoint3(solid.grid.cell / 2, 0, 0);
        if (solid.GetVoxelTree(cells[endX - 1].root).IsPointSolid(farSide))
            for (int x = endX - 1; x < next->firstX; ++x)
                cells[x].isInterior = true;
    }
}

std::vector<Voxelizer::RowPolygon> Voxelizer::CollectRow(Voxel start)
{
    constexpr int wholeDepth = 64000;
    constexpr float margin = 1.01f; // rounding in the box query must not lose a triangle on the row's border

    const VoxelGrid& grid = solid.grid;
    const NiPoint3 low = grid.GetCorner(start), high = grid.GetCorner(start + Voxel{grid.size.x, 1, 1});
    NiBox box;
    box.center = (low + high) / 2;
    for (int axis = 0; axis < 3; ++axis)
        box.extent[axis] = (high[axis] - low[axis]) / 2 * margin;
    ShapeTriangleLists found;
    trees->TestTree(box, found, wholeDepth);

    std::vector<RowPolygon> row;
    for (const ShapeTriangleList& list : found)
        for (const std::uint16_t triangle : list.triangles)
            AddToRow(*list.shape, triangle, start, row);
    RemoveDoubleSided(row, found);
    return row;
}

// A polygon that only touches the lower side of a voxel belongs to it. Else a wall on a border would belong to none.
void Voxelizer::AddToRow(NiTriShape& shape, std::uint16_t triangle, Voxel start, std::vector<RowPolygon>& row)
{
    OBBModel::Corners corners = trees->GetCorners(shape, triangle);
    for (NiPoint3& corner : corners)
        corner = shape.GetWorld().Apply(corner);
    const auto& [a, b, c] = corners;
    const NiPlane plane = NiPlane::Through(a, b, c);
    const NiPoint3 low = solid.grid.GetCorner(start), high = solid.grid.GetCorner(start + Voxel{1, 1, 1});
    const ConvexPolygon outline = ConvexPolygon{a, b, c}.ClipToSlab(1, low.y, high.y).ClipToSlab(2, low.z, high.z);
    if (plane.normal == NiPoint3::ZERO || outline.GetVertices().size() < 3)
        return;
    const auto [left, right] = std::ranges::minmax(outline.GetVertices(), {}, &NiPoint3::x);
    row.push_back(
        {{outline, FindOrAddPlane(plane)}, solid.grid.FindNearest(left).x, solid.grid.FindNearest(right).x, &shape});
}

// Opposite planes alone are no proof: among thousands of triangles, some far apart have them by chance.
void Voxelizer::RemoveDoubleSided(std::vector<RowPolygon>& row, const ShapeTriangleLists& shapes)
{
    std::vector<RowPolygon> kept;
    std::vector<const NiTriShape*> backSides;
    for (const RowPolygon& polygon : row) {
        const NiPlane& plane = solid.planes[polygon.plane];
        const std::optional<std::uint32_t> opposite = FindPlane({-plane.normal, -plane.constant});
        const auto isOtherSide = [&](const RowPolygon& other) {
            return other.plane == opposite && other.firstX <= polygon.lastX && other.lastX >= polygon.firstX;
        };
        if (!opposite || std::ranges::none_of(row, isOtherSide))
            kept.push_back(polygon);
        else if (polygon.plane > *opposite)
            backSides.push_back(polygon.shape);
    }
    row = std::move(kept);

    for (const ShapeTriangleList& list : shapes)
        if (const std::ptrdiff_t count = std::ranges::count(backSides, list.shape.Get()); count > 0)
            report += Format("%td double sided triangle(s) detected in %s.\n", count,
                             list.shape->GetName().empty() ? "unnamed geometry" : list.shape->GetName().c_str());
}

// -- Trees ------------------------------------------------------------------------------------------------------------

// The roots of a run come first and in a row, so that the file needs only one number for them.
void Voxelizer::BuildRun(std::span<const RowPolygon> run, Voxel start, int endX)
{
    std::size_t root = solid.nodes.size();
    solid.nodes.resize(root + static_cast<std::size_t>(endX - run.front().firstX));
    for (int x = run.front().firstX; x < endX; ++x, ++root) {
        const float low = solid.grid.GetCorner({x, 0, 0}).x, high = solid.grid.GetCorner({x + 1, 0, 0}).x;
        std::vector<Polygon> polygons;
        for (const RowPolygon& polygon : run)
            if (polygon.firstX <= x && x <= polygon.lastX)
                polygons.push_back({polygon.outline.ClipToSlab(0, low, high), polygon.plane});
        const VoxelTree::Node tree = BuildTree(std::move(polygons), 1);
        solid.nodes[root] = tree;
        solid.cells[solid.grid.IndexOf(start + Voxel{x, 0, 0})].root = root & NiBinaryVoxelData::Cell::NO_TREE;
    }
}

// Appends the descendants to the nodes, and returns the node at the top. There is at least one polygon.
VoxelTree::Node Voxelizer::BuildTree(std::vector<Polygon> polygons, int level)
{
    constexpr float tolerance = 0.002f;

    const auto facesAlongRow = [this](const Polygon& polygon) {
        return std::abs(solid.planes[polygon.plane].normal.x);
    };
    const std::uint32_t splitter = std::ranges::max_element(polygons, {}, facesAlongRow)->plane;
    if (level == VoxelTree::MOST_LEVELS)
        return {.plane = splitter};

    std::vector<Polygon> inFront, behind;
    ConvexPolygon front, back;
    for (const Polygon& polygon : polygons) {
        if (polygon.plane == splitter)
            continue;
        polygon.outline.Split(solid.planes[splitter], tolerance, front, back);
        if (!front.IsEmpty())
            inFront.push_back({front, polygon.plane});
        if (!back.IsEmpty())
            behind.push_back({back, polygon.plane});
    }
    polygons = std::vector<Polygon>(); // a deep tree must not hold the lists of all its levels

    const auto buildChild = [&](std::vector<Polygon>& side) -> std::uint32_t {
        if (side.empty())
            return 0;
        const VoxelTree::Node child = BuildTree(std::move(side), level + 1);
        solid.nodes.push_back(child);
        return static_cast<std::uint32_t>(solid.nodes.size() - 1);
    };
    return {buildChild(inFront), buildChild(behind), splitter};
}

// -- Planes -----------------------------------------------------------------------------------------------------------

// The oldest one that is nearly the same.
std::optional<std::uint32_t> Voxelizer::FindPlane(const NiPlane& wanted) const
{
    constexpr float sameConstant = 0.001f, sameNormal = 0.999f;

    std::optional<std::uint32_t> oldest;
    for (auto entry = planesByConstant.lower_bound(wanted.constant - sameConstant);
         entry != planesByConstant.end() && entry->first <= wanted.constant + sameConstant; ++entry)
        if (solid.planes[entry->second].normal.Dot(wanted.normal) > sameNormal)
            oldest = std::min(entry->second, oldest.value_or(entry->second));
    return oldest;
}

std::uint32_t Voxelizer::FindOrAddPlane(const NiPlane& plane)
{
    if (const auto known = FindPlane(plane))
        return *known;
    const auto index = static_cast<std::uint32_t>(solid.planes.size());
    solid.planes.push_back(plane);
    planesByConstant.emplace(plane.constant, index);
    return index;
}

void Voxelizer::WriteReport(const std::string& modelFile) const
{
    if (!report.empty())
        ReplaceFile((modelFile.empty() ? "" : modelFile.substr(0, modelFile.rfind('.')) + "_") + "VoxelizerDebug.txt",
                    report);
}
