/*
 * Samples the curve at nine evenly spaced parameters, from 0 to 1 in steps of 0.125, and hangs the
 * unlit line through them under the given node until the destructor detaches it. The curve is read
 * only during construction, so a changed curve needs a new object.
 */
#include "world/placements/WaypointPathLine.h"

#include "engine/scene/NiNode.h"
#include "framework/math/BezierCurve.h"
#include "world/placements/PlacementMarker.h"

WaypointPathLine::WaypointPathLine(NiNode& parent, const BezierCurve& curve)
{
    constexpr int SEGMENTS = 8;
    NiVertexArrays arrays;
    std::vector<std::uint8_t> joined;
    for (int i = 0; i <= SEGMENTS; ++i) {
        arrays.vertices.push_back(curve.Evaluate(static_cast<float>(i) / SEGMENTS));
        joined.push_back(i < SEGMENTS);
    }
    arrays.colors.assign(joined.size(), NiColorA::WHITE);
    arrays.textures.resize(joined.size());

    line = new NiLines(std::move(arrays), std::move(joined));
    line->AttachProperty(new NiZBufferProperty);
    parent.AttachChild(line, true);
    PlacementMarker::MakeUnlit(*line);
    line->Update(0);
}

WaypointPathLine::~WaypointPathLine()
{
    if (NiNode* parent = line->GetParent())
        parent->DetachChild(line);
}
