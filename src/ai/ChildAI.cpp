/*
 * Passes ownership of an AI node from one holder to another and keeps its parent link in step.
 * Adopting takes the node from its old holder, optimizes it and links it to the new parent.
 * Destruction unlinks and retires the node, while releasing only unlinks it.
 */
#include "ai/ChildAI.h"

#include "framework/objects/Record.h"

ChildAI::~ChildAI()
{
    if (!node)
        return;
    const AICallScope call;
    node->parent = nullptr;
    node->Retire();
}

ChildAI ChildAI::Adopt(ArtificialIntelligence& parent, ArtificialIntelligence* node)
{
    const auto isAdoptable = [&] { return node && !node->IsDestroyed() && !node->Contains(parent); };
    if (!isAdoptable())
        return {};
    node->LeaveHolder();
    node = node->Optimize();
    if (!isAdoptable() || node->HasHolder()) // a script may have interfered
        return {};
    // Scripts run above may have destroyed the parent. The node has no holder by now, so it must
    // be destroyed here.
    if (parent.IsDestroyed()) {
        node->Destroy();
        return {};
    }
    ChildAI child;
    child.node = node;
    node->parent = &parent;
    return child;
}

// There must be a child, because the old pointer is followed unchecked.
void ChildAI::Release() { std::exchange(node, nullptr)->parent = nullptr; }

void ChildAI::Fields(Record& record, ArtificialIntelligence& parent)
{
    ArtificialIntelligence::TreeFields(record, node);
    if (node)
        node->parent = &parent;
}

void ChildAI::OptionalFields(Record& record, ArtificialIntelligence& parent)
{
    if (record.Flag(node != nullptr))
        Fields(record, parent);
}
