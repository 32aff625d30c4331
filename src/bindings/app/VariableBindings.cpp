/*
 * Publishes the campaign variable store, and an event holding a scope, a name and a float value,
 * to the script layer. Two constant tables pair script names with functions, and
 * AddVariableBindings registers both and adds the manager as a read-only global. The event's table
 * has a Create entry; the manager's has none.
 */
#include "app/campaign/SetFloatVarEvent.h"
#include "app/campaign/VarManagerClass.h"
#include "framework/EventTypes.h"
#include "script/binding/Bindings.h"

namespace Bindings {

constexpr ScriptFunction varManagerFunctions[] = {
    method<&VarManagerClass::GetFloatVariable>("GetFloatVariable"),
    method<&VarManagerClass::SetFloatVariable>("SetFloatVariable"),
    method<&VarManagerClass::GetStringVariable>("GetStringVariable"),
    method<&VarManagerClass::SetStringVariable>("SetStringVariable"),
    method<&VarManagerClass::DeleteAllVariables>("DeleteAllVariables"),
    // Older scripts call it; it deletes nothing.
    method<+[](VarManagerClass&, const char*) {}>("DeleteAllScopedVariables"),
    method<+[](VarManagerClass&, std::int32_t n) {
        // The manager is not consulted: n = 0 gives the base event type and n = 3 the one three
        // above it. The cast makes the addition unsigned, so n is meant to count up from zero.
        return ET_FIRST_MISSION_SCRIPT_EVENT + static_cast<std::uint32_t>(n);
    }>("MakeEpisodeEventType"),
};

constexpr ScriptFunction setFloatVarEventFunctions[] = {
    function<+[] { return new SetFloatVarEvent; }>("Create"),
    method<&SetFloatVarEvent::GetScope>("GetScope"),
    method<&SetFloatVarEvent::SetScope>("SetScope"),
    method<&SetFloatVarEvent::GetName>("GetName"),
    method<&SetFloatVarEvent::SetName>("SetName"),
    method<&SetFloatVarEvent::GetValue>("GetValue"),
    method<&SetFloatVarEvent::SetValue>("SetValue"),
};

void AddVariableBindings()
{
    AddClass(scriptClass<VarManagerClass>(varManagerFunctions));
    AddClass(scriptClass<SetFloatVarEvent>(setFloatVarEventFunctions));
    AddLinkedGlobals({
        linkedReadOnly(g_kVarManager, "g_kVarManager"),
    });
}

} // namespace Bindings
