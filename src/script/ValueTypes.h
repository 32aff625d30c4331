/*
 * Gives each plain value type a static NiRTTI by specializing ScriptTypeOf, so that tables can
 * name the type and use the record's address as its key. An entry with a base has to stand below
 * that base's entry, because it takes the address of the other's record.
 */
#pragma once

#include "script/ScriptTable.h"

// What scripts call the plain values of the lower rooms, which carry no record of their own.

struct NiPoint2;
struct NiPoint3;
struct NiMatrix3;
struct NiColor;
struct NiColorA;
struct NiFrustum;
struct RKPoint3;
struct RKMatrix3;
struct RKColorA;
class RKString;

// A static constexpr member is implicitly inline, so all files that include this share one record
// per type and one address.
#define SCRIPT_VALUE(Type, name, base)                                                                                 \
    template <> struct ScriptTypeOf<Type> {                                                                            \
        static constexpr NiRTTI type{name, base};                                                                      \
    };

SCRIPT_VALUE(NiPoint2, "NiPoint2", nullptr)
SCRIPT_VALUE(NiPoint3, "NiPoint3", nullptr)
SCRIPT_VALUE(NiMatrix3, "NiMatrix3", nullptr)
SCRIPT_VALUE(NiColor, "NiColor", nullptr)
SCRIPT_VALUE(NiColorA, "NiColorA", nullptr)
SCRIPT_VALUE(NiFrustum, "NiFrustum", nullptr)
SCRIPT_VALUE(RKPoint3, "RKPoint3", &ScriptTypeOf<NiPoint3>::type)
SCRIPT_VALUE(RKMatrix3, "RKMatrix3", &ScriptTypeOf<NiMatrix3>::type)
SCRIPT_VALUE(RKColorA, "RKColorA", &ScriptTypeOf<NiColorA>::type)
SCRIPT_VALUE(RKString, "RKString", nullptr)
SCRIPT_VALUE(Cell<std::int16_t>, "__int16", nullptr)

#undef SCRIPT_VALUE
