#include "app/AppClasses.h"

#include "app/SetFloatVarEvent.h"
#include "app/VarManagerClass.h"

std::span<const ClassRecord* const> AppClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &SetFloatVarEvent::ms_RTTI,
        &VarManagerClass::ms_RTTI,
    };
    return classes;
}
