#pragma once

#include "ai/ArtificialIntelligence.h"

#include <utility>

// The owning pointer from a node to one of its children. It maintains the child's parent link and destroys the child
// when it goes out of scope.
class ChildAI {
public:
    ChildAI() = default;
    ChildAI(ChildAI&& other) noexcept : node(std::exchange(other.node, nullptr)) {}
    ChildAI& operator=(ChildAI other) noexcept
    {
        std::swap(node, other.node);
        return *this;
    }
    ~ChildAI();

    // Takes `node` from its present holder and returns its optimized form as a child of `parent`. The result is empty
    // if the node is null, is destroyed or contains `parent`. This runs scripts, so the caller holds an AICallScope.
    static ChildAI Adopt(ArtificialIntelligence& parent, ArtificialIntelligence* node);
    // Gives up ownership without destroying the child.
    void Release();

    explicit operator bool() const { return node; }
    ArtificialIntelligence* Get() const { return node; }
    ArtificialIntelligence* operator->() const { return node; }

    void Fields(Record& record, ArtificialIntelligence& parent);         // the child must exist
    void OptionalFields(Record& record, ArtificialIntelligence& parent); // a flag says whether it does

private:
    ArtificialIntelligence* node = nullptr;
};
