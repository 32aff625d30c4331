/*
 * Play moves the node only if the node, the name and a loaded animation are all there, but
 * completes in either case, so a waiting sequence goes on.
 */
#include "framework/actions/RKAnimPosition.h"

#include "framework/actions/AnimationTable.h"
#include "framework/objects/Record.h"

RKAnimPosition::RKAnimPosition(AnimatedNode* node_, const char* name_) : node(node_), name(name_) {}

void RKAnimPosition::Play()
{
    if (node && name && AnimationTable::Get().GetLength(name->c_str()))
        node->UseAnimationPosition(name->c_str());
    Completed();
}

void RKAnimPosition::Fields(Record& record)
{
    RKAction::Fields(record);
    record.Identity(node);
    record.TextOrNull(name);
}
