#pragma once

// What a class is called and what it derives from. The record of a class is constant and valid before main.
struct NiRTTI {
    const char* name;
    const NiRTTI* base; // null for a root

    constexpr bool IsKindOf(const NiRTTI& other) const
    {
        for (const NiRTTI* type = this; type; type = type->base)
            if (type == &other)
                return true;
        return false;
    }
};

// The first line in the body of a class below NiObject. A class without it answers its base's record.
#define NI_CLASS(Self, Base)                                                                                           \
public:                                                                                                                \
    static constexpr NiRTTI ms_RTTI{#Self, &Base::ms_RTTI};                                                            \
    const NiRTTI& GetRTTI() const override { return ms_RTTI; }
