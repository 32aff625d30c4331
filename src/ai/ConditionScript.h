#pragma once

#include "ai/ScriptMethods.h"
#include "framework/actions/RKCondition.h"

// A condition whose logic is a script object. The script gets the condition as its first constructor argument and calls
// `SetStatus` on it. It may have `Activate` and `Deactivate`, between which it should watch the game, and the methods
// that ConditionalAI looks for.
class ConditionScript : public RKCondition {
    RK_CLASS(ConditionScript, RKCondition, CT_CONDITION_SCRIPT, Creatable{})
    using RKCondition::RKCondition;

    // `arguments` is a tuple of a module name, a class name and the further arguments of that class. Returns the script
    // object of a new condition, which is a built-in one if the class has such an equivalent. On failure the result is
    // empty and a script error is pending.
    static ScriptRef Create(_object* arguments);

    void SetInstance(ScriptRef instance) { script.SetInstance(std::move(instance)); }
    const ScriptRef& GetConditionScript() const { return script.GetInstance(); }

    void SetActive() override;
    void SetInactive() override;

    void Fields(Record& record) override;

private:
    void CallScript(ScriptMethods::Method method);

    ScriptMethods script;
};
