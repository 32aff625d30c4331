/*
 * Brings the program up and down. `StartModules` fills the class table, adds the script bindings,
 * hands the module table to `RKModule` and then initializes the modules in two passes, with a
 * check of the event handlers between them. A standard exception from this last part is printed
 * and leads to `StopModules`, which also ends a normal run.
 */
#include "app/Modules.h"

#include "ai/AIClasses.h"
#include "app/AppClasses.h"
#include "app/InputModule.h"
#include "app/SystemModule.h"
#include "app/VeldanModule.h"
#include "bindings/AllBindings.h"
#include "bridge/BridgeClasses.h"
#include "effects/EffectClasses.h"
#include "framework/FrameworkClasses.h"
#include "framework/actions/RKActionModule.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/ObjectsModule.h"
#include "framework/properties/ModelPropertyModule.h"
#include "framework/texts/LocalizationModule.h"
#include "match/MatchClasses.h"
#include "models/ModelsModule.h"
#include "movies/MovieClasses.h"
#include "movies/MovieModule.h"
#include "network/NetworkClasses.h"
#include "network/NetworkModule.h"
#include "screens/InterfaceModule.h"
#include "screens/ScreenClasses.h"
#include "script/RKPythonModule.h"
#include "script/ScriptHostClasses.h"
#include "ships/ShipClasses.h"
#include "ships/properties/PropertyClasses.h"
#include "sound/SoundClasses.h"
#include "sound/SoundModule.h"
#include "ui/RKUIModule.h"
#include "ui/UIClasses.h"
#include "widgets/WidgetClasses.h"
#include "world/WorldClasses.h"
#include "world/WorldModule.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>

// The array is filled on the first call, which runs each `Get` in it. It points to the modules and
// does not own them.
std::span<RKModule* const> AllModules()
{
    // clang-format off
    static RKModule* const modules[] = {
        &LocalizationModule::Get(),
        &EventModule::Get(),
        &RKActionModule::Get(),
        &RKPythonModule::Get(),
        &SystemModule::Get(),
        &MovieModule::Get(),
        &NetworkModule::Get(),
        &ModelsModule::Get(),
        &InputModule::Get(),
        &ObjectsModule::Get(),
        &SoundModule::Get(),
        &RKUIModule::Get(),
        &WorldModule::Get(),
        &g_kVeldanModule,
        &g_kInterfaceModule,
        &ModelPropertyModule::Get(),
    };
    // clang-format on
    return modules;
}

// `all_of` stops at the first list that `Add` rejects, so after a false result the table is only
// partly filled.
bool EnterAllClasses()
{
    // Starting from an empty table keeps a second call from clashing with the entries of the
    // first.
    ClassTable::Clear();
    // clang-format off
    const std::span<const ClassRecord* const> lists[] = {
        FrameworkClasses(),
        ScriptHostClasses(),
        SoundClasses(),
        NetworkClasses(),
        UIClasses(),
        MovieClasses(),
        WorldClasses(),
        EffectClasses(),
        PropertyClasses(),
        ShipClasses(),
        AIClasses(),
        WidgetClasses(),
        ScreenClasses(),
        BridgeClasses(),
        MatchClasses(),
        AppClasses(),
    };
    // clang-format on
    return std::ranges::all_of(lists, ClassTable::Add);
}

bool StartModules()
{
    // No module has started yet, so there is nothing to stop, unlike after an exception below.
    if (!EnterAllClasses())
        return false;
    AddAllBindings();
    RKModule::SetTable(AllModules());
    try {
        RKModule::InitializeAll();
        // Placed between the passes, when every module has had its `Initialize`, and inside the
        // try, so that an exception from it ends the start like one from a module.
        g_kEventManager.GetHandlers().CheckUses();
        RKModule::PostInitializeAll();
        return true;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
    }
    // Reached only after an exception, when some modules may not have been initialized yet.
    StopModules();
    return false;
}

void StopModules()
{
    // All modules are purged before the first one is terminated, so none has to let go of its
    // objects after another is gone.
    RKModule::FlushAndPurgeAll();
    RKModule::TerminateAll();
}
