#include "bindings/framework/FrameworkScripts.h"

#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/ProgramConstants.h"
#include "framework/objects/ClassTypes.h"
#include "platform/KeyCodes.h"
#include "script/ScriptClasses.h"

namespace Bindings {

extern const ScriptClass niPoint3Script, rkPoint3Script, stringScript;

static constexpr const ScriptClass* frameworkTables[] = {
    &niPoint3Script,
    &rkPoint3Script,
    &stringScript,
};

#define NAMED(name, number) {#name, name},
static constexpr std::pair<const char*, std::int32_t> frameworkNumbers[] = {
    SCRIPT_CLASS_TYPES(NAMED) EVENT_TYPES(NAMED) CHARACTER_CODES(NAMED) KEY_CODES(NAMED) PROGRAM_CONSTANTS(NAMED)};
static constexpr std::pair<const char*, double> frameworkReals[] = {PROGRAM_REALS(NAMED)};
#undef NAMED

} // namespace Bindings

void AddFrameworkScripts()
{
    ScriptClasses::AddTables(Bindings::frameworkTables);
    ScriptClasses::AddConstants(Bindings::frameworkNumbers);
    ScriptClasses::AddConstants(Bindings::frameworkReals);
}
