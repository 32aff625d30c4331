#pragma once

#include "framework/actions/RKAction.h"
#include "framework/texts/OptionalText.h"
#include "script/ScriptRef.h"
#include "script/binding/ScriptTable.h"

#include <string>

// Calls a script function with the action and further arguments. The action completes when the function returns 0 or
// None, or fails. With any other result it stays open until the script ends it, so a sequence waits for whatever the
// function has started:
//
//   def WaitForDocking(pAction, sStation):
//       g_waiting.append(pAction.GetObjID())       # later: App.RKAction_Completed(...)
//       return 1
//
// If there is no such function it never ends.
class RKScriptAction : public RKAction {
    RK_CLASS(RKScriptAction, RKAction, CT_RK_SCRIPT_ACTION, Creatable{})
    explicit RKScriptAction(std::int32_t id = 0) : RKAction(id) {}
    // The arguments are a tuple; empty: none.
    RKScriptAction(std::string module_, std::string function_, ScriptRef arguments_ = {});
    // For scripts: module, function, and what the function gets besides the action. Module names may have slashes. Null
    // when the first two are no texts, which is reported.
    static RKScriptAction* Create(ScriptRest given);

    void Play() override;

    bool HasArguments(const _object* tuple) const { return arguments.Get() == tuple; }
    std::string GetFunctionName() const { return module.value_or("?") + "." + function.value_or("?"); }

    void Fields(Record& record) override;

protected:
    OptionalText module, function;

private:
    ScriptRef arguments; // a tuple, or none
};
