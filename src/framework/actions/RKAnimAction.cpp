/*
 * Starts an animation on a node and completes when the node reports its end. Play checks that node
 * and animation exist, sets the blend time and goes through Restart, which a load also uses with
 * the seconds already played. A loop with a known duration is handed to the timed base class
 * instead.
 */
#include "framework/actions/RKAnimAction.h"

#include "framework/GameClock.h"
#include "framework/actions/AnimationTable.h"
#include "framework/objects/Record.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"

constexpr float NEVER_PLAYED = 0; // a new one counts as playing, so that it can be skipped before its turn

RKAnimAction::RKAnimAction(AnimatedNode* node_, const char* name_, bool isExclusive_, bool isLooping_, bool useDefault_,
                           bool blend_)
    : node(node_), name(name_), isExclusive(isExclusive_), useDefault(useDefault_), isLooping(isLooping_), blend(blend_)
{
    duration = GetLength().value_or(0);
    startTime = NEVER_PLAYED;
}

std::optional<float> RKAnimAction::GetLength() const
{
    return name ? AnimationTable::Get().GetLength(name->c_str()) : std::nullopt;
}

void RKAnimAction::Play()
{
    if (!node || !GetLength()) {
        Completed();
        return;
    }
    constexpr float usual = 0.34f; // seconds
    // A short animation blends for three quarters of its length: 0.2 seconds gives 0.15, while 2
    // seconds gives the usual 0.34.
    if (blend)
        node->SetBlendTime(duration > 0 && duration < usual ? duration * 0.75f : usual);
    Restart(0);
}

void RKAnimAction::Restart(float elapsed)
{
    // Must be read before the duration is filled in below, for only a loop that already had one is
    // ended by the timer.
    const bool hasPreset = duration > 0;
    const float length = GetLength().value_or(0);
    if (!hasPreset)
        duration = length;
    if (!(duration > 0)) {
        DebugOutput(Format("The animation %s has no length: its action never ends.\n", name ? name->c_str() : ""));
        return;
    }
    // Backdated so that the animation goes on where it was: at game time 50 with 3 seconds elapsed
    // it starts as of 47.
    startTime = gameClock.gameTime - elapsed;
    const ObjRef<RKAnimAction> self = this; // the animation that it replaces may be the end of a scene
    const bool isRunning = node && name && Start();
    if (!self)
        return;
    if (hasPreset && isLooping) {
        RKTimedAction::Restart(elapsed);
        return;
    }
    if (blend)
        duration = length;
    if (!isRunning)
        Completed();
}

bool RKAnimAction::Start()
{
    // Carries the object's ID and not a pointer, because the action may be gone when the animation
    // ends; the lookup then finds nothing.
    const AnimatedNode::End end{[](std::int32_t id) {
                                    if (auto* action = GetObjectByID<RKAnimAction>(id))
                                        action->Completed();
                                },
                                GetObjID()};
    if (!blend)
        return node->UseAnimation(name->c_str(), isExclusive, startTime, end);
    if (!isExclusive)
        return node->SetNonExclusiveAnimation(name->c_str(), startTime, isLooping, end);
    if (useDefault)
        return node->SetExclusiveAnimationUseDefault(name->c_str(), startTime, isLooping, end);
    return node->SetExclusiveAnimation(name->c_str(), startTime, isLooping, end);
}

void RKAnimAction::ResumeAfterLoad(float elapsed)
{
    // One that was still waiting for its turn when the game was saved must not start now.
    if (startTime != NEVER_PLAYED)
        Restart(elapsed);
}

void RKAnimAction::Fields(Record& record)
{
    RKTimedAction::Fields(record);
    record.Identity(node);
    record.TextOrNull(name);
    record.Values(isExclusive, useDefault, isLooping, blend);
}
