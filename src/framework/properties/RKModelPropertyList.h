#pragma once

#include "engine/objects/LivingAddresses.h"
#include "framework/properties/RKModelPropertyInstance.h"

#include <vector>

// A selection of a set's instances, for scripts to iterate. A set keeps one for each hardpoint; those that it returns
// from queries belong to the caller.
class RKModelPropertyList {
public:
    static constexpr NiRTTI ms_RTTI{"RKModelPropertyList"};

    RKModelPropertyList();
    ~RKModelPropertyList();
    RKModelPropertyList(const RKModelPropertyList&) = delete;

    void Add(RKModelPropertyInstance& instance) { instances.push_back(&instance); }

    void RKBeginIteration() { next = 0; }
    // Null once its set is gone.
    RKModelPropertyInstance* RKGetNext() { return RKDoneIterating() ? nullptr : instances[next++].Get(); }
    bool RKDoneIterating() const { return next >= instances.size(); }
    std::int32_t RKGetNumItems() const { return static_cast<std::int32_t>(instances.size()); }
    void RKDestroy(); // destroys the list, not its items; no effect if a set owns it

    bool IsOwned() const { return belongsToSet; }
    bool belongsToSet = false;

private:
    std::vector<LivingRef<RKModelPropertyInstance>> instances;
    std::size_t next = ~std::size_t{0}; // before the first RKBeginIteration there is none
};
