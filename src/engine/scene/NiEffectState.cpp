/*
 * Enters a state in the list of each light it names and takes it out again when it is destroyed.
 */
#include "engine/scene/NiEffectState.h"

#include "engine/scene/NiLight.h"

#include <algorithm>

NiEffectState::NiEffectState(std::vector<NiLight*> lights_) : lights(std::move(lights_))
{
    for (NiLight* light : lights)
        light->states.push_back(this);
}

NiEffectState::~NiEffectState()
{
    for (NiLight* light : lights)
        light->states.erase(std::find(light->states.begin(), light->states.end(), this));
}
