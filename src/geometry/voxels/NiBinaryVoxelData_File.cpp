// The record of the voxel data in a cache file. Its cells are run-length encoded in one block of five regions:
//
//   slice table    for each z, u32: the offset of its slice record, or 0xFFFFFFFF for an empty slice
//   slice records  u16 counts of interior and of boundary runs; the runs of rows, each three u32: first y, end y and
//                  the number of its first row; then a u32 offset for each interior row and for each boundary row
//   interior rows  u32 count, then spans: u16 first x, u16 end x
//   boundary rows  the same, with a u32 after each span: the root of its first voxel, which those of the others follow
//   tree nodes     three u32 each: front child, back child, plane
//
// Offsets count from the start of the region that they point into.

#include "geometry/voxels/NiBinaryVoxelData.h"
#include "engine/objects/NiStream.h"

#include <cstring>
#include <utility>

namespace {

using Bytes = std::vector<std::uint8_t>;
using Solid = NiBinaryVoxelData::Solid;
using Cell = NiBinaryVoxelData::Cell;

constexpr std::uint32_t EMPTY_SLICE = 0xFFFFFFFF;
constexpr const char* BAD_VOXELS = "its voxels make no sense";

// The first two are also the kinds of rows.
enum Region : std::size_t { INTERIOR_ROWS, BOUNDARY_ROWS, SLICE_TABLE, SLICE_RECORDS, TREE_NODES, REGIONS };
constexpr Region ROW_KINDS[] = {INTERIOR_ROWS, BOUNDARY_ROWS};

struct VoxelBlock {
    Bytes bytes;
    std::uint32_t starts[REGIONS] = {};
};

struct RowRun {
    std::uint32_t firstY, endY, firstRow;
};

struct RowSpan {
    std::uint16_t firstX, endX;
};

// -- Writing ----------------------------------------------------------------------------------------------------------

class BlockWriter {
public:
    explicit BlockWriter(const Solid& solid_) : solid(solid_) {}

    VoxelBlock Write()
    {
        for (int z = 0; z < solid.grid.size.z; ++z)
            WriteSlice(z);
        PutAll(TREE_NODES, solid.nodes);

        VoxelBlock block;
        for (const Region region : {SLICE_TABLE, SLICE_RECORDS, INTERIOR_ROWS, BOUNDARY_ROWS, TREE_NODES}) {
            block.starts[region] = static_cast<std::uint32_t>(block.bytes.size());
            block.bytes.insert(block.bytes.end(), regions[region].begin(), regions[region].end());
        }
        return block;
    }

private:
    struct Rows {
        std::vector<RowRun> runs;
        std::vector<std::uint32_t> offsets;
    };

    std::uint32_t GetOffset(Region region) const { return static_cast<std::uint32_t>(regions[region].size()); }
    template <class T> void Put(Region region, const T& value)
    {
        const std::size_t offset = regions[region].size();
        regions[region].resize(offset + sizeof value);
        std::memcpy(&regions[region][offset], &value, sizeof value);
    }
    template <class T> void PutAll(Region region, const std::vector<T>& values)
    {
        for (const T& value : values)
            Put(region, value);
    }

    // False for a row without voxels of that kind, of which nothing is written.
    bool WriteRow(Region kind, const Cell* cells)
    {
        std::vector<RowSpan> spans;
        for (std::uint16_t x = 0; x < solid.grid.size.x; ++x) {
            if (kind == INTERIOR_ROWS ? !cells[x].isInterior : !cells[x].HasTree())
                continue;
            const bool continuesSpan = !spans.empty() && spans.back().endX == x &&
                                       (kind == INTERIOR_ROWS || cells[x].root == cells[x - 1].root + 1);
            if (!continuesSpan)
                spans.push_back({x, x});
            ++spans.back().endX;
        }
        if (spans.empty())
            return false;
        Put(kind, static_cast<std::uint32_t>(spans.size()));
        for (const RowSpan& span : spans) {
            Put(kind, span);
            if (kind == BOUNDARY_ROWS)
                Put(kind, static_cast<std::uint32_t>(cells[span.firstX].root));
        }
        return true;
    }

