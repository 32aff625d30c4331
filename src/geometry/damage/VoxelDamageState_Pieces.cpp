// Finds the connected parts of a hull after damage has cut through it.

#include "geometry/damage/VoxelDamageState.h"

#include <bit>

namespace {

// For each set of a voxel's corners, the mask of the neighbours that share at least one of them.
constexpr std::array<std::uint32_t, 256> BuildCornerTables()
{
    std::array<std::uint32_t, 256> masks{};
    for (std::size_t bit = 0; bit < VOXEL_NEIGHBOURS.size(); ++bit) {
        std::size_t shared = 0;
        for (int corner = 0; corner < 8; ++corner) {
            const auto isSharedAlong = [&](int axis) {
                const int offset = VOXEL_NEIGHBOURS[bit][axis];
                return offset == 0 || (offset > 0) == (Voxel::Corner(corner)[axis] > 0);
            };
            if (isSharedAlong(0) && isSharedAlong(1) && isSharedAlong(2))
                shared |= std::size_t{1} << corner;
        }
        for (std::size_t corners = 0; corners < masks.size(); ++corners)
            if (corners & shared)
                masks[corners] |= 1u << bit;
    }
    return masks;
}
constexpr std::array<std::uint32_t, 256> NEIGHBOURS_TOUCHING = BuildCornerTables();

} // namespace

// The neighbours that the voxel still holds on to.
std::uint32_t VoxelDamageState::GetConnectivity(std::size_t index) const
{
    return data->GetNeighbourMask(index) & ~NEIGHBOURS_TOUCHING[destroyedCorners[index]];
}

// A cut voxel has lost its hold on some neighbours, but not on all.
bool VoxelDamageState::IsCut(std::size_t index) const
{
    const std::uint32_t connectivity = GetConnectivity(index);
    return connectivity != 0 && connectivity != data->GetNeighbourMask(index);
}

// A flood fill for each seed that no earlier one has reached.
class VoxelDamageState::PartSearch {
public:
    using Part = std::vector<std::size_t>;

    explicit PartSearch(const VoxelDamageState& state_) : state(state_), isFree(state_.hull.GetVoxels())
    {
        for (std::size_t bit = 0; bit < strides.size(); ++bit)
            strides[bit] = state.GetGrid().IndexOf(VOXEL_NEIGHBOURS[bit]);
    }

    const std::vector<Part>& GetParts() const { return parts; }

    void FillComponent(std::size_t seed)
    {
        if (!isFree[seed])
            return;
        isFree[seed] = false;
        Part& part = parts.emplace_back(1, seed);
        for (std::size_t i = 0; i < part.size(); ++i) {
            const std::size_t voxel = part[i];
            for (std::uint32_t links = state.GetConnectivity(voxel); links != 0; links &= links - 1) {
                const std::size_t neighbour = voxel + strides[static_cast<std::size_t>(std::countr_zero(links))];
                if (isFree[neighbour]) {
                    isFree[neighbour] = false;
                    part.push_back(neighbour);
                }
            }
        }
    }

    // Damage that cuts only loose remains in two has no seed in the hull's body, which must not be lost for that.
    void FillRestIfLarger()
    {
        const std::size_t largest = std::ranges::max_element(parts, {}, &Part::size)->size();
        if (static_cast<std::size_t>(std::ranges::count(isFree, 1)) <= largest)
            return;
        for (std::size_t voxel = 0; voxel < isFree.size(); ++voxel)
            if (state.GetConnectivity(voxel) != 0)
                FillComponent(voxel);
    }

    // The layer around the part holds its broken edge. Voxels that were never joined to anything hold skin all the
    // same.
    DamagePiece MakePiece(const Part& part) const
    {
        const VoxelGrid& grid = state.GetGrid();
        std::vector<std::uint8_t> members(grid.GetCount());
        VoxelBox box{grid.size, {}};
        const auto add = [&](Voxel voxel) {
            members[grid.IndexOf(voxel)] = 1;
            for (int axis = 0; axis < 3; ++axis) {
                box.first[axis] = std::min(box.first[axis], voxel[axis]);
                box.end[axis] = std::max(box.end[axis], voxel[axis] + 1);
            }
        };
        for (const std::size_t index : part) {
            const Voxel voxel = grid.VoxelAt(index);
            add(voxel);
            for (std::size_t bit = 0; bit < strides.size(); ++bit) {
                const Voxel neighbour = voxel + VOXEL_NEIGHBOURS[bit];
                if (state.hull.Has(neighbour) && !members[index + strides[bit]] &&
                    ((state.data->GetNeighbourMask(index) >> bit & 1) ||
                     state.data->GetNeighbourMask(index + strides[bit]) == 0))
                    add(neighbour);
            }
        }
        return {grid, std::move(members), static_cast<std::int32_t>(part.size()), box};
    }

private:
    const VoxelDamageState& state;
    std::array<std::size_t, VOXEL_NEIGHBOURS.size()> strides;
    std::vector<std::uint8_t> isFree; // belongs to the hull, but to no part yet
    std::vector<Part> parts;
};

std::vector<DamagePiece> VoxelDamageState::FindPieces()
{
    if (cutVoxels.empty())
        return {};
    std::ranges::sort(cutVoxels);
    PartSearch search(*this);
    for (const std::size_t seed : cutVoxels)
        search.FillComponent(seed);
    cutVoxels.clear();
    if (search.GetParts().size() < 2)
        return {};

    search.FillRestIfLarger();
    std::vector<DamagePiece> pieces;
    for (const PartSearch::Part& part : search.GetParts())
        pieces.push_back(search.MakePiece(part));
    return pieces;
}

void VoxelDamageState::RestrictToPiece(const DamagePiece& piece, float distance)
{
    const bool lacksCrater = !meshEnabled && !field.empty();
    meshEnabled = true;
    const VoxelGrid& grid = GetGrid();
    grid.GetBox().ForEach([&](Voxel voxel) {
        const std::size_t index = grid.IndexOf(voxel);
        if (!hull.Has(index))
            return;
        if (!piece.IsNear(grid.GetCenter(voxel), distance)) {
            hull.Remove(index);
            crater.erase(index);
        } else if (lacksCrater) {
            BuildCraterCell(voxel, GetCornerValues(voxel));
        }
    });
    craterChanged = true;
}
