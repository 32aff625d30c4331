#include "app/AppClasses.h"

#include "app/SetFloatVarEvent.h"
#include "app/VarManagerClass.h"
#include "app/VeldanApp.h"
#include "app/VeldanModule.h"

std::span<const ClassRecord* const> AppClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &SetFloatVarEvent::ms_RTTI,
        &VarManagerClass::ms_RTTI,
        &VeldanApp::ms_RTTI,
        &VeldanModule::ms_RTTI,
    };
    return classes;
}
