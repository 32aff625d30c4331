/*
 * Keeps the damage field at the corners of the voxels, and removes voxels that it covers
 * completely. Volumes wait in a queue until `ApplyPendingDamage` adds them to the field and then
 * stamps the voxels around them. Stamping updates the hull, the list of cut voxels and the
 * crater's mesh. The queries read the hull and the undamaged data, so they do not see volumes that
 * still wait.
 */
#include "geometry/damage/VoxelDamageState.h"

VoxelDamageState::VoxelDamageState(NiBinaryVoxelData& data_, float threshold_)
    : data(&data_), threshold(threshold_),
      hull(data_.GetGrid(), data_.GetOccupancy(), data_.GetVoxelCount(), data_.GetGrid().GetBox())
{}

// -- Damage -----------------------------------------------------------------------------------------------------------

void VoxelDamageState::AddDamageVolume(const MetaVolume& volume)
{
    const VoxelGrid& grid = GetGrid();
    // With both switches off nothing is queued, so the hull stays whole.
    if ((meshEnabled || piecesEnabled) && volume.Overlaps(grid.GetCorner({}), grid.GetCorner(grid.size)))
        pending.push_back(volume);
}

// The voxels that have a corner inside the volume, and a few more.
VoxelBox VoxelDamageState::GetDamageBox(const MetaVolume& volume) const
{
    const VoxelGrid& grid = GetGrid();
    const NiPoint3 beyond = volume.GetMaximum() + NiPoint3(grid.cell, grid.cell, grid.cell);
    return {grid.FindNearest(volume.GetMinimum()), grid.FindNearest(beyond) + Voxel{1, 1, 1}};
}

void VoxelDamageState::ApplyPendingDamage()
{
    // Cleared even when nothing is pending, so the list describes the last call alone.
    cutVoxels.clear();
    if (pending.empty())
        return;
    const VoxelGrid &grid = GetGrid(), lattice = grid.GetLattice();
    // The first damage allocates these. Later calls keep the values, so that damage adds up from
    // hit to hit.
    field.resize(lattice.GetCount());
    destroyedCorners.resize(grid.GetCount());

    for (const MetaVolume& volume : pending) {
        const VoxelBox box = GetDamageBox(volume);
        // One more point than voxels along each axis, because a row of n voxels has n + 1 corners.
        VoxelBox{box.first, box.end + Voxel{1, 1, 1}}.ForEach(
            [&](Voxel point) { field[lattice.IndexOf(point)] += volume.FieldAt(lattice.GetCorner(point)); });
    }

    // All volumes are in the field before the first voxel is judged. With a threshold of 1, two
    // volumes that add 0.6 each destroy a corner together. The flags keep a voxel in two boxes
    // from being stamped, and listed as cut, twice.
    std::vector<bool> isStamped(grid.GetCount());
    for (const MetaVolume& volume : pending)
        StampDamageBox(GetDamageBox(volume), isStamped);
    pending.clear();
}

void VoxelDamageState::StampDamageBox(const VoxelBox& box, std::vector<bool>& isStamped)
{
    box.ForEach([&](Voxel voxel) {
        if (const std::size_t index = GetGrid().IndexOf(voxel); hull.Has(index) && !isStamped[index]) {
            isStamped[index] = true;
            StampVoxel(voxel);
        }
    });
}

VoxelDamageState::CornerValues VoxelDamageState::GetCornerValues(Voxel voxel) const
{
    const VoxelGrid lattice = GetGrid().GetLattice();
    CornerValues values;
    for (std::size_t corner = 0; corner < values.size(); ++corner)
        values[corner] = field[lattice.IndexOf(voxel + Voxel::Corner(static_cast<int>(corner)))];
    return values;
}

std::uint8_t VoxelDamageState::FindCornersAboveThreshold(const CornerValues& values) const
{
    int corners = 0;
    // Bit n stands for corner n: corners 0 and 3 give 9. A value equal to the threshold does not
    // count.
    for (std::size_t corner = 0; corner < values.size(); ++corner)
        corners |= (values[corner] > threshold) << corner;
    return static_cast<std::uint8_t>(corners);
}

