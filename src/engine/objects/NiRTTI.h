#pragma once

// What a class is called and what it derives from. The record of a class is constant and valid before main.
struct NiRTTI {
    const char* name;
    const NiRTTI* base = nullptr; // null for a root

    // A base beside the first one, which lies elsewhere in the object, and the way there.
    const NiRTTI* secondBase = nullptr;
    void* (*toSecondBase)(void* object) = nullptr;

    constexpr bool IsKindOf(const NiRTTI& other) const
    {
        for (const NiRTTI* type = this; type; type = type->base)
            if (type == &other || (type->secondBase && type->secondBase->IsKindOf(other)))
                return true;
        return false;
    }

    // The part of an object of this class that is a `wanted`; null when it is none.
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

// The first line in the body of a class below NiObject. A class without it answers its base's record.
#define NI_CLASS(Self, Base)                                                                                           \
public:                                                                                                                \
    static constexpr NiRTTI ms_RTTI{#Self, &Base::ms_RTTI};                                                            \
    const NiRTTI& GetRTTI() const override { return ms_RTTI; }
