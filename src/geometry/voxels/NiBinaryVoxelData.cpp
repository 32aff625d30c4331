/*
 * Works out where neighbouring voxels are joined by material. Marks come first: for each inner
 * lattice point, the corner, edges and faces that begin there and touch material. The lookup
 * tables are then derived from the marks and the cells, so they have to be computed last.
 */
#include "geometry/voxels/NiBinaryVoxelData.h"

NiBinaryVoxelData::NiBinaryVoxelData(Solid solid_) : solid(std::move(solid_))
{
    ComputeMarks();
    ComputeLookupTables();
}

NiBinaryVoxelData::SharedFeature NiBinaryVoxelData::GetSharedFeature(Voxel neighbour)
{
    // Neighbour (1, 0, 0) gives offset (1, 0, 0) and 2 | 4 = 6, `YZ_FACE`. Neighbour (-1, 0, 1)
    // gives offset (0, 0, 1) and 2, `Y_EDGE`.
    return {{neighbour.x > 0, neighbour.y > 0, neighbour.z > 0},
            static_cast<Feature>((neighbour.x == 0) | (neighbour.y == 0) << 1 | (neighbour.z == 0) << 2)};
}

bool NiBinaryVoxelData::IsMarked(Voxel latticePoint, Feature feature) const
{
    return solid.grid.Contains(latticePoint) && (marks[solid.grid.IndexOf(latticePoint)] >> feature & 1);
}

std::uint8_t NiBinaryVoxelData::FindMarks(Voxel latticePoint) const
{
    constexpr std::uint8_t all = (1 << FEATURES) - 1;

    const std::size_t index = solid.grid.IndexOf(latticePoint);
    const std::optional<VoxelTree> tree = FindVoxelTree(index);
    const auto corner = [&](int axes) { return solid.grid.GetCorner(latticePoint + Voxel::Corner(axes)); };
    // Every feature that begins here contains this corner, so a solid corner marks them all.
    if (IsInteriorPoint(index) || (tree && tree->IsPointSolid(corner(0))))
        return all;
    if (!tree)
        return 0;

    int found = 0;
    for (const Feature edge : {X_EDGE, Y_EDGE, Z_EDGE})
        found |= tree->HitsSolid({corner(0), corner(edge)}) << edge;
    // A face contains its two edges, so the square is tested only when neither of them hits.
    for (const auto& [u, v] : {std::pair{X_EDGE, Y_EDGE}, {X_EDGE, Z_EDGE}, {Y_EDGE, Z_EDGE}})
        if ((found & (1 << u | 1 << v)) || tree->HitsSolid({corner(0), corner(u), corner(u | v), corner(v)}))
            found |= 1 << (u | v);
    return static_cast<std::uint8_t>(found);
}

void NiBinaryVoxelData::ComputeMarks()
{
    const VoxelGrid& grid = solid.grid;
    marks.assign(grid.GetCount(), 0);
    GetInnerPoints().ForEach([&](Voxel point) { marks[grid.IndexOf(point)] = FindMarks(point); });

    // Nothing around an empty voxel touches material, whatever the voxels next to it say.
    grid.GetBox().ForEach([&](Voxel voxel) {
        if (!solid.cells[grid.IndexOf(voxel)].IsEmpty())
            return;
        // `FindMarks` asks only the voxel above the point, so this has to follow it and withdraw
        // what another voxel around the feature rules out.
        for (const Voxel neighbour : VOXEL_NEIGHBOURS)
            if (const auto [offset, feature] = GetSharedFeature(neighbour); grid.Contains(voxel + offset))
                marks[grid.IndexOf(voxel + offset)] &= static_cast<std::uint8_t>(~(1 << feature));
    });
}

void NiBinaryVoxelData::ComputeLookupTables()
{
    const VoxelGrid& grid = solid.grid;
    neighbourMasks.assign(grid.GetCount(), 0);
    occupancy.assign(grid.GetCount(), 0);
    voxelCount = 0;
    grid.GetBox().ForEach([&](Voxel voxel) {
        const std::size_t index = grid.IndexOf(voxel);
        if (solid.cells[index].IsEmpty())
            return;
        occupancy[index] = 1;
        ++voxelCount;
        // Two neighbours look up the same mark from either side, so the bits of two voxels that
        // are not empty agree.
        for (std::size_t bit = 0; bit < VOXEL_NEIGHBOURS.size(); ++bit)
            if (const auto [offset, feature] = GetSharedFeature(VOXEL_NEIGHBOURS[bit]);
                IsMarked(voxel + offset, feature))
                neighbourMasks[index] |= 1u << bit;
    });
}
