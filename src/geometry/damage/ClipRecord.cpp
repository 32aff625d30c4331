#include "geometry/damage/ClipRecord.h"

#include "geometry/damage/DamagePiece.h"
#include "geometry/damage/TriangleCutter.h"

static NiTriShapeData* CopyShapeData(const NiTriShapeData& data)
{
    return new NiTriShapeData(data.GetArrays(), {data.GetTriangles().begin(), data.GetTriangles().end()});
}

// The skin as it is seen from inside, through a hole.
static NiPointer<NiTriShapeData> MakeInnerSide(const NiTriShapeData& skin)
{
    NiVertexArrays arrays{.vertices = skin.GetArrays().vertices, .textures = skin.GetArrays().textures};
    for (NiPoint2& texture : arrays.textures)
        texture = texture * TriangleCutter::DAMAGE_TEXTURE_SCALE;
    std::vector<NiTriangle> triangles(skin.GetTriangles().begin(), skin.GetTriangles().end());
    for (NiTriangle& triangle : triangles)
        std::swap(triangle[1], triangle[2]);
    return new NiTriShapeData(std::move(arrays), std::move(triangles));
}

ClipRecord::ClipRecord(NiTriShape& shape_, const DamageSettings& settings_)
    : shape(&shape_), original(shape_.GetData()), settings(&settings_), field(original->GetVertices().size()),
      states(original->GetTriangles().size())
{}

ClipRecord ClipRecord::Clone(const DamageSettings& cloneSettings) const
{
    ClipRecord clone = *this;
    clone.shape = static_cast<NiTriShape*>(shape->Clone().Get());
    clone.shape->SetData(CopyShapeData(*shape->GetData()));
    clone.settings = &cloneSettings;
    clone.replacements = {};
    clone.isDirty = true;
    return clone;
}

TriangleGrid ClipRecord::GetGrid(std::size_t triangle) const
{
    return {original->GetVertices(), original->GetTriangles()[triangle], settings->subdivisionLength};
}

// -- Damage -----------------------------------------------------------------------------------------------------------

void ClipRecord::AddDamageVolume(const MetaVolume& volume, std::span<const std::uint16_t> reachedTriangles)
{
    const std::span<const NiPoint3> positions = original->GetVertices();
    std::vector<bool> isAdded(positions.size());
    for (const std::uint16_t triangle : reachedTriangles) {
        TriangleState& state = states[triangle];
        if (state.isRemoved)
            continue;
        for (const std::uint16_t vertex : original->GetTriangles()[triangle].vertex)
            if (!isAdded[vertex]) {
                isAdded[vertex] = true;
                field[vertex] += volume.FieldAt(positions[vertex]);
            }
        if (!state.isCandidate)
            AddCandidate(triangle);
        if (state.isLarge) {
            std::vector<float>& values = gridFields[state.gridField];
            GetGrid(triangle).ForEachPoint(
                positions, [&](std::size_t i, const NiPoint3& point) { values[i] += volume.FieldAt(point); });
        }
    }
    volumes.push_back(volume);
    isDirty = true;
}

void ClipRecord::AddCandidate(std::uint16_t triangle)
{
    TriangleState& state = states[triangle];
    state.isCandidate = true;
    candidates.push_back(triangle);
    if (const TriangleGrid grid = GetGrid(triangle); grid.IsLarge()) {
        state.isLarge = true;
        state.gridField = static_cast<std::uint16_t>(gridFields.size());
        gridFields.emplace_back(grid.GetPointCount());
    }
}

// Skin outside the hull's voxels counts as a hole, so a broken edge gets a rim like any other.
float ClipRecord::BurnOff(float value) const { return std::max(value, 1.1f * settings->outerThreshold); }

void ClipRecord::MarkRemoved(std::size_t triangle)
{
    if (states[triangle].isLarge)
        gridFields[states[triangle].gridField] = {};
    states[triangle] = {.isRemoved = true};
    Collapse(triangle);
}

