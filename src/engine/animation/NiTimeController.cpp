/*
 * Keeps a controller's place in its target's chain and turns scene time into key time. `Start` and
 * `Stop` reset the last update time and pass the active flag through `SetFlags`, which wakes the
 * target. Subclasses call `GetKeyTime` from their `Update`; it advances the clock, so it should
 * run once for an update.
 */
#include "engine/animation/NiTimeController.h"

#include "engine/objects/NiStream.h"
#include "engine/scene/NiAVObject.h"

#include <algorithm>

void NiTimeController::SetTarget(NiAnimatable* target_)
{
    if (target_ && !AcceptsTarget(*target_))
        return;
    const NiPointer<NiTimeController> hold = target ? this : nullptr; // the old chain may be its only holder
    if (target) {
        auto& chain = target->controllers;
        // A controller with a target is in that target's chain, so the search finds it.
        chain.erase(std::find(chain.begin(), chain.end(), this));
        target = nullptr;
    }
    if (target_)
        target_->Own(*this);
}

NiAVObject* NiTimeController::GetTargetObject() const { return NiDynamicCast<NiAVObject>(target); }

bool NiTimeController::AcceptsTarget(const NiAnimatable& candidate) const
{
    return candidate.IsKindOf(NiAVObject::ms_RTTI);
}

void NiTimeController::Start(float time)
{
    startTime = time;
    lastUpdateTime = LOWEST_TIME;
    clock = 0;
    SetFlags(flags | ACTIVE);
}

void NiTimeController::Stop()
{
    // Keeps the pause out of the clock: if stopped at 10 and made active by `SetFlags` at 50, the
    // next update adds nothing. `Start` sets the clock to 0 instead.
    lastUpdateTime = LOWEST_TIME;
    SetFlags(flags & ~ACTIVE);
}

void NiTimeController::SetFlags(int flags_)
{
    flags = static_cast<std::uint16_t>(flags_);
    if (IsRunning())
        target->WakeUp();
}

float NiTimeController::GetKeyTime(float time)
{
    if (lastUpdateTime != LOWEST_TIME)
        clock += time - lastUpdateTime;
    lastUpdateTime = time;
    const float keyTime = frequency * (flags & OWN_CLOCK ? clock : time) + phase;
    const float length = highKeyTime - lowKeyTime;
    // Also covers reversed key times, and keeps zero from `fmod` and a reversed range from
    // `clamp`.
    if (!(length > 0))
        return lowKeyTime;
    if (flags & CYCLE_CLAMP)
        return std::clamp(keyTime, lowKeyTime, highKeyTime);
    // With key times 1 to 3, 6.5 gives 5.5 mod 2 = 1.5 and so 2.5. For 0.5 the remainder is -0.5,
    // which is raised to 1.5 and gives 2.5 too. The high key time itself wraps to the low one.
    const float within = std::fmod(keyTime - lowKeyTime, length);
    return lowKeyTime + (within < 0 ? within + length : within);
}

void NiTimeController::StopAllBelow(NiAVObject& object)
{
    const auto stopChain = [](const NiAnimatable& animatable) {
        const auto chain = animatable.GetControllers(); // a copy: stopping may change the chain
        for (const auto& controller : chain)
            controller->Stop();
    };
    stopChain(object);
    for (const auto& property : object.GetProperties())
        stopChain(*property);
    for (const auto& child : object.GetChildren())
        if (child)
            StopAllBelow(*child);
}

void NiTimeController::Fields(NiStream& stream)
{
    NiObject::Fields(stream);
    stream.Values(flags, startTime, frequency, phase, lowKeyTime, highKeyTime);
}

void NiTimeController::CopyMembers(const NiTimeController& original, NiCloneMap&)
{
    // Clock and last update time are copied, though not streamed, so a clone goes on in step with
    // the original. It has no target yet.
    flags = original.flags;
    startTime = original.startTime, lastUpdateTime = original.lastUpdateTime;
    frequency = original.frequency, phase = original.phase;
    lowKeyTime = original.lowKeyTime, highKeyTime = original.highKeyTime;
    clock = original.clock;
}
