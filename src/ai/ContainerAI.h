#pragma once

#include "ai/ChildAI.h"

// The base of the nodes that choose among several children: PriorityListAI, SequenceAI and RandomAI.
//
// A child's script can add and remove children while the container is calling it. After such a call, find the child's
// index again with `IndexOf`.
class ContainerAI : public ArtificialIntelligence {
public:
    using ArtificialIntelligence::ArtificialIntelligence;

    std::int32_t GetChildCount() const { return static_cast<std::int32_t>(entries.size()); }
    ArtificialIntelligence* GetChild(std::int32_t index) const final
    {
        return index >= 0 && index < GetChildCount() ? GetEntry(index).child.Get() : nullptr;
    }
    // Stops and destroys the child. Does nothing for a node that is not a child of this one.
    void RemoveAI(ArtificialIntelligence* child);

protected:
    static constexpr std::int32_t NO_CHILD = -1;

    struct Entry {
        ChildAI child;
        std::int32_t priority = 0; // the entries are sorted by this, and equal ones stay in the order of their arrival
        bool isSpent = false;      // the child is passed over until the container is reset
    };

    void AddChild(ArtificialIntelligence* node, std::int32_t priority = 0);
    void ReleaseChild(ArtificialIntelligence& child) override;

    Entry& GetEntry(std::int32_t index) { return entries[static_cast<std::size_t>(index)]; }
    const Entry& GetEntry(std::int32_t index) const { return entries[static_cast<std::size_t>(index)]; }
    std::int32_t IndexOf(const ArtificialIntelligence* child) const; // NO_CHILD if it is not here
    ArtificialIntelligence* GetCurrentChild() const final { return GetChild(current); }
    // Changes whenever a child is added or removed.
    std::uint32_t GetRevision() const { return revision; }

    void LostFocus() override;
    void Fields(Record& record) override;

    std::int32_t current = NO_CHILD; // follows its child when others are added or removed

private:
    std::vector<Entry> entries;
    std::uint32_t revision = 0;
};
