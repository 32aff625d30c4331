/*
 * Opens fuzzy logic and the torpedo queries to scripts. The tables pair script names with C++
 * functions, and `AddAIAssistBindings` enters them: one as the class FuzzyLogic, the other as free
 * functions. Small adapters stand between where a C++ signature does not suit a script.
 */
#include "ai/AIScriptAssist.h"
#include "ai/FuzzyLogic.h"
#include "script/PyEmbed.h"
#include "script/binding/Bindings.h"
#include "script/binding/ScriptFunction.h"
#include "world/objects/PhysicsObjectClass.h"
#include "world/sets/SetClass.h"

namespace Bindings {

// Hands a rule's three parts back through the receivers. If there is no rule at `index`, it
// returns false before any of them is set.
static bool GetFuzzyRule(const FuzzyLogic& logic, Receiver<std::int32_t> inputSet, Receiver<std::int32_t> outputSet,
                         Receiver<float> confidence, std::int32_t index)
{
    const FuzzyLogic::Rule* const rule = logic.GetRule(index);
    if (!rule)
        return false;
    inputSet = rule->inputSet;
    outputSet = rule->outputSet;
    confidence = rule->confidence;
    return true;
}

// A constant of its own because it is used twice: as an entry in the class table, and as the
// target of the raw form below.
constexpr ScriptFunction breakIntoSets = function<&FuzzyLogic::BreakIntoSets>("BreakIntoSets");

constexpr ScriptFunction fuzzyLogicFunctions[] = {
    create<FuzzyLogic>(),
    saved<&FuzzyLogic::GetState, &FuzzyLogic::CreateFromState>(),
    method<&FuzzyLogic::SetMaxRules>("SetMaxRules"),
    method<&FuzzyLogic::GetMaxRules>("GetMaxRules"),
    method<&FuzzyLogic::AddRule>("AddRule", 1.0),
    method<&GetFuzzyRule>("GetRule"),
    method<&FuzzyLogic::RemoveRule>("RemoveRule"),
    method<&FuzzyLogic::SetRuleConfidence>("SetRuleConfidence"),
    method<&FuzzyLogic::SetPercentageInSet>("SetPercentageInSet"),
    method<&FuzzyLogic::GetResultBySet>("GetResultBySet"),
    breakIntoSets,
};

// The raw form of FuzzyLogic_BreakIntoSets: an ignored first argument, then a tuple of the value and the boundaries.
static PyObject* BreakIntoSetsOfTuple(ScriptRef /*ignored*/, PyObject* arguments)
{
    // The macros below do not check the type, so anything but a tuple must be turned away first.
    // `PyErr_Format` sets the exception and returns null, which passes the error on.
    if (!PyTuple_Check(arguments))
        return PyErr_Format(PyExc_TypeError, "BreakIntoSets requires a tuple of arguments");
    // The span points straight at the tuple's items without copying them or taking references, so
    // the tuple must stay alive during the call.
    return CallScriptLine("BreakIntoSets", breakIntoSets,
                          {PySequence_Fast_ITEMS(arguments), static_cast<std::size_t>(PyTuple_GET_SIZE(arguments))},
                          true);
}

// Takes object and set by reference and turns the IDs found into a Python list.
static ScriptRef ListIncomingTorpedoes(const ObjectClass& object, const SetClass& set, float horizon,
                                       std::int32_t launcherID, bool onlyFromLauncher)
{
    return PyEmbed_MakeList(
        AIScriptAssist::GetIncomingTorpIDsInSet(object, set, horizon, launcherID, onlyFromLauncher));
}

constexpr ScriptFunction assistFunctions[] = {
    function<&BreakIntoSetsOfTuple>("BreakIntoSets"),
    function<&AIScriptAssist::TorpIsIncoming>("AIScriptAssist_TorpIsIncoming"),
    function<&ListIncomingTorpedoes>("AIScriptAssist_GetIncomingTorpIDsInSet"),
};

void AddAIAssistBindings()
{
    AddClass(scriptClass<FuzzyLogic>(fuzzyLogicFunctions, DIES_WITH_SHADOW));
    AddFunctions(assistFunctions);
}

} // namespace Bindings
