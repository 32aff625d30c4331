/*
 * Stores a set's name or a script module's name and looks up the set only in Play, so it need not
 * exist when the action is created. If none is found, the rendered set stays and the action still
 * completes, so that a sequence can go on.
 */
#include "app/campaign/ChangeRenderedSetAction.h"

#include "framework/RKProfilingInfo.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "world/sets/SetManager.h"

ChangeRenderedSetAction* ChangeRenderedSetAction::Create(const char* module)
{
    auto* action = new ChangeRenderedSetAction;
    action->module = module;
    return action;
}

ChangeRenderedSetAction* ChangeRenderedSetAction::CreateFromSet(const SetClass* set)
{
    auto* action = new ChangeRenderedSetAction;
    action->setName = set ? set->GetName() : nullptr;
    return action;
}

void ChangeRenderedSetAction::Play()
{
    // The script or the change of set may delete this action; self is then null and no member may
    // be touched.
    const ObjRef<RKAction> self = this;
    const std::int32_t timing = RKProfilingInfo::StartTiming("ChangeRenderedSetAction::Play()");
    const SetClass* set = setName ? g_kSetManager.GetSet(*setName) : nullptr;
    if (!set && module)
        set = PyEmbed_CallFunction<SetClass*>(*module, "GetSet").value_or(nullptr);
    if (set)
        g_kSetManager.MakeRenderedSet(set->GetName());
    RKProfilingInfo::StopTiming(timing);
    if (!self)
        return;
    RKAction::Play();
    Completed();
}

void ChangeRenderedSetAction::Fields(Record& record)
{
    RKAction::Fields(record);
    record.TextOrNull(setName);
    record.TextOrNull(module);
}
