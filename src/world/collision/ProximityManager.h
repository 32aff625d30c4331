#pragma once

#include "world/objects/ObjectClass.h"

#include <memory>
#include <vector>

// Knows which objects of a set touch and which are near a point.
class ProximityManager {
public:
    static constexpr ClassRecord ms_RTTI{{"ProximityManager", nullptr}};

    // The manager of a set; null where sets cannot have one.
    static std::unique_ptr<ProximityManager> Create(SetClass& set);
    virtual ~ProximityManager() = default;

    virtual void AddObject(ObjectClass& object) = 0;
    virtual void RemoveObject(ObjectClass& object) = 0;
    virtual void Update() = 0; // once in each update of the set, behind all objects

    // Replaces what stood in `found`; by rising ID.
    virtual void GetNearObjects(const NiPoint3& place, float radius, std::vector<ObjectClass*>& found) const = 0;
};
