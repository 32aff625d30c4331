// Finds the connected parts of a hull after damage has cut through it.

#include "geometry/damage/VoxelDamageState.h"

#include <bit>

// For each set of a voxel's corners, the mask of the neighbours that share at least one of them.
static constexpr std::array<std::uint32_t, 256> BuildCornerTables()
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

    explicit PartSearch(const VoxelDamageState& state_) : state(state_), numbers(state_.GetGrid().GetCount(), NONE)
    {
        for (std::size_t voxel = 0; voxel < numbers.size(); ++voxel)
            if (state.hull.Has(voxel))
                numbers[voxel] = FREE;
        for (std::size_t bit = 0; bit < strides.size(); ++bit)
            strides[bit] = state.GetGrid().IndexOf(VOXEL_NEIGHBOURS[bit]);
    }

    const std::vector<Part>& GetParts() const { return parts; }

    void FillComponent(std::size_t seed)
    {
        if (numbers[seed] != FREE)
            return;
        const std::int32_t number = numbers[seed] = static_cast<std::int32_t>(parts.size());
        Part& part = parts.emplace_back(1, seed);
        for (std::size_t i = 0; i < part.size(); ++i) {
            const std::size_t voxel = part[i];
            for (std::uint32_t links = state.GetConnectivity(voxel); links != 0; links &= links - 1) {
                const std::size_t neighbour = voxel + strides[static_cast<std::size_t>(std::countr_zero(links))];
                if (numbers[neighbour] == FREE) {
                    numbers[neighbour] = number;
                    part.push_back(neighbour);
                }
            }
        }
    }

    // Damage that cuts only loose remains in two has no seed in the hull's body, which must not be lost for that.
    void FillRestIfLarger()
    {
        const std::size_t largest = std::ranges::max_element(parts, {}, &Part::size)->size();
        if (static_cast<std::size_t>(std::ranges::count(numbers, FREE)) <= largest)
            return;
        for (std::size_t voxel = 0; voxel < numbers.size(); ++voxel)
            if (state.GetConnectivity(voxel) != 0)
                FillComponent(voxel);
    }

    DamagePiece MakePiece(std::int32_t number) const
    {
        const VoxelGrid& grid = state.GetGrid();
        std::vector<std::uint8_t> members(grid.GetCount());
        VoxelBox box{grid.size, {}};
        grid.GetBox().ForEach([&](Voxel voxel) {
            const std::size_t index = grid.IndexOf(voxel);
            if (numbers[index] == NONE || (numbers[index] != number && !IsOnEdge(voxel, number)))
                return;
            members[index] = 1;
            for (int axis = 0; axis < 3; ++axis) {
                box.first[axis] = std::min(box.first[axis], voxel[axis]);
                box.end[axis] = std::max(box.end[axis], voxel[axis] + 1);
            }
        });
        return {grid, std::move(members), static_cast<std::int32_t>(parts[static_cast<std::size_t>(number)].size()),
                box};
    }

private:
    static constexpr std::int32_t NONE = -1, FREE = -2;

    // The voxels that damage has cut from the part hold its broken edge. Those that were never joined to anything hold
    // skin all the same.
    bool IsOnEdge(Voxel voxel, std::int32_t number) const
    {
        const VoxelGrid& grid = state.GetGrid();
        const std::size_t index = grid.IndexOf(voxel);
        if (state.data->GetNeighbourMask(index) == 0)
            return std::ranges::any_of(VOXEL_NEIGHBOURS, [&](Voxel offset) {
                return grid.Contains(voxel + offset) && numbers[grid.IndexOf(voxel + offset)] == number;
            });
        for (std::uint32_t cut = state.data->GetNeighbourMask(index) & ~state.GetConnectivity(index); cut != 0;
             cut &= cut - 1)
            if (numbers[index + strides[static_cast<std::size_t>(std::countr_zero(cut))]] == number)
                return true;
        return false;
    }

    const VoxelDamageState& state;
    std::array<std::size_t, VOXEL_NEIGHBOURS.size()> strides;
    std::vector<std::int32_t> numbers; // of each voxel's part; FREE in the rest of the hull, NONE outside it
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
    for (std::int32_t number = 0; number < std::ssize(search.GetParts()); ++number)
        pieces.push_back(search.MakePiece(number));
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
    const NiPoint3 reach(distance, distance, distance);
    hull.SetBox(
        {grid.FindNearest(piece.GetMinimum() - reach), grid.FindNearest(piece.GetMaximum() + reach) + Voxel{1, 1, 1}});
    craterChanged = true;
}
