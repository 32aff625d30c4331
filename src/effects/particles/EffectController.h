#pragma once

#include "effects/particles/KeyTrack.h"
#include "engine/animation/NiTimeController.h"
#include "engine/scene/NiNode.h"

// How an effect looks over time. Controllers may share it.
class EffectControllerData : public NiObject {
    NI_CLASS(EffectControllerData, NiObject)

    KeyTrack<NiColor> colors;
    KeyTrack<float> alphas, sizes;
};

// Base class of particle and flare effects: a controller that creates a shape, its target, and drives it for a limited
// time. Set everything up, then call `CreateTarget` and `AttachEffect`, and play it with an EffectAction.
//
// While the effect is attached, the scene owns the shape and the shape owns the controller. Before and after, the
// controller owns the shape. So there is never a cycle.
class EffectController : public NiTimeController {
    NI_CLASS(EffectController, NiTimeController)

    // How much geometry effects may use. It is an option of the player.
    enum Level : std::int32_t { LOWEST, LOW, MEDIUM, HIGH, HIGHEST };
    static std::int32_t GetEffectLevel() { return effectLevel; }
    static void SetEffectLevel(std::int32_t level) { effectLevel = level; }

    explicit EffectController(float lifeTime_) : lifeTime(lifeTime_), data(new EffectControllerData) {}
    explicit EffectController(EffectControllerData& shared) : data(&shared) {} // never ends

    float GetEffectLifeTime() const { return lifeTime; } // seconds
    void SetEffectLifeTime(float seconds) { lifeTime = seconds; }

    // -- The shape ----------------------------------------------------------------------------------------------------
    virtual void CreateTarget(const char* /*textureName*/) {}
    NiAVObject* GetTargetCast() const { return detachedTarget ? detachedTarget.Get() : GetTargetObject(); }
    void SetTargetAlphaBlendModes(int source, int destination); // see NiAlphaProperty::Factor; others are ignored
    virtual void AttachEffect(NiNode* parent);
    virtual void DetachEffect(); // the caller holds a reference to the controller

    // -- Keys ---------------------------------------------------------------------------------------------------------
    void AddColorKey(float time, float r, float g, float b) { AddKey(data->colors, time, {r, g, b}); }
    void AddAlphaKey(float time, float alpha) { AddKey(data->alphas, time, alpha); }
    void AddSizeKey(float time, float size) { AddKey(data->sizes, time, size); }
    void RemoveColorKey(float time) { data->colors.Remove(time); }
    void RemoveAlphaKey(float time) { data->alphas.Remove(time); }
    void RemoveSizeKey(float time) { data->sizes.Remove(time); }
    void RemoveAllColorKeys() { data->colors.Clear(); }
    void RemoveAllAlphaKeys() { data->alphas.Clear(); }
    void RemoveAllSizeKeys() { data->sizes.Clear(); }
    virtual void EnsureDefaultKeys(); // empty tracks become white, opaque and of size 1

    NiColorA GetColor(float time) const; // with its alpha
    float GetSize(float time) const;

    // -- Playing ------------------------------------------------------------------------------------------------------
    enum class State { IDLE, RUNNING, FINISHED };
    State GetState() const { return state; }
    void Start(float time = LOWEST_TIME) override; // no effect while it runs
    void Stop() override;

    // The reference of the script object that created it. Releasing it twice does no harm.
    void HoldForScript() { scriptHold = this; }
    void ReleaseScriptHold() { const NiPointer<EffectController> last = std::move(scriptHold); }

protected:
    virtual bool AcceptsKeyTime(float) const { return true; }
    void AdoptTarget(NiAVObject* shape); // replaces an earlier one

    State state = State::IDLE;
    float lifeTime = -LOWEST_TIME;

private:
    template <class T> void AddKey(KeyTrack<T>& track, float time, const T& value)
    {
        if (AcceptsKeyTime(time))
            track.Add(time, value);
    }

    static inline std::int32_t effectLevel = HIGH;
    const NiPointer<EffectControllerData> data;
    NiPointer<NiAVObject> detachedTarget;
    NiPointer<EffectController> scriptHold;
};
