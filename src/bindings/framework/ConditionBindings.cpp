#include "framework/actions/ConditionEventCreator.h"
#include "framework/actions/RKConditionAction.h"
#include "script/callbacks/ScriptQuestion.h"
#include "script/binding/ScriptTable.h"

namespace Bindings {

static constexpr ScriptFunction conditionFunctions[] = {
    method<&RKCondition::GetStatus>("GetStatus"),
    method<&RKCondition::SetStatus>("SetStatus"),
    method<&RKCondition::IsActive>("IsActive"),
    method<&RKCondition::SetActive>("SetActive"),
    method<&RKCondition::SetInactive>("SetInactive"),
    method<&RKCondition::AddHandler>("AddHandler"),
    method<&RKCondition::RemoveHandler>("RemoveHandler"),
};
extern constinit const ScriptClass conditionScript = scriptClass<RKCondition>(conditionFunctions);

static constexpr ScriptFunction conditionHandlerFunctions[] = {
    method<&RKConditionHandler::ConditionChanged>("ConditionChanged"),
    method<&RKConditionHandler::AddCondition>("AddCondition"),
    method<&RKConditionHandler::RemoveCondition>("RemoveCondition"),
};
extern constinit const ScriptClass conditionHandlerScript = scriptClass<RKConditionHandler>(conditionHandlerFunctions);

static constexpr ScriptFunction conditionActionFunctions[] = {
    {"RKCA_WAIT", 0}, // what an evaluation function answers
    {"RKCA_COMPLETED", 1},
    function<+[] { return new RKConditionAction; }>("Create"),
    method<&RKConditionAction::Play>("Play"),
    method<+[](RKConditionAction& action, _object* function) {
        action.SetEvaluationFunction(ScriptQuestion(function, 1, 0));
    }>("SetEvaluationFunction"),
};
extern constinit const ScriptClass conditionActionScript = scriptClass<RKConditionAction>(conditionActionFunctions);

static constexpr ScriptFunction eventCreatorFunctions[] = {
    method<&ConditionEventCreator::SetEvent>("SetEvent"),
    method<&ConditionEventCreator::ConditionChanged>("ConditionChanged"),
};
extern constinit const ScriptClass eventCreatorScript = scriptClass<ConditionEventCreator>(eventCreatorFunctions);

} // namespace Bindings
