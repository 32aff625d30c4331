#include "effects/EffectClasses.h"

#include "effects/particles/EffectAction.h"
#include "effects/scene/PulsingLight.h"

std::span<const ClassRecord* const> EffectClasses()
{
    static constexpr const ClassRecord* classes[] = {&EffectAction::ms_RTTI, &PulsingLight::ms_RTTI};
    return classes;
}
