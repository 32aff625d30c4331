#pragma once

#include "engine/animation/NiKey.h"
#include "engine/objects/NiObject.h"

#include <cstdint>

class NiAnimatable;
class NiAVObject;

// Base class of animation controllers. The target, a scene object or a property, owns the controller in its controller
// chain. `NiAVObject::Update` runs each active controller once per scene time.
//
// A new controller is inactive, loops over its key times and follows the scene time. Its creator starts it.
class NiTimeController : public NiObject {
    NI_CLASS(NiTimeController, NiObject)

    // "At once" for `Start`, "never yet" for the last update time.
    static constexpr float LOWEST_TIME = -3.4028235e38f;

    enum Flags : std::uint16_t {
        OWN_CLOCK = 0x1, // goes by a time of its own, 0 at the first update after `Start`
        CYCLE = 0x6,     // how the time is brought between low and high key time
        CYCLE_LOOP = 0x0,
        CYCLE_CLAMP = 0x4,
        ACTIVE = 0x8,
        // bits 4 and up belong to the subclasses
    };

    NiTimeController() = default;

    // Moves this controller to the end of the target's chain. Nothing happens if the class refuses the target. Null
    // only detaches it, which destroys it unless the caller holds a reference.
    virtual void SetTarget(NiAnimatable* target_);
    NiAnimatable* GetTarget() const { return target; }
    // The target as a scene object, or null.
    NiAVObject* GetTargetObject() const;

    // Active from now on. The start time is stored for subclasses and shifts nothing by itself.
    virtual void Start(float time = LOWEST_TIME);
    virtual void Stop();

    bool IsActive() const { return flags & ACTIVE; }
    std::uint16_t GetFlags() const { return flags; }
    void SetFlags(int flags_);

    float GetFrequency() const { return frequency; }
    float GetPhase() const { return phase; }
    float GetLowKeyTime() const { return lowKeyTime; }
    float GetHighKeyTime() const { return highKeyTime; }
    float GetStartTime() const { return startTime; }
    float GetLastUpdateTime() const { return lastUpdateTime; }
    void SetFrequency(float frequency_) { frequency = frequency_; }
    void SetPhase(float phase_) { phase = phase_; }
    void SetKeyTimes(NiKeyTimes times) { lowKeyTime = times.low, highKeyTime = times.high; }

    // Changes the target for this time. Classes do nothing while they are inactive or have no target.
    virtual void Update(float time) = 0;

    // Stops every controller of this object, of all below it and of their properties.
    static void StopAllBelow(NiAVObject& object);

    void Fields(NiStream& stream) override;

protected:
    // Whether the object can be this controller's target. By default any scene object can.
    virtual bool AcceptsTarget(const NiAnimatable& candidate) const;

    bool IsRunning() const { return IsActive() && target; }
    // frequency * clock + phase, brought between low and high key time. Notes the time as that of the last update.
    float GetKeyTime(float time);

    void CopyMembers(const NiTimeController& original, NiCloneMap& copies);

    std::uint16_t flags = 0;
    float startTime = LOWEST_TIME;
    float lastUpdateTime = LOWEST_TIME;

private:
    friend class NiAnimatable;

    NiAnimatable* target = nullptr;
    float frequency = 1, phase = 0, lowKeyTime = 0, highKeyTime = 0;
    float clock = 0;             // used with OWN_CLOCK
    float runTime = LOWEST_TIME; // the time for which the chain last ran this controller
};
