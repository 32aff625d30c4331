#pragma once

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiNode.h"
#include "engine/scene/NiPick.h"

// Three blocks along y, as one closed shape: a cube of 60 from -70 to -10, a neck of 20 x 40 x 20, and a cube of
// `bowSize` from 30 on. Each side is two triangles.
inline NiPointer<NiNode> MakeDumbbellHull(float bowSize = 40)
{
    const float bow = bowSize / 2, tip = 30 + bowSize;
    const NiPoint2 profile[] = {{0, -70}, {30, -70}, {30, -10}, {10, -10}, {10, 30}, {bow, 30}, {bow, tip}, {0, tip}};
    NiVertexArrays arrays;
    for (const auto& [half, y] : profile)
        arrays.vertices.insert(arrays.vertices.end(),
                               {{half, y, half}, {half, y, -half}, {-half, y, -half}, {-half, y, half}});

    std::vector<NiTriangle> triangles;
    const auto add = [&triangles](auto... corners) { triangles.push_back({{static_cast<std::uint16_t>(corners)...}}); };
    for (std::size_t ring = 0; ring + 4 < arrays.vertices.size(); ring += 4)
        for (std::size_t side = 0; side < 4; ++side) {
            const std::size_t here = ring + side, next = ring + (side + 1) % 4;
            add(here, next, next + 4);
            add(here, next + 4, here + 4);
        }
    const NiPointer<NiNode> root = new NiNode;
    root->SetName("Scene Root");
    root->AttachChild(new NiTriShape(std::move(arrays), std::move(triangles)));
    root->Update(0);
    return root;
}

// The name of the node whose shape is seen along that ray; empty when the ray passes through the model.
inline std::string FindVisibleLayer(NiAVObject& model, const NiPoint3& eye, const NiPoint3& direction)
{
    NiPick pick(&model);
    pick.frontOnly = true;
    return pick.PickObjects(eye, direction) ? pick.GetRecords().front().object->GetParent()->GetName() : "";
}
