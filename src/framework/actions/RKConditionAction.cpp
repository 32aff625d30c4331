/*
 * Play and each later change of a condition ask the same question, and a yes completes the action;
 * changes before Play are ignored.
 */
#include "framework/actions/RKConditionAction.h"

#include "framework/objects/Record.h"

#include <algorithm>

void RKConditionAction::Play()
{
    isWaiting = true;
    ConditionChanged(nullptr);
}

void RKConditionAction::ConditionChanged(RKCondition*)
{
    if (isWaiting && IsFulfilled())
        Completed();
}

void RKConditionAction::SetEvaluationFunction(const TruthTable::Question& ask)
{
    const ObjRef<RKConditionAction> self = this;
    TruthTable asked;
    asked.Fill(GetConditions().size(), ask);
    if (self) // scripts may have ended it
        table = std::move(asked);
}

bool RKConditionAction::IsFulfilled() const
{
    const Conditions& watched = GetConditions();
    // With two conditions of which only the second is true, this looks up combination 2.
    if (!table.IsEmpty())
        return table.Find(watched.size(), GetCombination()) == 1;
    // A condition that is gone counts as false, so the action keeps waiting.
    return std::all_of(watched.begin(), watched.end(), [](const RKCondition* c) { return c && c->GetStatus(); });
}

void RKConditionAction::Fields(Record& record)
{
    RKAction::Fields(record);
    RKConditionHandler::Fields(record);
    record.Values(isWaiting);
    table.Fields(record);
}
