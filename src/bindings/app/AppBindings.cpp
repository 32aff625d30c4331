/*
 * Registers what scripts see of the application: two linked globals, then a table of script
 * classes. AddAppScripts needs only the addresses of those classes, so their function tables stay
 * in the files that define them.
 */
#include "bindings/app/AppBindings.h"

#include "app/campaign/VarManagerClass.h"
#include "app/VeldanModule.h"
#include "script/binding/LinkedGlobals.h"
#include "script/binding/ScriptClasses.h"

namespace Bindings {

// A const object at namespace scope has internal linkage by default, so each definition must say
// extern as well or these names will not link.
extern const ScriptClass varManagerScript, setFloatVarEventScript;
extern const ScriptClass applicationScript, gameModuleScript;
extern const ScriptClass scriptObjectScript, gameScript, episodeScript, missionScript;
extern const ScriptClass changeRenderedSetScript, loadEpisodeScript, loadMissionScript;
extern const ScriptClass graphicsModeScript, graphicsMenuScript, deviceScript;

static constexpr const ScriptClass* appTables[] = {
    &varManagerScript,
    &setFloatVarEventScript,
    &applicationScript,
    &gameModuleScript,
    &scriptObjectScript,
    &gameScript,
    &episodeScript,
    &missionScript,
    &changeRenderedSetScript,
    &loadEpisodeScript,
    &loadMissionScript,
    &graphicsModeScript,
    &graphicsMenuScript,
    &deviceScript,
};

} // namespace Bindings

void AddAppScripts()
{
    static const LinkedGlobal globals[] = {
        linkedReadOnly(g_kVeldanModule, "g_kVeldanModule"),
        linkedReadOnly(g_kVarManager, "g_kVarManager"),
    };
    AddLinkedGlobals(globals);
    ScriptClasses::AddTables(Bindings::appTables);
}
