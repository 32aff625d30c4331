#include "app/AppClasses.h"

#include "app/ChangeRenderedSetAction.h"
#include "app/Episode.h"
#include "app/GraphicsMenuInfo.h"
#include "app/LoadPartAction.h"
#include "app/Mission.h"
#include "app/SetFloatVarEvent.h"
#include "app/VarManagerClass.h"
#include "app/VeldanApp.h"
#include "app/VeldanModule.h"

std::span<const ClassRecord* const> AppClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &ChangeRenderedSetAction::ms_RTTI,
        &ScriptObject::ms_RTTI,
        &Game::ms_RTTI,
        &Episode::ms_RTTI,
        &Mission::ms_RTTI,
        &LoadEpisodeAction::ms_RTTI,
        &LoadMissionAction::ms_RTTI,
        &GraphicsMenuInfo::ms_RTTI,
        &GraphicsModeInfo::ms_RTTI,
        &SetFloatVarEvent::ms_RTTI,
        &VarManagerClass::ms_RTTI,
        &VeldanApp::ms_RTTI,
        &VeldanModule::ms_RTTI,
    };
    return classes;
}
