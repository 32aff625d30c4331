/*
 * Tests the children of a root against the camera's view: unseen ones get the cull mark, the
 * others leave their depth interval in a list shared by all instances, which the constructor
 * empties.
 */
#include "world/sets/SceneCulling.h"

#include "engine/scene/NiCamera.h"
#include "engine/scene/NiNode.h"

SceneCulling::SceneCulling(const NiCamera& camera_, std::uint32_t mark_, float limit_)
    : camera(camera_), mark(mark_), limit(limit_)
{
    intervals.clear();
}

void SceneCulling::Add(const NiNode& root)
{
    for (const auto& child : root.GetChildren())
        if (child && !child->IsHidden() && child->GetCullMark() != mark)
            Add(*child);
}

void SceneCulling::Add(NiAVObject& child)
{
    const NiBound& bound = child.GetWorldBound();
    if (bound.IsEmpty())
        return;
    // At depth 1000, a bound of radius 100 gives the interval 895 to 1105.
    const float radius = bound.radius * MARGIN;
    const float depth = (bound.center - camera.GetWorldLocation()).Dot(camera.GetWorldDirection());
    unsigned sides = NiCamera::ALL_PLANES & ~(1u << NiCamera::PLANE_FAR); // that one is yet to be found
    if (depth - radius >= limit || !camera.MaySee(bound, sides))
        child.SetCullMark(mark);
    else
        intervals.push_back({depth - radius, depth + radius});
}
