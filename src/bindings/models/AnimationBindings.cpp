/*
 * Lets scripts drive animation nodes and the animation manager. Script calls on a node carry
 * callback arguments that the C++ methods have no use for, so thin wrappers accept them, drop them
 * and forward the rest. AddAnimationBindings registers the classes, with the manager as a
 * singleton that scripts also reach through a read-only global.
 */
#include "models/animation/RKAnimNode.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "script/binding/Bindings.h"

namespace Bindings {

// The program hands scripts no such function: where one is asked for, only None fits. Actions tell scripts of an end.
struct AnimationCallback {
    static constexpr NiRTTI ms_RTTI{"RKAnimCallback"};
};

// START is a pointer to the member to run, so one body serves three script methods that differ
// only in the member called. The last two parameters are unnamed and unused, and the member's
// fourth argument is value-initialised. SetExclusiveAnimation("walk", 0.5, 1) thus becomes
// node.SetExclusiveAnimation("walk", 0.5f, true, {}).
template <auto START>
static void StartBlend(RKAnimNode& node, const char* animation, float start, bool isLooping, AnimationCallback*,
                       _object*)
{
    (node.*START)(animation, start, isLooping, {});
}

// The two null defaults stand for the callback and the object, so scripts may leave both off.
// UseAnimation also ignores its second float, but that one has no default and must still be passed
// to keep the argument positions right.
constexpr ScriptFunction animNodeFunctions[] = {
    method<+[](RKAnimNode& node, const char* animation, bool isExclusive, float start, float, AnimationCallback*,
               _object*) { node.UseAnimation(animation, isExclusive, start, {}); }>("UseAnimation", nullptr, nullptr),
    method<&StartBlend<&RKAnimNode::SetExclusiveAnimation>>("SetExclusiveAnimation", nullptr, nullptr),
    method<&StartBlend<&RKAnimNode::SetNonExclusiveAnimation>>("SetNonExclusiveAnimation", nullptr, nullptr),
    method<&StartBlend<&RKAnimNode::SetExclusiveAnimationUseDefault>>("SetExclusiveAnimationUseDefault", nullptr,
                                                                      nullptr),
    method<&RKAnimNode::StopNonExclusiveAnimation>("StopNonExclusiveAnimation"),
    method<&RKAnimNode::Stop>("Stop"),
    method<&RKAnimNode::Copy>("Copy"),
    method<&RKAnimNode::IsAnimate>("IsAnimate"),
    method<&RKAnimNode::UseAnimationPosition>("UseAnimationPosition"),
    method<&RKAnimNode::SetRootNode>("SetRootNode"),
    method<&RKAnimNode::GetRootNode>("GetRootNode"),
    method<&RKAnimNode::FindNode>("FindNode"),
    method<&RKAnimNode::SetBlendTime>("SetBlendTime"),
    method<&RKAnimNode::GetBlendTime>("GetBlendTime"),
};

using Animations = RKAnimationManagerClass;
constexpr ScriptFunction animationManagerFunctions[] = {
    {"SAT_NORMAL", SAT_NORMAL},
    {"SAT_SPECIAL", SAT_SPECIAL},
    {"SAT_MOVES_PELVIS", SAT_MOVES_PELVIS},
    method<&Animations::LoadAnimation>("LoadAnimation"),
    method<&Animations::MapDefaultAnimation>("MapDefaultAnimation"),
    method<&Animations::FreeAnimation>("FreeAnimation"),
    method<&Animations::UseAnimation>("UseAnimation"),
    method<&Animations::BlendAnimation>("BlendAnimation"),
    method<&Animations::UseDefault>("UseDefault"),
    method<&Animations::PositionUsingAnimation>("PositionUsingAnimation"),
    method<&Animations::GetAnimationLength>("GetAnimationLength"),
    method<&Animations::IsLoaded>("IsLoaded"),
    method<&Animations::ClearAnimations>("ClearAnimations"),
};

void AddAnimationBindings()
{
    AddClass(scriptClass<RKAnimNode>(animNodeFunctions));
    // Registered with no functions, so that the type is known to scripts without offering anything
    // to call.
    AddClass(scriptClass<RKAnimBlender>({}));
    AddClass(scriptClass<Animations>(animationManagerFunctions, SINGLETON));
    AddLinkedGlobals({
        linkedReadOnly(g_kAnimationManager, "g_kAnimationManager"),
    });
}

} // namespace Bindings
