#pragma once

#include "framework/actions/RKAction.h"
#include "framework/actions/RKConditionHandler.h"
#include "framework/actions/TruthTable.h"

// Waits until all its conditions are true, or until a truth table accepts their combination. Without conditions it ends
// at once.
class RKConditionAction : public RKAction, public RKConditionHandler {
    RK_CLASS(RKConditionAction, RKAction, CT_RK_CONDITION_ACTION, Creatable{}, SecondBase<RKConditionHandler>{})
    using RKAction::RKAction;

    void Play() override;
    void ConditionChanged(RKCondition* condition) override;

    // The function returns 1 for combinations that end the action. It is tabulated now: if the number of conditions
    // changes, the action waits until this is called again. Add the conditions first: without any, it has no effect.
    void SetEvaluationFunction(const TruthTable::Question& ask);

    void Fields(Record& record) override;

private:
    bool IsFulfilled() const;

    bool isWaiting = false;
    TruthTable table;
};
