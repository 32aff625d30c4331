/*
 * Describes the action classes to scripts through one constant table per class, where an entry
 * pairs a C++ function with the name a script calls it by. Values after the name are defaults for
 * the last parameters of that function. Nothing happens until AddActionBindings runs; it hands the
 * tables to AddClass and then links the shared action manager as a global. The manager's table
 * works on that same global object, so its entries need no manager argument.
 */
#include "framework/actions/RKActionManager.h"
#include "framework/actions/RKAnimAction.h"
#include "framework/actions/RKAnimPosition.h"
#include "framework/actions/RKSequence.h"
#include "framework/actions/RKSoundAction.h"
#include "framework/actions/RKTimedAction.h"
#include "framework/texts/RKString.h"
#include "models/animation/RKAnimNode.h"
#include "script/binding/Bindings.h"
#include "script/callbacks/RKScriptAction.h"

namespace Bindings {

// The unary plus turns a captureless lambda into a plain function pointer, which lets it stand as
// a template argument beside the member pointers. CreateNull gives a script a null that still has
// the type RKAction*, for calls that want an action but may get none. Restart without an argument
// starts from 0.0.
constexpr ScriptFunction actionFunctions[] = {
    function<+[] { return static_cast<RKAction*>(nullptr); }>("CreateNull"),
    method<&RKAction::IsPlaying>("IsPlaying"),
    method<&RKAction::Play>("Play"),
    method<&RKAction::Restart>("Restart", 0.0f),
    method<&RKAction::Skip>("Skip"),
    method<&RKAction::Abort>("Abort"),
    method<&RKAction::Completed>("Completed"),
    method<&RKAction::AddCompletedEvent>("AddCompletedEvent"),
    method<&RKAction::IsPartOfSequence>("IsPartOfSequence"),
    method<&RKAction::GetSequence>("GetSequence"),
    method<&RKAction::IsSkippable>("IsSkippable"),
    method<&RKAction::SetSkippable>("SetSkippable"),
    method<&RKAction::IsUseRealTime>("IsUseRealTime"),
    method<&RKAction::SetUseRealTime>("SetUseRealTime"),
    method<&RKAction::IsGlobalAbortSurvivor>("IsGlobalAbortSurvivor"),
    method<&RKAction::SetSurviveGlobalAbort>("SetSurviveGlobalAbort"),
    // For an editor that there is not: no action has anything to describe or to set.
    method<+[](RKAction&, RKString*, RKString*) {}>("ConstructDescription"),
    method<+[](RKAction&, const char*) { return 0; }>("SetupEditControls"),
    method<+[](RKAction&, const char*) { return 0; }>("ExtractControlValues"),
};

// These are free functions, not methods: each goes straight to g_kRKActionManager. The group may
// be left out of RegisterAction and KillActions, and the manager then receives a null group.
constexpr ScriptFunction actionManagerFunctions[] = {
    function<+[] { g_kRKActionManager.SkipEvents(); }>("SkipEvents"),
    function<+[](RKAction* action, const char* group) { g_kRKActionManager.RegisterAction(action, group); }>(
        "RegisterAction", nullptr),
    function<+[](const char* group) { g_kRKActionManager.KillActions(group); }>("KillActions", nullptr),
};

// Defaults fill from the right: AddAction called with one action passes null for its second
// argument and 0.0 for its third, while AppendAction has a default for its last argument alone.
// Create returns a bare new sequence, and nothing here keeps a pointer to it.
constexpr ScriptFunction sequenceFunctions[] = {
    function<+[] { return new RKSequence; }>("Create"),
    method<&RKSequence::AddAction>("AddAction", nullptr, 0.0f),
    method<&RKSequence::AppendAction>("AppendAction", 0.0f),
    method<&RKSequence::Play>("Play"),
    method<&RKSequence::Skip>("Skip"),
    method<&RKSequence::GetNumActions>("GetNumActions"),
    method<&RKSequence::GetAction>("GetAction"),
};

// There is no Create entry, so this table offers only the duration of an action that was made
// elsewhere.
constexpr ScriptFunction timedActionFunctions[] = {
    method<&RKTimedAction::GetDuration>("GetDuration"),
    method<&RKTimedAction::SetDuration>("SetDuration"),
};

// Creation goes through the static RKScriptAction::Create and not through a new in a lambda, as it
// does for sequences, sounds and animations.
constexpr ScriptFunction scriptActionFunctions[] = {
    function<&RKScriptAction::Create>("Create"),
    method<&RKScriptAction::Play>("Play"),
};

constexpr ScriptFunction soundActionFunctions[] = {
    function<+[](const char* name, std::int32_t flags, const char* region, float volume) {
        // Only the name is required. A call with a name and nothing more passes RKSAF_DEFAULTS, a
        // null region and volume 1.0; to set the volume, a script must also give the flags and the
        // region before it.
        return new RKSoundAction(name, flags, region, volume);
    }>("Create", RKSAF_DEFAULTS, nullptr, 1.0f),
    method<&RKSoundAction::Play>("Play"),
    method<&RKSoundAction::Restart>("Restart", 0.0f),
    method<&RKSoundAction::Completed>("Completed"),
    method<&RKSoundAction::Skip>("Skip"),
    method<&RKSoundAction::SetPriority>("SetPriority"),
    method<+[](RKSoundAction& action, NiNode* node) { action.SetNode(node); }>("SetNode"),
};

// A constructor has no address to bind, so a lambda wraps the new.
constexpr ScriptFunction animActionFunctions[] = {
    function<+[](RKAnimNode* node, const char* name, bool isExclusive, bool isLooping, bool useDefault, bool blend) {
        // Node and name are required. The four defaults line up with the last four parameters:
        // exclusive true, looping true, useDefault false, blend true. Adding a parameter in the
        // middle shifts that match, so the defaults have to be changed with it.
        return new RKAnimAction(node, name, isExclusive, isLooping, useDefault, blend);
    }>("Create", true, true, false, true),
    method<&RKAnimAction::Play>("Play"),
    method<&RKAnimAction::Restart>("Restart", 0.0f),
    method<&RKAnimAction::Completed>("Completed"),
    method<&RKAnimAction::Skip>("Skip"),
};

// Both arguments of Create are required, as no defaults follow the name.
constexpr ScriptFunction animPositionFunctions[] = {
    function<+[](RKAnimNode* node, const char* name) { return new RKAnimPosition(node, name); }>("Create"),
    method<&RKAnimPosition::Play>("Play"),
};

// Each class is registered with its own table; a table that is not named here stays unknown to
// scripts.
void AddActionBindings()
{
    AddClass(scriptClass<RKAction>(actionFunctions));
    AddClass(scriptClass<RKActionManager>(actionManagerFunctions, SINGLETON));
    AddClass(scriptClass<RKSequence>(sequenceFunctions));
    AddClass(scriptClass<RKTimedAction>(timedActionFunctions));
    AddClass(scriptClass<RKScriptAction>(scriptActionFunctions));
    AddClass(scriptClass<RKSoundAction>(soundActionFunctions));
    AddClass(scriptClass<RKAnimAction>(animActionFunctions));
    AddClass(scriptClass<RKAnimPosition>(animPositionFunctions));
    // Scripts reach the manager by the same name as C++ does, and the link is read-only.
    AddLinkedGlobals({
        linkedReadOnly(g_kRKActionManager, "g_kRKActionManager"),
    });
}

} // namespace Bindings
