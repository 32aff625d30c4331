#pragma once

#include "framework/properties/HeldProperty.h"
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

    RKModelProperty* GetOriginalTemplate() const { return original.Get(); }
    RKModelProperty* GetProperty() const { return property.Get(); }
    const char* GetHardpointName() const { return hardpoint.Get(); }

    void UseOriginalTemplate();
    void SetTemplate(RKModelProperty& template_); // and uses a copy of it

    // Whether all that the record names can be made again.
    bool CanBeSaved() const;
    void Fields(Record& record);

    bool IsOwned() const { return belongsToSet; }
    bool belongsToSet = false;

private:
    HeldProperty original, property;
    OptionalText hardpoint;
};
