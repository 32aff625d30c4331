/*
 * Lists the class records of the application folder, which `EnterAllClasses` adds to the class
 * table together with those of the other folders. The array is static, so the returned span stays
 * valid.
 */
#include "app/AppClasses.h"

#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/campaign/ChangeRenderedSetAction.h"
#include "app/campaign/Episode.h"
#include "app/campaign/LoadScriptObjectAction.h"
#include "app/campaign/Mission.h"
#include "app/campaign/SetFloatVarEvent.h"
#include "app/campaign/VarManagerClass.h"
#include "app/settings/GraphicsMenuInfo.h"

// Nothing collects the records automatically: a new class has to be added here by hand.
std::span<const ClassRecord* const> AppClasses()
{
    // clang-format off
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
    // clang-format on
    return classes;
}