    Rows WriteRows(Region kind, int z)
    {
        Rows rows;
        for (int y = 0; y < solid.grid.size.y; ++y) {
            const std::uint32_t offset = GetOffset(kind), row = static_cast<std::uint32_t>(y);
            if (!WriteRow(kind, &solid.cells[solid.grid.IndexOf({0, y, z})]))
                continue;
            if (rows.runs.empty() || rows.runs.back().endY != row)
                rows.runs.push_back({row, row, static_cast<std::uint32_t>(rows.offsets.size())});
            ++rows.runs.back().endY;
            rows.offsets.push_back(offset);
        }
        return rows;
    }

    void WriteSlice(int z)
    {
        const Rows kinds[] = {WriteRows(INTERIOR_ROWS, z), WriteRows(BOUNDARY_ROWS, z)};
        if (kinds[0].runs.empty() && kinds[1].runs.empty())
            return Put(SLICE_TABLE, EMPTY_SLICE);
        Put(SLICE_TABLE, GetOffset(SLICE_RECORDS));
        for (const Rows& rows : kinds)
            Put(SLICE_RECORDS, static_cast<std::uint16_t>(rows.runs.size()));
        for (const Rows& rows : kinds)
            PutAll(SLICE_RECORDS, rows.runs);
        for (const Rows& rows : kinds)
            PutAll(SLICE_RECORDS, rows.offsets);
    }

    const Solid& solid;
    Bytes regions[REGIONS];
};

// -- Reading ----------------------------------------------------------------------------------------------------------

// Fills the cells and nodes of a solid that has its grid and planes. Whatever is out of range or out of order makes the
// stream refuse the file.
class BlockReader {
public:
    BlockReader(const VoxelBlock& block_, NiStream& stream_, Solid& solid_)
        : block(block_), stream(stream_), solid(solid_)
    {}

    void Read()
    {
        ReadNodes();
        solid.cells.assign(solid.grid.GetCount(), {});
        std::size_t cursor = block.starts[SLICE_TABLE];
        for (int z = 0; z < solid.grid.size.z; ++z)
            if (const auto offset = Take<std::uint32_t>(cursor); offset != EMPTY_SLICE)
                ReadSlice(Locate(SLICE_RECORDS, offset), z);
    }

private:
    void Check(bool holds) { stream.Check(holds, BAD_VOXELS); }
    std::size_t Locate(Region region, std::size_t offset) const { return block.starts[region] + offset; }
    template <class T> T Take(std::size_t& cursor)
    {
        Check(cursor + sizeof(T) <= block.bytes.size());
        T value;
        std::memcpy(&value, &block.bytes[cursor], sizeof value);
        cursor += sizeof value;
        return value;
    }

    // Their region ends where the next one begins.
    void ReadNodes()
    {
        std::size_t cursor = block.starts[TREE_NODES], end = block.bytes.size();
        for (const std::size_t start : block.starts)
            if (start > cursor)
                end = std::min(end, start);
        solid.nodes.clear();
        while (cursor + sizeof(VoxelTree::Node) <= end)
            solid.nodes.push_back(Take<VoxelTree::Node>(cursor));
        isInTree.assign(solid.nodes.size(), false);
    }

    // No node may have two parents, or a walk down a tree might never end.
    void CheckTree(std::size_t index, int level)
    {
        Check(index < solid.nodes.size() && !isInTree[index] && level <= VoxelTree::MOST_LEVELS);
        isInTree[index] = true;
        const VoxelTree::Node& node = solid.nodes[index];
        Check(node.plane < solid.planes.size());
        for (const std::uint32_t child : {node.front, node.back})
            if (child != 0)
                CheckTree(child, level + 1);
    }

