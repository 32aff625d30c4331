/*
 * Runs or holds back a contained AI according to a status that is looked up from the states of its
 * conditions. Setting the evaluation function stores its answers in a table, and the function
 * itself is not kept. From then on, adding, removing or changing a condition only repeats the
 * lookup, and updates and dormancy checks read the stored result. Conditions can also register
 * script methods under a name, and calls to that name reach them through the condition's ID.
 */
#include "ai/ConditionalAI.h"

#include "ai/ConditionScript.h"
#include "ai/ScriptDictionary.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed_State.h"
#include "script/callbacks/ScriptQuestion.h"

#include <algorithm>
#include <cstdio>

constexpr char CONDITION_ID_KEY[] = "CodeID";

static const char* GetStatusName(ArtificialIntelligence::UpdateStatus status)
{
    switch (status) {
    case ArtificialIntelligence::US_ACTIVE: return "Active";
    case ArtificialIntelligence::US_DONE: return "Done";
    case ArtificialIntelligence::US_DORMANT: return "Dormant";
    default: return "Invalid";
    }
}

// Empty for a built-in condition.
static ScriptRef GetScriptOf(RKCondition* condition)
{
    const ConditionScript* const scripted = Cast<ConditionScript>(condition);
    return scripted ? scripted->GetConditionScript() : ScriptRef();
}

// Walks by index, because the visited scripts can add and remove conditions.
template <class Visit> void ConditionalAI::ForEachCondition(Visit visit) const
{
    for (std::size_t i = 0; i < GetConditions().size(); ++i)
        if (RKCondition* const condition = GetConditions()[i])
            visit(*condition);
}

// -- Conditions -------------------------------------------------------------------------------------------------------

void ConditionalAI::SetEvaluationFunction(const ScriptRef& function)
{
    const AICallScope call;
    const std::size_t count = GetConditions().size();
    TruthTable filled;
    // Three conditions take 2 * 2 * 2 = 8 combinations, and the limit of 20 already takes
    // 1,048,576. Above the limit the empty table still replaces the old one, so no outdated
    // answers remain.
    if (count <= MAX_CONDITIONS)
        filled.Fill(count, ScriptQuestion(function.Get(), US_INVALID, US_INVALID));
    else
        std::fprintf(stderr, "The conditional AI %s has %zu conditions, but at most %zu can be evaluated.\n",
                     GetLogName(), count, MAX_CONDITIONS);
    // The table is filled aside and moved in when complete. If a condition changes while the
    // function is being called, the lookup still sees the whole old table.
    table = std::move(filled);
    Evaluate();
}

void ConditionalAI::Evaluate()
{
    // The number of conditions is part of the lookup, so a table filled for 3 conditions has no
    // answer for 4. The status then stays US_INVALID until the count matches again or the function
    // is set anew.
    evaluation = static_cast<UpdateStatus>(table.Find(GetConditions().size(), GetCombination()).value_or(US_INVALID));
}

void ConditionalAI::AddCondition(RKCondition* condition)
{
    const AICallScope call;
    RKConditionHandler::AddCondition(condition);
    // Comes before the script call, so that the status already takes the new condition into
    // account when the script sees this node.
    Evaluate();
    if (const ScriptRef instance = GetScriptOf(condition))
        PyEmbed_CallMethodIfPresent(instance.Get(), "RegisterExternalFunctions", CreateScriptObject());
}

void ConditionalAI::RemoveCondition(RKCondition* condition)
{
    if (!condition)
        return;
    const AICallScope call;
    const std::vector<ConditionFunction> previous = conditionFunctions; // defers the finalizers to the end of this call
    // The ID must be read before the base class lets go of the condition, which may delete it.
    std::erase_if(conditionFunctions, [id = condition->GetObjID()](const ConditionFunction& function) {
        return ScriptDictionary::GetInteger(function.description, CONDITION_ID_KEY) == id;
    });
    RKConditionHandler::RemoveCondition(condition);
    Evaluate();
}

// -- External functions -----------------------------------------------------------------------------------------------

void ConditionalAI::RegisterExternalFunction(const std::string& function, ScriptRef description)
{
    conditionFunctions.push_back({function, std::move(description)});
}

