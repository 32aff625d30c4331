#pragma once

#include "engine/scene/NiProperty.h"

// The render state of a shape: one property of each type, or null for the defaults. The renderer's current state can be
// changed between two shapes by swapping in another property.
class NiPropertyState {
public:
    NiPointer<NiProperty>& operator[](int type) { return properties[type]; }
    const NiPointer<NiProperty>& operator[](int type) const { return properties[type]; }

    void Set(NiProperty* property) { properties[property->GetType()] = property; }

    // Null where the defaults of that type hold.
    template <class T> const T* Get() const { return static_cast<const T*>(properties[T::TYPE].Get()); }

private:
    NiPointer<NiProperty> properties[NiProperty::TYPES];
};