    void ReadRow(Region kind, std::size_t cursor, Cell* cells)
    {
        int x = 0;
        for (auto count = Take<std::uint32_t>(cursor); count > 0; --count) {
            const auto span = Take<RowSpan>(cursor);
            Check(span.firstX >= x && span.firstX < span.endX && span.endX <= solid.grid.size.x);
            std::uint32_t root = kind == BOUNDARY_ROWS ? Take<std::uint32_t>(cursor) : 0;
            for (x = span.firstX; x < span.endX; ++x) {
                if (kind == INTERIOR_ROWS) {
                    cells[x].isInterior = true;
                } else {
                    CheckTree(root, 1);
                    cells[x].root = root++ & Cell::NO_TREE;
                }
            }
        }
    }

    void ReadSlice(std::size_t cursor, int z)
    {
        const auto runCounts = Take<std::array<std::uint16_t, 2>>(cursor);
        std::size_t rowTable = cursor + sizeof(RowRun) * static_cast<std::size_t>(runCounts[0] + runCounts[1]);
        for (const Region kind : ROW_KINDS) {
            std::uint32_t y = 0, rows = 0;
            for (int i = 0; i < runCounts[kind]; ++i) {
                const auto run = Take<RowRun>(cursor);
                Check(run.firstY >= y && run.firstY < run.endY && std::cmp_less_equal(run.endY, solid.grid.size.y) &&
                      run.firstRow == rows);
                for (y = run.firstY; y < run.endY; ++y, ++rows)
                    ReadRow(kind, Locate(kind, Take<std::uint32_t>(rowTable)),
                            &solid.cells[solid.grid.IndexOf({0, static_cast<int>(y), z})]);
            }
        }
    }

    const VoxelBlock& block;
    NiStream& stream;
    Solid& solid;
    std::vector<bool> isInTree;
};

} // namespace

static void GridFields(NiStream& stream, VoxelGrid& grid)
{
    for (int axis = 0; axis < 3; ++axis) {
        auto size = static_cast<std::uint16_t>(grid.size[axis]);
        stream.Range(size, 1, 0xFFFF);
        grid.size[axis] = size;
    }
    NiPoint3 maximum = grid.GetCorner(grid.size);
    stream.Values(grid.cell, grid.origin, maximum);
    stream.Check(grid.cell > 0 && grid.GetCount() <= VoxelGrid::MOST_VOXELS, BAD_VOXELS);
}

// One bit for each inner lattice point, the lowest bit of a byte first.
void NiBinaryVoxelData::MarkFields(NiStream& stream, Feature feature)
{
    const auto forEachPoint = [this](const auto& function) {
        std::size_t bit = 0;
        GetInnerPoints().ForEach([&](Voxel point) { function(marks[solid.grid.IndexOf(point)], bit++); });
        return bit;
    };
    Bytes bits(forEachPoint([](std::uint8_t, std::size_t) {}) / 8 + 1);
    forEachPoint([&](std::uint8_t pointMarks, std::size_t bit) {
        bits[bit / 8] |= static_cast<std::uint8_t>((pointMarks >> feature & 1) << bit % 8);
    });
    stream.Array(bits, bits.size());
    forEachPoint([&](std::uint8_t& pointMarks, std::size_t bit) {
        pointMarks |= static_cast<std::uint8_t>((bits[bit / 8] >> bit % 8 & 1) << feature);
    });
}

void NiBinaryVoxelData::Fields(NiStream& stream)
{
    NiObject::Fields(stream);
    GridFields(stream, solid.grid);
    if (stream.IsLoading())
        marks.assign(solid.grid.GetCount(), 0);
    for (const Feature feature : {CORNER, X_EDGE, Y_EDGE, Z_EDGE, XZ_FACE, XY_FACE, YZ_FACE})
        MarkFields(stream, feature);
    stream.List(solid.planes, [&stream](NiPlane& plane) { stream.Values(plane.normal, plane.constant); });

    VoxelBlock block = stream.IsLoading() ? VoxelBlock() : BlockWriter(solid).Write();
    stream.List(block.bytes);
    for (const Region region : {TREE_NODES, INTERIOR_ROWS, BOUNDARY_ROWS, SLICE_RECORDS, SLICE_TABLE})
        stream.Values(block.starts[region]);
    if (!stream.IsLoading())
        return;
    BlockReader(block, stream, solid).Read();
    ComputeLookupTables();
}
