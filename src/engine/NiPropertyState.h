#pragma once

#include "engine/NiProperty.h"

// What a shape is drawn with: one property of each type, or null where the type's defaults hold. The renderer's current
// state can be changed between two shapes by swapping an entry with a property of one's own.
class NiPropertyState {
public:
    NiPointer<NiProperty>& operator[](int type) { return properties[type]; }
    const NiPointer<NiProperty>& operator[](int type) const { return properties[type]; }

    void Set(NiProperty* property) { properties[property->GetType()] = property; }

    // The property in force, or one with the default values: `state.Get<NiFogProperty>().GetFog()`.
    template <class T>
    const T& Get() const
    {
        const NiProperty* property = properties[T::TYPE];
        return property ? static_cast<const T&>(*property) : T::Default();
    }

private:
    NiPointer<NiProperty> properties[NiProperty::TYPES];
};
