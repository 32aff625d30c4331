#include "framework/FrameworkClasses.h"

#include "framework/objects/RKAttrObject.h"

std::span<const ClassRecord* const> FrameworkClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &RKObject::ms_RTTI,
        &RKAttrObject::ms_RTTI,
        &RKTemplatedAttrObject::ms_RTTI,
    };
    return classes;
}
