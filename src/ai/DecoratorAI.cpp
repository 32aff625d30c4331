/*
 * Swaps, resets and records the one child that a decorator node holds in `contained`.
 */
#include "ai/DecoratorAI.h"

void DecoratorAI::SetContainedAI(ArtificialIntelligence* node)
{
    if (node == contained.Get())
        return;
    const AICallScope call;
    ChildAI child = ChildAI::Adopt(*this, node);
    // A node that could not be adopted leaves the previous child in place; null empties the slot.
    if (child || !node)
        contained = std::move(child);
}

void DecoratorAI::ReleaseChild(ArtificialIntelligence& child)
{
    contained.Release();
    child.Stop();
}

void DecoratorAI::Reset()
{
    if (contained)
        contained->Reset();
}

void DecoratorAI::Fields(Record& record)
{
    ArtificialIntelligence::Fields(record);
    contained.OptionalFields(record, *this);
}
