#pragma once

#include "framework/actions/RKAction.h"
#include "framework/actions/RKConditionHandler.h"
#include "framework/actions/TruthTable.h"

// Waits until all its conditions are true, or until a table says that they stand as they should. Without conditions it
// is over at once.
class RKConditionAction : public RKAction, public RKConditionHandler {
    RK_CLASS(RKConditionAction, RKAction, CT_RK_CONDITION_ACTION, Creatable{}, SecondBase<RKConditionHandler>{})
    using RKAction::RKAction;

    void Play() override;
    void ConditionChanged(RKCondition* condition) override;

    // The combinations that end it answer 1. They are asked for now: when the number of conditions has changed, the
    // action waits until this is called again.
    void SetEvaluationFunction(const TruthTable::Question& ask);

    void Fields(Record& record) override;

private:
    bool IsFulfilled() const;

    bool isWaiting = false;
    TruthTable table;
};
