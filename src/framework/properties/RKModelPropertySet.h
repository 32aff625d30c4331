#pragma once

#include "framework/properties/RKModelPropertyList.h"

#include <memory>

// All that one model carries, by hardpoint. The names of hardpoints are told apart letter for letter, those of
// properties are not: a second property of a name at a hardpoint takes the place of the first.
class RKModelPropertySet : public RKObject {
    RK_CLASS(RKModelPropertySet, RKObject, CT_RKMODELPROPERTYSET, Creatable{})

    explicit RKModelPropertySet(std::int32_t id = 0) : RKObject(id) {}
    static RKModelPropertySet* Create() { return new RKModelPropertySet; }

    bool AddToSet(const char* hardpoint, RKModelProperty* property);   // keeps a copy
    RKModelPropertyList* GetPropertyList(const char* hardpoint) const; // null when there is no such hardpoint
    // In the order in which hardpoints and properties came.
    std::unique_ptr<RKModelPropertyList> GetPropertiesByType(std::int32_t type) const;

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
