#pragma once

#include "framework/objects/ObjRef.h"
#include "framework/properties/RKModelProperty.h"
#include "framework/texts/OptionalText.h"

// A property as used on one model. It holds the template that it came from and a private copy of it, so changing the
// template later does not change the ship.
class RKModelPropertyInstance {
public:
    static constexpr NiRTTI ms_RTTI{"RKModelPropertyInstance"};

    RKModelPropertyInstance(RKModelProperty& original, const char* hardpoint_);
    RKModelPropertyInstance(); // for a load
    ~RKModelPropertyInstance();
    RKModelPropertyInstance(const RKModelPropertyInstance&) = delete;

    RKModelProperty* GetOriginalTemplate() const { return original; }
    RKModelProperty* GetProperty() const { return property; }
    const char* GetHardpointName() const { return hardpoint.Get(); }

    void UseOriginalTemplate();
    void SetTemplate(RKModelProperty& template_); // and uses a copy of it

    // Whether all that the record names can be made again.
    bool CanBeSaved() const;
    void Fields(Record& record);

private:
    static void Replace(ObjRef<RKModelProperty>& place, RKModelProperty* property_);

    ObjRef<RKModelProperty> original, property;
    OptionalText hardpoint;
};
