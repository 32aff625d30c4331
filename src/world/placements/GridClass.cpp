/*
 * Draws a grid of separate lines and keeps it around the active camera. The geometry is built
 * once, and after that only its vertices are rewritten while the object stays where it is. Update
 * finds the camera, UpdatePosition picks a starting corner and LayOutLines fills in the vertices.
 * A grid made by the plain constructor has no geometry; Create and loading add it.
 */
#include "world/placements/GridClass.h"

#include "engine/meshes/NiLines.h"
#include "framework/math/ToInt.h"
#include "framework/objects/Record.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/placements/PlacementMarker.h"
#include "world/sets/SetClass.h"

GridClass::GridClass(std::int32_t id) : ObjectClass(id)
{
    SetCollisionFlags(CFB_NO_COLLISIONS);
    BeScenery();
}

GridClass* GridClass::Create()
{
    auto* const grid = new GridClass;
    // 1250 / 125 gives a step of 10. With the default of 5, the lines would cover only half their
    // own length.
    grid->step = grid->lineLength / LINES_PER_AXIS;
    grid->BuildLines();
    return grid;
}

void GridClass::BuildLines()
{
    // Each pass of LayOutLines writes one line along x and one along y with two ends each, so
    // there are 500 vertices.
    constexpr std::size_t VERTICES = 4 * LINES_PER_AXIS;
    NiVertexArrays arrays;
    arrays.vertices.resize(VERTICES);
    arrays.colors.assign(VERTICES, {1, 1, 1, 0});
    arrays.textures.resize(VERTICES);
    std::vector<std::uint8_t> joined(VERTICES);
    // Only even vertices are joined to their successor, which gives 250 separate lines.
    for (std::size_t i = 0; i < VERTICES; i += 2)
        joined[i] = true;

    const NiPointer<NiLines> lines = new NiLines(std::move(arrays), std::move(joined));
    LayOutLines(*lines->GetData(), 0, 0);
    PlacementMarker::MakeUnlit(*lines);
    SetNiObject(lines);
}

void GridClass::LayOutLines(NiLinesData& lines, float startX, float startY) const
{
    const auto length = static_cast<float>(lineLength);
    auto vertex = lines.GetVertices().begin();
    for (std::int32_t i = 0; i < LINES_PER_AXIS; ++i) {
        // The last offset is 124 steps, or 1240 for a step of 10, so the far edge at 1250 has no
        // line.
        const float offset = static_cast<float>(i) * static_cast<float>(step);
        *vertex++ = {startX, startY + offset, 0};
        *vertex++ = {startX + length, startY + offset, 0};
        *vertex++ = {startX + offset, startY, 0};
        *vertex++ = {startX + offset, startY + length, 0};
    }
    lines.MarkChanged();
}

void GridClass::Update(float time)
{
    // A hidden grid, or one without a set or an active camera, keeps its last layout.
    const SetClass* set = IsHidden() ? nullptr : GetContainingSet();
    if (const CameraObjectClass* camera = set ? set->GetActiveCamera() : nullptr)
        UpdatePosition(camera->GetWorldLocation());
    ObjectClass::Update(time);
}

void GridClass::UpdatePosition(const NiPoint3& center)
{
    constexpr float BOUND_RADIUS = 50; // around the camera, so the grid is never culled and adds no depth range
    const auto* lines = NiDynamicCast<NiLines>(GetNiObject());
    if (!lines || !center.IsFinite())
        return;
    const auto start = [this](float coordinate) {
        // Taking off the remainder keeps the lines in place while the camera moves within a step:
        // with step 10, both 1237 and 1238 give 605. A zero step must not reach the division, and
        // 64 bits avoid overflow for a step of -1.
        const std::int64_t remainder = step != 0 ? std::int64_t{ToInt(coordinate)} % step : 0;
        return coordinate - static_cast<float>(remainder + lineLength / 2);
    };
    LayOutLines(*lines->GetData(), start(center.x), start(center.y));
    lines->GetData()->SetBound({center, BOUND_RADIUS});
}

RKPoint3 GridClass::GetIntersectionPoint(const NiPoint3& origin, const NiPoint3& direction) const
{
    const NiPoint3 normal = GetWorldUp();
    const float approach = normal.Dot(direction);
    // From height 10 with direction (0, 0, -2) above a level grid at 0, the factor is -10 / -2 =
    // 5, which lands at height 0. The direction need not have length 1.
    return origin + direction * (normal.Dot(GetWorldLocation() - origin) / (approach != 0 ? approach : 1e-6f));
}

void GridClass::Fields(Record& record)
{
    ObjectClass::Fields(record);
    record.Values(lineLength, step);
    if (record.IsLoading())
        BuildLines();
}
