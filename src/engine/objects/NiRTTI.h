#pragma once

// Run-time type information: a class's name and base. The record is constant-initialised, so it is valid before main.
struct NiRTTI {
    const char* name;
    const NiRTTI* base = nullptr; // null for a root

    // A second base class, which lies at an offset in the object, and the cast to it.
    const NiRTTI* secondBase = nullptr;
    void* (*toSecondBase)(void* object) = nullptr;

    constexpr bool IsKindOf(const NiRTTI& other) const
    {
        for (const NiRTTI* type = this; type; type = type->base)
            if (type == &other || (type->secondBase && type->secondBase->IsKindOf(other)))
                return true;
        return false;
    }

    // Casts an object of this class to its base `wanted`; null if that is not a base.
    void* CastTo(const NiRTTI& wanted, void* object) const
    {
        for (const NiRTTI* type = this; type; type = type->base) {
            if (type == &wanted)
                return object;
            if (type->secondBase && type->secondBase->IsKindOf(wanted))
                return type->secondBase->CastTo(wanted, type->toSecondBase(object));
        }
        return nullptr;
    }
};

// The first line in the body of a class derived from NiObject. A class without it reports its base's type.
#define NI_CLASS(Self, Base)                                                                                           \
public:                                                                                                                \
    static constexpr NiRTTI ms_RTTI{#Self, &Base::ms_RTTI};                                                            \
    const NiRTTI& GetRTTI() const override { return ms_RTTI; }
