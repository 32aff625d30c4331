#pragma once

#include "framework/properties/RKModelPropertyList.h"

#include <memory>

// All properties of one model, by hardpoint. Hardpoint names are case-sensitive, property names are not: a second
// property of the same name at a hardpoint replaces the first.
class RKModelPropertySet : public RKObject {
    RK_CLASS(RKModelPropertySet, RKObject, 1538, Creatable{})

    explicit RKModelPropertySet(std::int32_t id = 0) : RKObject(id) {}
    static RKModelPropertySet* Create() { return new RKModelPropertySet; }

    bool AddToSet(const char* hardpoint, RKModelProperty* property);   // keeps a copy
    RKModelPropertyList* GetPropertyList(const char* hardpoint) const; // null when there is no such hardpoint
    // In the order in which hardpoints and properties came.
    std::unique_ptr<RKModelPropertyList> GetPropertiesByType(std::int32_t type) const;
    bool Contains(const RKModelProperty* property) const; // whether an instance uses that very object

    void Fields(Record& record) override;

private:
    struct Hardpoint {
        std::optional<std::string> name;
        std::vector<std::unique_ptr<RKModelPropertyInstance>> instances;
        std::unique_ptr<RKModelPropertyList> list; // the same for scripts

        RKModelPropertyInstance& Add(std::unique_ptr<RKModelPropertyInstance> instance);
    };
    std::vector<Hardpoint> hardpoints;
};
