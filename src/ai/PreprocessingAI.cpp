/*
 * Puts a script step in front of the contained AI and lets the step's last status decide what
 * happens. Update asks Preprocess, which runs the step if it is due, and then either runs the
 * contained AI or translates the status. `lastStatus` carries the decision from one step to the
 * next, and IsDormant reads it as well. Optimize can replace the whole node with a built-in one.
 */
#include "ai/PreprocessingAI.h"

#include "ai/AIKinds.h"
#include "framework/objects/Record.h"

void PreprocessingAI::SetPreprocessingMethod(ScriptRef instance, const char* method)
{
    const AICallScope call;
    methodName = method;
    // RunScriptStep makes this name only when it is empty, so a leftover would keep calling the
    // old method.
    internedMethodName.reset();
    script.SetInstance(instance);
    // The script can already use its node when CodeAISet is called.
    PyEmbed_SetAttr(instance.Get(), "pCodeAI", CreateScriptObject());
    PyEmbed_CallMethodIfPresent(instance.Get(), "CodeAISet");
}

// If the result is another node, this one has been destroyed and the caller must go on with the
// result.
ArtificialIntelligence* PreprocessingAI::Optimize()
{
    const ScriptRef instance = script.GetInstance();
    std::string className;
    PyEmbed_GetStringAttr(PyEmbed_GetAttr(instance.Get(), "__class__").Get(), "__name__", className);
    const AIKind* const kind = AIKinds::FindReplacement(className);
    if (!kind || IsDestroyed())
        return this;

    const AICallScope call;
    auto* const builtIn = static_cast<PreprocessingAI*>(kind->create(GetObject(), GetName()));
    // The contained AI has to move out before Destroy.
    builtIn->SetContainedAI(GetContainedAI());
    builtIn->CopyInterruptable(*this);
    builtIn->ReadSettings(instance);
    Destroy();
    return builtIn;
}

PreprocessingAI::UpdateStatus PreprocessingAI::Update(double deadline)
{
    const AILogScope log("PreprocessingAI(%s)::Update", GetLogName());
    const PreprocessStatus status = Preprocess(deadline);
    // An active contained AI that may not be interrupted runs on even after PS_SKIP_DORMANT or
    // PS_DONE.
    if (status == PS_NORMAL || IsContainedAIHoldingOn())
        return RunContainedAI(deadline);
    switch (status) {
    case PS_SKIP_ACTIVE: return US_ACTIVE;
    case PS_SKIP_DORMANT: return US_DORMANT;
    default: return US_DONE;
    }
}

PreprocessingAI::PreprocessStatus PreprocessingAI::Preprocess(double deadline)
{
    // BeginStep comes first, so a ForceUpdate is used up even if there is no script or method to
    // call.
    if (BeginStep() && script.GetInstance() && methodName)
        RunScriptStep(deadline);
    script.LogStatusInfo();
    return lastStatus;
}

void PreprocessingAI::RunScriptStep(double deadline)
{
    if (!internedMethodName)
        internedMethodName.emplace(*methodName);
    const ScriptName method = *internedMethodName; // a copy, because the script may set another method
    // If the call gives no status, the previous one stands; a PlainAI would be done instead.
    if (const auto status = PyEmbed_CallMethod<PreprocessStatus>(script.GetInstance().Get(), method, deadline))
        lastStatus = *status;
    if (!script.Has(ScriptMethods::GET_NEXT_UPDATE_TIME))
        return;
    // One failure drops the method for good. The time then stays at the present moment, which
    // makes the step due in every later update.
    const std::optional<float> time = script.AskNextUpdateTime();
    if (!time)
        script.Drop(ScriptMethods::GET_NEXT_UPDATE_TIME);
    nextUpdateTime = time.value_or(gameClock.gameTime);
}

void PreprocessingAI::Reset()
{
    // The pause and the last status survive a reset, so the step does not run any earlier.
    script.Call(ScriptMethods::RESET);
    DecoratorAI::Reset();
}

bool PreprocessingAI::IsDormant() const
{
    const bool isSleeping = lastStatus == PS_SKIP_DORMANT && !isUpdateForced;
    const AILogScope log("PreprocessingAI(%s)::IsDormant (%s)", GetLogName(), isSleeping ? "true" : "maybe");
    // A forced status outranks everything else. A pending ForceUpdate makes a sleeping node look
    // awake, so that a priority list updates it and the step can run.
    if (forcedDormantStatus != FDS_NORMAL)
        return forcedDormantStatus == FDS_TRUE;
    if (isSleeping)
        return !(IsActive() && contained && !contained->IsInterruptable());
    return contained && contained->IsDormant();
}

bool PreprocessingAI::CallExternalFunction(const std::string& function, const ScriptRef& argument)
{
    const OptionalText method = FindExternalMethod(function);
    // A missing method or script counts as success.
    return !method || !script.GetInstance() || PyEmbed_CallMethod(script.GetInstance().Get(), *method, argument);
}

void PreprocessingAI::SetActive()
{
    const AILogScope log("PreprocessingAI(%s)::SetActive", GetLogName());
    DecoratorAI::SetActive();
    script.Call(ScriptMethods::ACTIVATE);
    // The script's Activate has run in between and may have deactivated this node.
    if (contained && IsActive())
        contained->Activate();
}

void PreprocessingAI::SetInactive()
{
    const AILogScope log("PreprocessingAI(%s)::SetInactive", GetLogName());
    DecoratorAI::SetInactive();
    script.Call(ScriptMethods::DEACTIVATE);
    // The first update after the next activation runs the step, whatever pause was left.
    nextUpdateTime = 0;
    if (contained)
        contained->Deactivate();
}

void PreprocessingAI::GotFocus()
{
    const AILogScope log("PreprocessingAI(%s)::GotFocus", GetLogName());
    DecoratorAI::GotFocus();
    nextUpdateTime = 0;
    script.Call(ScriptMethods::GOT_FOCUS);
}

void PreprocessingAI::LostFocus()
{
    const AILogScope log("PreprocessingAI(%s)::LostFocus", GetLogName());
    // The contained AI loses the focus before the node around it does.
    if (contained)
        contained->TakeFocus();
    DecoratorAI::LostFocus();
    script.Call(ScriptMethods::LOST_FOCUS);
}

void PreprocessingAI::Fields(Record& record)
{
    DecoratorAI::Fields(record);
    script.Fields(record);
    record.TextOrNull(methodName);
    record.Values(nextUpdateTime, isUpdateForced, forcedDormantStatus, lastStatus);
}
