/*
 * Opens the AI tree to scripts: one table for what all nodes share, one for each concrete kind,
 * and one for condition scripts. `AddAITreeBindings` enters them all and registers how a node is
 * found by its ID. Templates and lambdas adapt members that cannot be bound as they are, and nodes
 * returned from a tree go through `CreateScriptObject`, so a script sees their own class. Calls
 * that reset a node or run its external functions are made inside an `AICallScope`.
 */
#include "ai/BuilderAI.h"
#include "ai/ConditionScript.h"
#include "ai/ConditionalAI.h"
#include "ai/PlainAI.h"
#include "ai/PriorityListAI.h"
#include "ai/RandomAI.h"
#include "ai/SequenceAI.h"
#include "bindings/ai/AINodeClass.h"
#include "platform/files/Path.h"
#include "script/binding/ScriptIDFamily.h"
#include "ships/ShipClass.h"

namespace Bindings {

using AI = ArtificialIntelligence;

// -- What all nodes have ----------------------------------------------------------------------------------------------

template <auto Collect> static std::vector<ScriptRef> ListNodes(AI& root)
{
    // `Collect` is a pointer to a member that fills a vector, so this one body serves both
    // GetAllAIsInTree and GetFocusAIs. The script objects come in the order in which the nodes
    // were collected.
    std::vector<AI*> nodes;
    (root.*Collect)(nodes);
    std::vector<ScriptRef> objects;
    for (AI* node : nodes)
        objects.push_back(node->CreateScriptObject());
    return objects;
}

static void ResetNode(AI& node)
{
    // The scope needs a name: it then lasts until the function returns and so covers the reset. An
    // unnamed one would end at its own semicolon.
    const AICallScope call;
    node.Reset();
}

static bool CallExternalFunction(AI& node, const std::string& name, ScriptRef argument)
{
    // The returned value is computed before the scope ends, so the whole external call lies within
    // it.
    const AICallScope call;
    return node.CallExternalFunction(name, argument);
}

static bool LogAITree(const char* fileName, bool withTimings)
{
    // A name that scripts may not write to is treated like no name: `Open` gets null, and its
    // result is returned. The null test comes first, so `IsWritableByScripts` is not asked about a
    // missing name.
    return AITreeLog::Open(fileName && IsWritableByScripts(fileName) ? fileName : nullptr, withTimings);
}

// Entries made with `function` are called without a node, those made with `method` on one. The
// plus before a lambda turns it into a plain function pointer, which a template argument can
// carry.
constexpr ScriptFunction nodeFunctions[] = {
    {"US_ACTIVE", AI::US_ACTIVE},
    {"US_DONE", AI::US_DONE},
    {"US_DORMANT", AI::US_DORMANT},
    {"US_INVALID", AI::US_INVALID},
    {"US_NUM_STATUSES", AI::US_NUM_STATUSES},
    function<+[](std::int32_t id) { return ScriptObjectOf(AI::GetAIByID(id)); }>("GetAIByID"),
    function<&LogAITree>("LogAITree", false),
    method<&AI::GetID>("GetID"),
    method<&AI::GetName>("GetName"),
    method<&AI::GetObject>("GetObject"),
    method<&AI::GetShip>("GetShip"),
    method<&AI::IsActive>("IsActive"),
    method<&AI::HasFocus>("HasFocus"),
    method<&AI::Pause>("Pause"),
    method<&AI::Unpause>("Unpause"),
    method<&AI::IsPaused>("IsPaused"),
    method<&AI::SetInterruptable>("SetInterruptable"),
    method<&AI::IsInterruptable>("IsInterruptable"),
    method<&ResetNode>("Reset"),
    method<&ListNodes<&AI::GetAllAIsInTree>>("GetAllAIsInTree"),
    method<&ListNodes<&AI::GetFocusAIs>>("GetFocusAIs"),
    method<&AI::RegisterExternalFunction>("RegisterExternalFunction"),
    method<+[](AI& node, const std::string& name, ScriptRef /*ignored*/) { node.UnregisterExternalFunction(name); }>(
        "UnregisterExternalFunction"),
    method<&CallExternalFunction>("CallExternalFunction"),
};

// `getID` and `find` must stay each other's inverse, or a stored ID would lead to another node.
// Pointers arrive here without a type and are cast straight to `AI`, so they must have been made
// from an `AI` pointer. `find` spells out its return type because a lambda that returned `AI*`
// would not convert to a function returning `void*`.
constexpr ScriptIDFamily nodeIDs{
    .root = &AI::ms_RTTI,
    .stateKey = "_AIID_",
    .getID = [](const void* node) { return static_cast<const AI*>(node)->GetID(); },
    .find = [](std::int32_t id) -> void* { return AI::GetAIByID(id); },
};

// -- The kinds --------------------------------------------------------------------------------------------------------
// Scripts do not know ContainerAI and DecoratorAI, so their members are bound through the concrete classes.

template <class Node> static Node* CreateNode(PhysicsObjectClass* owner, const char* name)
{
    // Returns a bare pointer and keeps none here. The type is the concrete class, so a script gets
    // a PlainAI or a SequenceAI and not just a node.
    return new Node(owner, name);
}
// A pointer to an inherited member has the type of the base class, which scripts do not know.
// These wrappers name the concrete `Node` as the receiver instead.
template <class Node> static void RemoveChild(Node& node, AI* child) { node.RemoveAI(child); }
template <class Node> static void SetContainedAI(Node& node, AI* child) { node.SetContainedAI(child); }
template <class Node> static ScriptRef GetContainedAI(const Node& node)
{
    // A decorator without a child gives an empty reference, since `ScriptObjectOf` tests for null
    // before it asks the node.
    return ScriptObjectOf(node.GetContainedAI());
}

constexpr ScriptFunction plainFunctions[] = {
    function<&CreateNode<PlainAI>>("Create"),
    method<&PlainAI::SetScriptModule>("SetScriptModule"),
    method<&PlainAI::SetScriptInstance>("SetScriptInstance"),
    method<+[](const PlainAI& leaf) { return leaf.GetScriptInstance(); }>("GetScriptInstance"),
    method<&PlainAI::StopCallingActivate>("StopCallingActivate"),
};

// A child can be taken out by the node itself or by its priority. The first way needs the wrapper,
// because it is shared with SequenceAI.
constexpr ScriptFunction priorityListFunctions[] = {
    function<&CreateNode<PriorityListAI>>("Create"),
    method<&PriorityListAI::AddAI>("AddAI"),
    method<&RemoveChild<PriorityListAI>>("RemoveAI"),
    method<&PriorityListAI::RemoveAIByPriority>("RemoveAIByPriority"),
};

// Here the second way to remove a child is by index. GetAI passes the child through
// `ScriptObjectOf`, so the script receives it as its own kind and can call that kind's methods.
constexpr ScriptFunction sequenceFunctions[] = {
    {"LOOP_INFINITE", SequenceAI::LOOP_INFINITE},
    function<&CreateNode<SequenceAI>>("Create"),
    method<&SequenceAI::AddAI>("AddAI"),
    method<&RemoveChild<SequenceAI>>("RemoveAI"),
    method<&SequenceAI::RemoveAIByIndex>("RemoveAIByIndex"),
    method<+[](const SequenceAI& sequence, std::int32_t index) { return ScriptObjectOf(sequence.GetChild(index)); }>(
        "GetAI"),
    method<&SequenceAI::SetLoopCount>("SetLoopCount"),
    method<&SequenceAI::GetLoopCount>("GetLoopCount"),
    method<&SequenceAI::SetResetIfInterrupted>("SetResetIfInterrupted"),
    method<&SequenceAI::SetDoubleCheckAllDone>("SetDoubleCheckAllDone"),
    method<&SequenceAI::SetSkipDormant>("SetSkipDormant"),
};

constexpr ScriptFunction randomFunctions[] = {
    function<&CreateNode<RandomAI>>("Create"),
    method<&RandomAI::AddAI>("AddAI"),
};

static PreprocessingAI* CastToPreprocessor(AI* node)
{
    // The type test makes the `static_cast` valid, as the compiler checks nothing here. Null and
    // nodes of other kinds both give null, so a script can use Cast to ask what a node is.
    return node && node->IsAIType(AIType::PREPROCESSING) ? static_cast<PreprocessingAI*>(node) : nullptr;
}

// The enum values are entered under their C++ names, so a value added to PreprocessingAI needs a
// line here before scripts can use it by name.
constexpr ScriptFunction preprocessingFunctions[] = {
    {"PS_NORMAL", PreprocessingAI::PS_NORMAL},
    {"PS_SKIP_ACTIVE", PreprocessingAI::PS_SKIP_ACTIVE},
    {"PS_SKIP_DORMANT", PreprocessingAI::PS_SKIP_DORMANT},
    {"PS_DONE", PreprocessingAI::PS_DONE},
    {"PS_INVALID", PreprocessingAI::PS_INVALID},
    {"PS_NUM_STATUSES", PreprocessingAI::PS_NUM_STATUSES},
    {"FDS_NORMAL", PreprocessingAI::FDS_NORMAL},
    {"FDS_TRUE", PreprocessingAI::FDS_TRUE},
    {"FDS_FALSE", PreprocessingAI::FDS_FALSE},
    function<&CreateNode<PreprocessingAI>>("Create"),
    function<&CastToPreprocessor>("Cast"),
    method<&SetContainedAI<PreprocessingAI>>("SetContainedAI"),
    method<&GetContainedAI<PreprocessingAI>>("GetContainedAI"),
    method<&PreprocessingAI::SetPreprocessingMethod>("SetPreprocessingMethod"),
    method<&PreprocessingAI::GetPreprocessingInstance>("GetPreprocessingInstance"),
    method<&PreprocessingAI::ForceUpdate>("ForceUpdate"),
    method<&PreprocessingAI::ForceDormantStatus>("ForceDormantStatus"),
    method<&PreprocessingAI::ForceStatusChange>("ForceStatusChange"),
};

constexpr ScriptFunction builderFunctions[] = {
    function<+[](PhysicsObjectClass* owner, const char* name, std::string module) {
        // The constructor takes a module as its third argument, so `CreateNode` does not fit. The
        // string arrives by value and is moved on, which saves a copy.
        return new BuilderAI(owner, name, std::move(module));
    }>("Create"),
    method<&BuilderAI::AddAIBlock>("AddAIBlock"),
    method<&BuilderAI::AddDependency>("AddDependency"),
    method<&BuilderAI::AddDependencyObject>("AddDependencyObject"),
};

// Uses the same child wrappers as PreprocessingAI, instantiated for this class.
constexpr ScriptFunction conditionalFunctions[] = {
    function<&CreateNode<ConditionalAI>>("Create"),
    method<&SetContainedAI<ConditionalAI>>("SetContainedAI"),
    method<&GetContainedAI<ConditionalAI>>("GetContainedAI"),
    method<+[](ConditionalAI& node, ScriptRef function) { node.SetEvaluationFunction(function); }>(
        "SetEvaluationFunction"),
};

// Create accepts any number of arguments and passes them on as one tuple. `Release` takes the
// condition out of what `ConditionScript::Create` returns, so the binding receives a plain
// pointer.
constexpr ScriptFunction conditionScriptFunctions[] = {
    function<+[](ScriptRest arguments) { return ConditionScript::Create(arguments.tuple).Release(); }>("Create"),
    method<&ConditionScript::SetActive>("SetActive"),
    method<&ConditionScript::SetInactive>("SetInactive"),
    method<+[](const ConditionScript& condition) { return condition.GetConditionScript(); }>("GetConditionScript"),
};

void AddAITreeBindings()
{
    // One family serves all nodes, because its root is their common base class.
    SetIDFamily(nodeIDs);
    AddClass(aiNodeClass<AI>(nodeFunctions));
    AddClass(aiNodeClass<PlainAI>(plainFunctions));
    AddClass(aiNodeClass<PriorityListAI>(priorityListFunctions));
    AddClass(aiNodeClass<SequenceAI>(sequenceFunctions));
    AddClass(aiNodeClass<RandomAI>(randomFunctions));
    AddClass(aiNodeClass<PreprocessingAI>(preprocessingFunctions));
    AddClass(aiNodeClass<BuilderAI>(builderFunctions));
    AddClass(aiNodeClass<ConditionalAI>(conditionalFunctions));
    // A condition is not a node of the tree, so it uses the ordinary `scriptClass`. The node
    // classes above need `aiNodeClass`, so that deleting one from a script ends in `Destroy`.
    AddClass(scriptClass<ConditionScript>(conditionScriptFunctions));
}

} // namespace Bindings
