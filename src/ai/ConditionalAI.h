#pragma once

#include "ai/DecoratorAI.h"
#include "framework/actions/RKConditionHandler.h"
#include "framework/actions/TruthTable.h"

// Lets conditions decide whether its contained AI runs. A script function maps the states of the conditions to a
// status: US_ACTIVE runs the contained AI, and any other status is reported as this node's own.
//
// The function is called for every combination once, when it is set, so set it after the last `AddCondition`. With a
// different number of conditions the status is US_INVALID. The conditions are activated and deactivated together with
// this node. The contained AI stays active when the conditions turn against it.
class ConditionalAI final : public DecoratorAI, public RKConditionHandler {
public:
    static constexpr NiRTTI ms_RTTI{"ConditionalAI", &ArtificialIntelligence::ms_RTTI, &RKConditionHandler::ms_RTTI,
                                    &ClassRecordParts::ToSecondBase<ConditionalAI, RKConditionHandler>};
    const NiRTTI& GetRTTI() const override { return ms_RTTI; }
    using DecoratorAI::DecoratorAI;
    AIType GetAIType() const override { return AIType::CONDITIONAL; }

    static constexpr std::size_t MAX_CONDITIONS = 20; // each further one doubles the time to fill the table

    // The function takes a 0 or 1 for each condition. Where it fails, the status is US_INVALID and no error is printed.
    void SetEvaluationFunction(const ScriptRef& function);

    // A condition script with a method `RegisterExternalFunctions` is called with this node.
    void AddCondition(RKCondition* condition) override;
    void RemoveCondition(RKCondition* condition) override;
    void ConditionChanged(RKCondition*) override { Evaluate(); }

    // Several conditions can share one name. A description is {"CodeID": the condition's object ID, "FunctionName": the
    // method of its script}, and it is dropped with its condition.
    void RegisterExternalFunction(const std::string& function, ScriptRef description) override;
    bool CallExternalFunction(const std::string& function, const ScriptRef& argument) override;

    UpdateStatus Update(double deadline) override;
    bool IsDormant() const override;

private:
    struct ConditionFunction {
        std::string name;
        ScriptRef description;
    };

    void SetActive() override;
    void SetInactive() override;
    void GotFocus() override;
    void LostFocus() override;
    void Fields(Record& record) override;

    void Evaluate();
    bool CallConditionFunction(const ScriptRef& description, const ScriptRef& argument);
    void LogConditions() const;
    template <class Visit> void ForEachCondition(Visit visit) const;

    UpdateStatus evaluation = US_INVALID;
    TruthTable table;
    std::vector<ConditionFunction> conditionFunctions; // in the order of their registration
};
