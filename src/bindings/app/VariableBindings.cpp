#include "app/campaign/SetFloatVarEvent.h"
#include "app/campaign/VarManagerClass.h"
#include "framework/EventTypes.h"
#include "script/binding/ScriptTable.h"

namespace Bindings {

static constexpr ScriptFunction varManagerFunctions[] = {
    method<&VarManagerClass::GetFloatVariable>("GetFloatVariable"),
    method<&VarManagerClass::SetFloatVariable>("SetFloatVariable"),
    method<&VarManagerClass::GetStringVariable>("GetStringVariable"),
    method<&VarManagerClass::SetStringVariable>("SetStringVariable"),
    method<&VarManagerClass::DeleteAllVariables>("DeleteAllVariables"),
    method<+[](VarManagerClass&, const char*) {}>("DeleteAllScopedVariables"), // older scripts call it; it deletes nothing
    method<+[](VarManagerClass&, std::int32_t n) { return ET_FIRST_EPISODE_SCRIPT_EVENT + n; }>("MakeEpisodeEventType"),
};
extern constinit const ScriptClass varManagerScript = scriptClass<VarManagerClass>(varManagerFunctions);

static constexpr ScriptFunction setFloatVarEventFunctions[] = {
    function<+[] { return new SetFloatVarEvent; }>("Create"),
    method<&SetFloatVarEvent::GetScope>("GetScope"),
    method<&SetFloatVarEvent::SetScope>("SetScope"),
    method<&SetFloatVarEvent::GetName>("GetName"),
    method<&SetFloatVarEvent::SetName>("SetName"),
    method<&SetFloatVarEvent::GetValue>("GetValue"),
    method<&SetFloatVarEvent::SetValue>("SetValue"),
};
extern constinit const ScriptClass setFloatVarEventScript = scriptClass<SetFloatVarEvent>(setFloatVarEventFunctions);

} // namespace Bindings
