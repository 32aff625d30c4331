/*
 * Hands the effect's shape between controller and scene, and samples the key tracks that give its
 * look. Attaching passes the shape to a parent node and makes it the controller's target;
 * detaching takes it back into `detachedTarget`, ready to be attached again. Starting fills empty
 * tracks, so sampling finds at least one key in each.
 */
#include "effects/particles/EffectController.h"

#include "framework/GameClock.h"

void EffectController::AdoptTarget(NiAVObject* shape)
{
    const NiPointer<NiAVObject> adopted = shape;
    // The qualified call skips the overrides of derived classes, which would also detach things
    // other than the shape.
    EffectController::DetachEffect();
    detachedTarget = adopted;
    adopted->UpdateProperties();
}

void EffectController::SetTargetAlphaBlendModes(int source, int destination)
{
    // Both factors must be in range, or neither is changed.
    const auto isFactor = [](int mode) { return mode >= 0 && mode <= NiAlphaProperty::ALPHA_SRCALPHASAT; };
    NiAlphaProperty* const alpha = GetTargetCast() ? GetTargetCast()->GetProperty<NiAlphaProperty>() : nullptr;
    if (alpha && isFactor(source) && isFactor(destination))
        alpha->SetFactors(NiAlphaProperty::Factor(source), NiAlphaProperty::Factor(destination));
}

void EffectController::AttachEffect(NiNode* parent)
{
    NiAVObject* const shape = GetTargetCast();
    if (!parent || !shape)
        return;
    parent->AttachChild(shape, true);
    SetTarget(shape);
    detachedTarget = nullptr;
    shape->UpdateProperties();
    shape->Update(0);
}

void EffectController::DetachEffect()
{
    if (!GetTargetObject())
        return;
    // Take the reference before leaving the parent, which may hold the last one.
    detachedTarget = GetTargetObject();
    if (NiNode* const parent = detachedTarget->GetParent())
        parent->DetachChild(detachedTarget);
    SetTarget(nullptr);
}

void EffectController::EnsureDefaultKeys()
{
    if (data->colors.IsEmpty())
        AddColorKey(0, 1, 1, 1);
    if (data->alphas.IsEmpty())
        AddAlphaKey(0, 1);
    if (data->sizes.IsEmpty())
        AddSizeKey(0, 1);
}

NiColorA EffectController::GetColor(float time) const
{
    NiColor color = NiColor::WHITE;
    float alpha = 1;
    data->colors.Sample(time, color);
    data->alphas.Sample(time, alpha);
    return {color.r, color.g, color.b, alpha};
}

float EffectController::GetSize(float time) const
{
    float size = 1;
    data->sizes.Sample(time, size);
    return size;
}

void EffectController::Start(float time)
{
    if (state == State::RUNNING)
        return;
    NiTimeController::Start(time == LOWEST_TIME ? gameClock.gameTime : time);
    EnsureDefaultKeys();
    // The first update then measures its elapsed time from the start, not from an earlier run.
    lastUpdateTime = startTime;
    state = State::RUNNING;
}

void EffectController::Stop()
{
    state = State::FINISHED;
    NiTimeController::Stop();
}
