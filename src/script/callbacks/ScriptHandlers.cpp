/*
 * Runs event handlers that are known only by name, through two functions that stay in the
 * framework's hook, `scriptHandlerCalls`, until it is emptied again.
 */
#include "script/callbacks/ScriptHandlers.h"

#include "framework/events/RKEvent.h"
#include "framework/events/RKHandler.h"
#include "script/PyEmbed.h"

namespace {

struct PreparedName {
    ScriptName module, function;
};

} // namespace

// Without a point the function stands in `__main__`, and a method has no module at all.
static const PreparedName& Prepare(const ScriptHandlerName& name)
{
    // The split is made at the first call and kept in the name, so later events reuse it. The last
    // point decides: `a.b.F` gives module `a.b` and function `F`.
    if (!name.prepared) {
        const std::size_t point = name.text.rfind('.');
        if (point == std::string::npos)
            name.prepared = new PreparedName{"__main__", name.text};
        else
            name.prepared = new PreparedName{name.text.substr(0, point), name.text.substr(point + 1)};
    }
    return *static_cast<const PreparedName*>(name.prepared);
}

static void CallScriptFunction(const ScriptHandlerName& name, RKObject* receiver, RKEvent& event)
{
    const PreparedName& prepared = Prepare(name);
    PyEmbed_CallFunction(prepared.module, prepared.function, receiver, &event);
}

static void CallScriptMethod(const ScriptHandlerName& name, RKObject& receiver, RKEvent& event)
{
    // This reference is held until the method returns, so the object outlives the call even if the
    // handler drops the script's own references.
    const ScriptRef object = ScriptRef::Take(receiver.GetPythonObject());
    if (object && !object.IsNone())
        PyEmbed_CallMethod(object.Get(), Prepare(name).function, &event);
}

void ConnectScriptHandlers() { scriptHandlerCalls = {CallScriptFunction, CallScriptMethod}; }
void DisconnectScriptHandlers() { scriptHandlerCalls = {}; }