bool ClipRecord::ClipToVoxels(const DamagePiece& voxels)
{
    const std::span<const NiPoint3> positions = original->GetVertices();
    std::vector<std::uint8_t> isVertexInside(positions.size()), sidesBeyond(positions.size());
    for (std::size_t vertex = 0; vertex < positions.size(); ++vertex) {
        isVertexInside[vertex] = voxels.Touches(positions[vertex]);
        if (!isVertexInside[vertex]) {
            sidesBeyond[vertex] = voxels.FindSidesBeyond(positions[vertex]);
            field[vertex] = BurnOff(field[vertex]);
        }
    }

    for (std::size_t triangle = 0; triangle < states.size(); ++triangle) {
        TriangleState& state = states[triangle];
        if (state.isRemoved)
            continue;
        const NiTriangle& corners = original->GetTriangles()[triangle];
        if (sidesBeyond[corners[0]] & sidesBeyond[corners[1]] & sidesBeyond[corners[2]]) {
            MarkRemoved(triangle);
            continue;
        }
        const TriangleGrid grid = GetGrid(triangle);
        std::size_t inside = 0;
        if (grid.IsLarge())
            grid.ForEachPoint(positions, [&](std::size_t, const NiPoint3& point) { inside += voxels.Touches(point); });
        else
            for (const std::uint16_t vertex : corners.vertex)
                inside += isVertexInside[vertex];
        state.isVoxelCut = inside < grid.GetPointCount();
        if (inside == 0)
            MarkRemoved(triangle);
    }
    std::erase_if(candidates, [this](std::uint16_t triangle) { return states[triangle].isRemoved; });
    isDirty = true;
    return std::ranges::any_of(states, [](TriangleState state) { return !state.isRemoved; });
}

// -- Shapes -----------------------------------------------------------------------------------------------------------

void ClipRecord::Collapse(std::size_t triangle)
{
    if (shape->GetData() == original.Get())
        shape->SetData(CopyShapeData(*original));
    NiTriangle& corners = shape->GetData()->GetTriangles()[triangle];
    if (corners[1] == corners[0] && corners[2] == corners[0])
        return;
    corners[1] = corners[2] = corners[0];
    shape->GetData()->Revise();
}

void ClipRecord::CutCandidates(TriangleCutter& cutter, const DamagePiece* voxels) const
{
    std::vector<float> values;
    for (const std::uint16_t triangle : candidates) {
        const NiTriangle& corners = original->GetTriangles()[triangle];
        if (!states[triangle].isLarge) {
            cutter.Cut(corners);
            continue;
        }
        const TriangleGrid grid = GetGrid(triangle);
        values = gridFields[states[triangle].gridField];
        if (states[triangle].isVoxelCut)
            grid.ForEachPoint<NiPoint3>(original->GetVertices(), [&](std::size_t i, const NiPoint3& point) {
                if (!voxels->Touches(point))
                    values[i] = BurnOff(values[i]);
            });
        cutter.CutLarge(corners, grid, values);
    }
}

void ClipRecord::Rebuild(TriangleCutter& cutter, DamageNodes& nodes, const DamagePiece* voxels)
{
    isDirty = false;
    cutter.Begin(*original, field, *settings, nodes.IsFlat());
    CutCandidates(cutter, voxels);
    MeshBuilder &hull = cutter.GetMesh(TriangleCutter::HULL), &rim = cutter.GetMesh(TriangleCutter::RIM),
                &deep = cutter.GetMesh(TriangleCutter::DEEP);
    if (!nodes.IsFlat())
        rim.AddBackFaces();
    if (hull.HasOverflowed() || rim.HasOverflowed() || deep.HasOverflowed())
        return;

    for (const std::uint16_t triangle : candidates)
        Collapse(triangle);
    const auto show = [&](DamageNodes::Layer layer, const NiPointer<NiTriShapeData>& data) {
        nodes.Show(replacements[layer], layer, data, layer == DamageNodes::HULL ? shape.Get() : nullptr);
    };
    const NiPointer<NiTriShapeData> skin = hull.Build();
    show(DamageNodes::HULL, skin);
    show(DamageNodes::INNER, skin && !nodes.IsFlat() ? MakeInnerSide(*skin) : nullptr);
    show(DamageNodes::RIM, rim.Build());
    show(DamageNodes::DEEP, deep.Build());
}

void ClipRecord::Detach(DamageNodes& nodes)
{
    for (std::size_t layer = 0; layer < replacements.size(); ++layer)
        nodes.Show(replacements[layer], static_cast<DamageNodes::Layer>(layer), nullptr);
    if (NiNode* const parent = shape->GetParent())
        parent->DetachChild(shape);
}

// -- Picks ------------------------------------------------------------------------------------------------------------

bool ClipRecord::RestoreCandidate(std::size_t triangle, NiTriangle& corners) const
{
    if (states[triangle].isCandidate)
        corners = original->GetTriangles()[triangle];
    return states[triangle].isCandidate;
}

bool ClipRecord::IsInsideOuterLevel(const NiPoint3& point) const
{
    return MetaVolume::SumField(point, volumes) > settings->outerThreshold;
}