bool ConditionalAI::CallExternalFunction(const std::string& function, const ScriptRef& argument)
{
    const AICallScope call;
    bool succeeded = true;
    // The called script can register or remove functions and so move the elements, hence the index
    // and the copied description. A failure does not stop the loop: if the second of three
    // functions fails, the third is still called and the result is false. A name that nobody
    // registered gives true.
    for (std::size_t i = 0; i < conditionFunctions.size(); ++i)
        if (conditionFunctions[i].name == function)
            succeeded &= CallConditionFunction(ScriptRef(conditionFunctions[i].description), argument);
    return succeeded;
}

bool ConditionalAI::CallConditionFunction(const ScriptRef& description, const ScriptRef& argument)
{
    const std::optional<std::int32_t> conditionID = ScriptDictionary::GetInteger(description, CONDITION_ID_KEY);
    const OptionalText method = ScriptDictionary::GetText(description, "FunctionName");
    if (!conditionID || !method)
        return false;
    // The ID is searched among the present conditions, so a description whose condition is no
    // longer here makes the call fail.
    const auto condition = std::ranges::find(GetConditions(), *conditionID, &ObjRef<RKCondition>::GetID);
    return condition != GetConditions().end() && PyEmbed_CallMethod(GetScriptOf(*condition).Get(), *method, argument);
}

// -- Running ----------------------------------------------------------------------------------------------------------

ConditionalAI::UpdateStatus ConditionalAI::Update(double deadline)
{
    const AILogScope log("ConditionalAI(%s)::Update, condition %s", GetLogName(), GetStatusName(evaluation));
    if (AITreeLog::IsOpen())
        LogConditions();
    // A contained AI that is holding on runs on after the conditions have turned against it. With
    // an evaluation of US_DORMANT, this node then reports the result of the contained AI and not
    // US_DORMANT.
    return evaluation == US_ACTIVE || IsContainedAIHoldingOn() ? RunContainedAI(deadline) : evaluation;
}

void ConditionalAI::LogConditions() const
{
    ForEachCondition([](RKCondition& condition) {
        const ScriptRef instance = GetScriptOf(&condition);
        if (PyEmbed_HasAttr(instance.Get(), ScriptMethods::GetName(ScriptMethods::GET_STATUS_INFO)))
            ScriptMethods::LogStatusInfo(instance);
    });
}

bool ConditionalAI::IsDormant() const
{
    const AILogScope log("ConditionalAI(%s)::IsDormant, (%s)", GetLogName(),
                         evaluation == US_DORMANT ? "true" : "false");
    // Matches `Update`, which would still run the contained AI in this case. Otherwise US_ACTIVE
    // leaves the answer to the contained AI, while US_DONE and US_INVALID count as not dormant.
    if (IsActive() && IsContainedAIHoldingOn())
        return false;
    return evaluation == US_DORMANT || (evaluation == US_ACTIVE && contained && contained->IsDormant());
}

// A condition counts as active from its creation, but its script starts to watch only when `SetActive` is called.
void ConditionalAI::SetActive()
{
    const AILogScope log("ConditionalAI(%s)::SetActive", GetLogName());
    DecoratorAI::SetActive();
    if (contained && evaluation == US_ACTIVE)
        contained->Activate();
    ForEachCondition([](RKCondition& condition) { condition.SetActive(); });
}

void ConditionalAI::SetInactive()
{
    const AILogScope log("ConditionalAI(%s)::SetInactive", GetLogName());
    DecoratorAI::SetInactive();
    // Does not depend on the evaluation, because the contained AI may have stayed active after the
    // status changed.
    if (contained)
        contained->Deactivate();
    ForEachCondition([](RKCondition& condition) { condition.SetInactive(); });
}

void ConditionalAI::GotFocus()
{
    const AILogScope log("ConditionalAI(%s)::GotFocus", GetLogName());
    DecoratorAI::GotFocus();
}

void ConditionalAI::LostFocus()
{
    const AILogScope log("ConditionalAI(%s)::LostFocus", GetLogName());
    DecoratorAI::LostFocus();
    if (contained)
        contained->TakeFocus();
}

void ConditionalAI::Fields(Record& record)
{
    DecoratorAI::Fields(record);
    RKConditionHandler::Fields(record);
    record.Values(evaluation);
    table.Fields(record);
    record.List(conditionFunctions, [&](ConditionFunction& function) {
        record.Text(function.name);
        PyEmbed_Field(record, function.description);
    });
}
