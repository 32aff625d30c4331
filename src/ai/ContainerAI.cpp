/*
 * Keeps a list of owned children sorted by priority, together with the index of the current one.
 * Adding or removing a child shifts that index so that it stays with its child, and advances a
 * revision number that reveals the change.
 */
#include "ai/ContainerAI.h"

#include "framework/objects/Record.h"

#include <algorithm>

void ContainerAI::AddChild(ArtificialIntelligence* node, std::int32_t priority)
{
    ChildAI child = ChildAI::Adopt(*this, node);
    if (!child)
        return;
    // A new child goes behind its equals: with priorities 1, 3, 3, 5, another 3 lands at index 3.
    // A current index of 3 then becomes 4, while one of 2 or NO_CHILD stays.
    const auto position = std::ranges::upper_bound(entries, priority, {}, &Entry::priority);
    if (position - entries.begin() <= current)
        ++current;
    entries.insert(position, {std::move(child), priority});
    ++revision;
}

void ContainerAI::RemoveAI(ArtificialIntelligence* child)
{
    if (child && child->GetParent() == this)
        child->Destroy();
}

void ContainerAI::ReleaseChild(ArtificialIntelligence& child)
{
    const std::int32_t index = IndexOf(&child);
    GetEntry(index).child.Release();
    entries.erase(entries.begin() + index);
    ++revision;
    if (index <= current)
        current = index == current ? NO_CHILD : current - 1;
    // Comes last, when the list and the index are consistent again. The child still exists,
    // because `Release` gave it up without destroying it.
    child.Stop();
}

std::int32_t ContainerAI::IndexOf(const ArtificialIntelligence* child) const
{
    const auto found =
        std::ranges::find_if(entries, [child](const Entry& entry) { return entry.child.Get() == child; });
    return found != entries.end() ? static_cast<std::int32_t>(found - entries.begin()) : NO_CHILD;
}

void ContainerAI::LostFocus()
{
    if (ArtificialIntelligence* const child = GetCurrentChild())
        child->TakeFocus();
    ArtificialIntelligence::LostFocus();
}

void ContainerAI::Fields(Record& record)
{
    ArtificialIntelligence::Fields(record);
    record.Values(current);
    record.List(entries, [&](Entry& entry) {
        record.Values(entry.priority, entry.isSpent);
        entry.child.Fields(record, *this);
    });
    // The order matters beyond the record, since the binary search in `AddChild` relies on it.
    if (current < NO_CHILD || current >= GetChildCount() || !std::ranges::is_sorted(entries, {}, &Entry::priority))
        record.Fail();
}
