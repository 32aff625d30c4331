/*
 * Moves light along a row of lamps by cross-fading two neighbours. An update detaches every lamp
 * from the scene, works out the pair from the time alone, attaches that pair to the lit objects or
 * the whole set, and marks the set's lights as changed.
 */
#include "effects/scene/PulsingLight.h"

#include "world/sets/SetClass.h"

PulsingLight* PulsingLight::Create(std::span<const NiPointer<NiLight>> lights, float period, const char* name)
{
    auto* const created = new PulsingLight;
    created->SetName(name);
    created->period = period;
    for (NiLight* light : lights)
        created->lamps.push_back({light, light->GetDimmer()});
    return created;
}

std::int32_t PulsingLight::AddIlluminatedObject(BaseObjectClass* object)
{
    lightsEntireSet = false;
    if (object)
        litObjects.emplace_back(object);
    return static_cast<std::int32_t>(litObjects.size());
}

std::int32_t PulsingLight::RemoveIlluminatedObject(BaseObjectClass* object)
{
    // An object may have been added twice, as adding does not check; all its entries go.
    std::erase_if(litObjects, [object](const auto& lit) { return lit.Get() == object; });
    return static_cast<std::int32_t>(litObjects.size());
}

void PulsingLight::Update(float time)
{
    if (!lamps.empty() && period > 0 && time >= 0) {
        Darken();
        // With 4 lamps, a period of 2 and time 7, the position is 3.5: lamps 3 and 0 shine at half
        // strength each. The remainder stays below the number of lamps, so the index is valid.
        const float position = std::fmod(time / period, static_cast<float>(lamps.size()));
        const auto index = static_cast<std::size_t>(position);
        const float fraction = position - std::floor(position);
        Shine(lamps[index], 1 - fraction, time);
        Shine(lamps[(index + 1) % lamps.size()], fraction, time);
        if (GetContainingSet())
            GetContainingSet()->MarkLightsDirty();
    }
    LightObjectClass::Update(time);
}

void PulsingLight::Darken()
{
    for (const Lamp& lamp : lamps)
        lamp.light->DetachAllAffectedNodes();
}

void PulsingLight::Shine(const Lamp& lamp, float fraction, float time)
{
    lamp.light->SetDimmer(fraction * lamp.fullDimmer);
    if (const SetClass* const set = GetContainingSet(); set && lightsEntireSet) {
        lamp.light->AttachAffectedNode(set->GetSceneRoot());
        lamp.light->AttachAffectedNode(set->GetBackdropRoot());
    }
    for (const BaseObjectClass* object : litObjects)
        if (object)
            lamp.light->AttachAffectedNode(object->GetNode());
    lamp.light->Update(time);
}
