#pragma once

#include "framework/properties/RKModelPropertyInstance.h"

#include <vector>

// Some of the instances of a set, for scripts to walk through. A set keeps one for each hardpoint; those that it makes
// when it is asked belong to the caller.
class RKModelPropertyList {
public:
    static constexpr NiRTTI ms_RTTI{"RKModelPropertyList"};

    RKModelPropertyList();
    ~RKModelPropertyList();
    RKModelPropertyList(const RKModelPropertyList&) = delete;

    void Add(RKModelPropertyInstance& instance) { instances.push_back(&instance); }

    void RKBeginIteration() { next = 0; }
    RKModelPropertyInstance* RKGetNext() { return RKDoneIterating() ? nullptr : instances[next++]; }
    bool RKDoneIterating() const { return next >= instances.size(); }
    std::int32_t RKGetNumItems() const { return static_cast<std::int32_t>(instances.size()); }
    void RKDestroy(); // the list, not what stands in it; nothing when it belongs to a set

    bool belongsToSet = false;

private:
    std::vector<RKModelPropertyInstance*> instances;
    std::size_t next = ~std::size_t{0}; // before the first RKBeginIteration there is none
};
