/*
 * Describes conditions, their handlers and the actions that wait on them to scripts, in one table
 * per class. AddConditionBindings registers the four tables. A script can give a condition action
 * its own evaluation function, whose answers are the two RKCA numbers in that action's table.
 */
#include "framework/actions/ConditionEventCreator.h"
#include "framework/actions/RKConditionAction.h"
#include "script/binding/Bindings.h"
#include "script/callbacks/ScriptQuestion.h"

namespace Bindings {

constexpr ScriptFunction conditionFunctions[] = {
    method<&RKCondition::GetStatus>("GetStatus"),         method<&RKCondition::SetStatus>("SetStatus"),
    method<&RKCondition::IsActive>("IsActive"),           method<&RKCondition::SetActive>("SetActive"),
    method<&RKCondition::SetInactive>("SetInactive"),     method<&RKCondition::AddHandler>("AddHandler"),
    method<&RKCondition::RemoveHandler>("RemoveHandler"),
};

constexpr ScriptFunction conditionHandlerFunctions[] = {
    method<&RKConditionHandler::ConditionChanged>("ConditionChanged"),
    method<&RKConditionHandler::AddCondition>("AddCondition"),
    method<&RKConditionHandler::RemoveCondition>("RemoveCondition"),
};

// Plain name and number pairs may stand in the same table as functions, so the two results become
// known together with the class that uses them.
constexpr ScriptFunction conditionActionFunctions[] = {
    {"RKCA_WAIT", 0}, // results of an evaluation function
    {"RKCA_COMPLETED", 1},
    function<+[] { return new RKConditionAction; }>("Create"),
    method<&RKConditionAction::Play>("Play"),
    method<+[](RKConditionAction& action, _object* function) {
        // The script passes a bare Python object; it is wrapped in a ScriptQuestion here because
        // the action takes that and not the object itself.
        action.SetEvaluationFunction(ScriptQuestion(function, 1, 0));
    }>("SetEvaluationFunction"),
};

constexpr ScriptFunction eventCreatorFunctions[] = {
    method<&ConditionEventCreator::SetEvent>("SetEvent"),
    method<&ConditionEventCreator::ConditionChanged>("ConditionChanged"),
};

// No global is linked here, unlike for the actions: conditions have no manager in these tables.
void AddConditionBindings()
{
    AddClass(scriptClass<RKCondition>(conditionFunctions));
    AddClass(scriptClass<RKConditionHandler>(conditionHandlerFunctions));
    AddClass(scriptClass<RKConditionAction>(conditionActionFunctions));
    AddClass(scriptClass<ConditionEventCreator>(eventCreatorFunctions));
}

} // namespace Bindings
