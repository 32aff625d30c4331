/*
 * Draws just the child in the chosen slot, and carries that slot's index through cloning and
 * streaming, after the data of the base node.
 */
#include "engine/scene/NiSwitchNode.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"

void NiSwitchNode::DisplayContents(NiRenderer& renderer, NiCamera& camera, unsigned planes)
{
    DisplayChild(GetShownChild(), renderer, camera, planes);
}

NI_CREATE_CLONE(NiSwitchNode)

void NiSwitchNode::CopyMembers(const NiSwitchNode& original, NiCloneMap& copies)
{
    NiNode::CopyMembers(original, copies);
    index = original.index;
}

void NiSwitchNode::Fields(NiStream& stream)
{
    NiNode::Fields(stream);
    stream.Values(index);
}