void VoxelDamageState::StampVoxel(Voxel voxel)
{
    const std::size_t index = GetGrid().IndexOf(voxel);
    const CornerValues values = GetCornerValues(voxel);
    const std::uint8_t above = FindCornersAboveThreshold(values);
    destroyedCorners[index] |= above; // a volume of negative strength does not restore them
    if (above == 0xFF)
        hull.Remove(index);
    else if (piecesEnabled && IsCut(index))
        cutVoxels.push_back(index);
    // A voxel that was just removed gets here too.
    if (meshEnabled)
        BuildCraterCell(voxel, values);
}

// -- Queries ----------------------------------------------------------------------------------------------------------

bool VoxelDamageState::TestPoint(const NiPoint3& point) const
{
    const std::optional<Voxel> voxel = GetGrid().Find(point);
    if (!voxel)
        return false;
    const std::size_t index = GetGrid().IndexOf(*voxel);
    if (!hull.Has(index))
        return false;
    // A voxel without a tree is solid throughout.
    const std::optional<VoxelTree> tree = data->FindVoxelTree(index);
    return !tree || tree->IsPointSolid(point);
}

bool VoxelDamageState::IsVoxelSolid(Voxel voxel) const
{
    // Neighbours may lie outside the grid, so that is tested before the index is used. This asks
    // about the undamaged hull.
    return GetGrid().Contains(voxel) && data->GetOccupancy()[GetGrid().IndexOf(voxel)];
}

bool VoxelDamageState::IsCutAway(const NiPoint3& point) const
{
    const Voxel nearest = GetGrid().FindNearest(point);
    if (IsVoxelSolid(nearest))
        return !hull.Has(nearest);
    // The skin may lie just outside the voxels. Then the first neighbour that was solid decides,
    // and where there is none, nothing counts as cut away.
    for (const Voxel offset : VOXEL_NEIGHBOURS)
        if (IsVoxelSolid(nearest + offset))
            return !hull.Has(nearest + offset);
    return false;
}

// Searches boxes of growing size, because the edge of a hole is rarely far.
std::optional<NiPoint3> VoxelDamageState::FindSolidNear(const NiPoint3& point) const
{
    const VoxelGrid& grid = GetGrid();
    const NiPoint3 middle = grid.GetCenter(grid.FindNearest(point));
    const float farthest = (grid.GetCorner(grid.size) - grid.origin).Length();
    std::optional<NiPoint3> nearest;
    // The reach doubles from two cells until a box has a solid centre. For a diagonal of 10 cells
    // it tries 2, 4, 8 and 16, then gives up. The result is the nearest centre within that box.
    for (float reach = 2 * grid.cell; !nearest && reach < 2 * farthest; reach *= 2) {
        const NiPoint3 corner(reach, reach, reach);
        const VoxelBox box{grid.FindNearest(middle - corner), grid.FindNearest(middle + corner) + Voxel{1, 1, 1}};
        box.ForEach([&](Voxel voxel) {
            const NiPoint3 center = grid.GetCenter(voxel);
            if (TestPoint(center) && (!nearest || (center - point).SqrLength() < (*nearest - point).SqrLength()))
                nearest = center;
        });
    }
    return nearest;
}

bool VoxelDamageState::AcceptRayHit(const NiPoint3& point, const NiPoint3& direction) const
{
    constexpr int stepsPerVoxel = 4;

    if (!meshEnabled)
        return true; // the hole is only painted on
    const VoxelGrid& grid = GetGrid();
    const NiPoint3 step = direction.Unitized() * (grid.cell / stepsPerVoxel);
    // The steps cover x + y + z cells, which is no less than the diagonal. A grid of 10 by 4 by 4
    // gets 72 steps, or 18 cells, for a diagonal of about 11.5.
    const int mostSteps = stepsPerVoxel * (grid.size.x + grid.size.y + grid.size.z);
    for (int i = 0; i < mostSteps; ++i) {
        const std::optional<Voxel> voxel = grid.Find(point + step * static_cast<float>(i));
        if (!voxel)
            return false;
        // Any voxel left further along the ray confirms the hit. Otherwise the ray leaves through
        // the hole.
        if (hull.Has(*voxel))
            return true;
    }
    return false;
}
