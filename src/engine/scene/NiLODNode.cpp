/*
 * Picks a level by camera distance whenever a camera is about to display the node, puts the other
 * levels to rest, then hands over to the switch.
 */
#include "engine/scene/NiLODNode.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiCamera.h"

bool NiLODNode::PreDisplay(NiCamera& camera)
{
    const float distance = (camera.GetWorldLocation() - GetWorld().translation).Length() * camera.GetLODAdjust();
    const float scale = GetWorld().scale;
    int chosen = -1;
    // The first matching slot wins. Scaling the limits stands in for dividing the distance: at
    // scale 2, a range from 10 to 20 holds distances from 20 up to 40.
    for (std::size_t i = 0; chosen < 0 && i < ranges.size(); ++i)
        if (distance >= ranges[i].near * scale && distance < ranges[i].far * scale)
            chosen = static_cast<int>(i);
    SetIndex(chosen);
    for (const auto& level : GetChildren())
        if (level)
            level->SetAtRest(level != GetShownChild());
    return NiSwitchNode::PreDisplay(camera);
}

void NiLODNode::OnAttached(NiAVObject& child) { child.SetAtRest(&child != GetShownChild()); }

NI_CREATE_CLONE(NiLODNode)

void NiLODNode::CopyMembers(const NiLODNode& original, NiCloneMap& copies)
{
    NiSwitchNode::CopyMembers(original, copies);
    ranges = original.ranges;
}

void NiLODNode::Fields(NiStream& stream)
{
    NiSwitchNode::Fields(stream);
    stream.List(ranges, [&](Range& range) { stream.Values(range.near, range.far); });
}
