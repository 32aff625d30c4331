/*
 * Links a handler to the conditions it watches and packs their states into bits. One list holds
 * the conditions that count for the combination, the other every link that must be cut before the
 * handler dies.
 */
#include "framework/actions/RKConditionHandler.h"

#include "framework/objects/Record.h"

#include <utility>

RKConditionHandler::~RKConditionHandler() { LetGo(); }

void RKConditionHandler::LetGo()
{
    conditions.clear();
    // The list is emptied first, because RemoveHandler erases from it and would upset a loop over
    // it.
    for (RKCondition* condition : std::exchange(subscriptions, {}))
        if (condition)
            condition->RemoveHandler(this);
}

void RKConditionHandler::AddCondition(RKCondition* condition)
{
    if (!condition)
        return;
    conditions.emplace_back(condition);
    condition->AddHandler(this);
}

void RKConditionHandler::RemoveCondition(RKCondition* condition)
{
    if (condition && std::erase(conditions, ObjRef<RKCondition>(condition)) > 0)
        condition->RemoveHandler(this);
}

std::uint32_t RKConditionHandler::GetCombination() const
{
    std::uint32_t combination = 0, bit = 1;
    for (const RKCondition* condition : conditions) {
        // With the first and third of three true the result is 1 + 4 = 5. A lost condition reads
        // as false but keeps its bit.
        if (condition && condition->GetStatus())
            combination |= bit;
        bit <<= 1;
    }
    return combination;
}

void RKConditionHandler::Fields(Record& record)
{
    if (record.IsLoading())
        LetGo();
    record.List(
        conditions,
        [&](ObjRef<RKCondition>& condition) {
            // Has to be asked before Ref resolves the reference.
            const bool comesBack = record.IsFixingUp() && condition.IsStored();
            record.Ref(condition);
            if (comesBack && condition)
                condition->AddHandler(this);
        },
        4);
    if (record.IsFixingUp())
        std::erase_if(conditions, [](const ObjRef<RKCondition>& condition) { return !condition; });
}
