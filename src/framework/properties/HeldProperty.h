#pragma once

#include "framework/objects/ObjRef.h"
#include "framework/properties/RKModelProperty.h"

// A counted reference that keeps a property alive, whatever scripts do with their own references to it. Property sets,
// ships and subsystems use it.
class HeldProperty {
public:
    HeldProperty() = default;
    ~HeldProperty() { Reset(nullptr); }
    HeldProperty(const HeldProperty&) = delete;
    HeldProperty& operator=(const HeldProperty&) = delete;

    RKModelProperty* Get() const { return property; }
    void Reset(RKModelProperty* newProperty);

    // Saves only the ID (0 for none), for a property that something else saves. The fix-up waits until it is loaded.
    void IDField(Record& record);
    // Saves the property's whole record, or its ID if the stream has that record already. There must be a property.
    void WholeField(Record& record);

private:
    ObjRef<RKModelProperty> property;
};
