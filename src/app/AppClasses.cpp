#include "app/AppClasses.h"

#include "app/GraphicsMenuInfo.h"
#include "app/SetFloatVarEvent.h"
#include "app/VarManagerClass.h"
#include "app/VeldanApp.h"
#include "app/VeldanModule.h"

std::span<const ClassRecord* const> AppClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &GraphicsMenuInfo::ms_RTTI,
        &GraphicsModeInfo::ms_RTTI,
        &SetFloatVarEvent::ms_RTTI,
        &VarManagerClass::ms_RTTI,
        &VeldanApp::ms_RTTI,
        &VeldanModule::ms_RTTI,
    };
    return classes;
}
