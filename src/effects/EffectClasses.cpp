/*
 * Lists the type records of the effect classes in a static array, so the returned span stays valid
 * for as long as the program runs.
 */
#include "effects/EffectClasses.h"

#include "effects/particles/EffectAction.h"
#include "effects/scene/PulsingLight.h"
#include "effects/scenery/LensFlare.h"
#include "effects/scenery/MetaNebula.h"
#include "effects/scenery/Sun.h"

std::span<const ClassRecord* const> EffectClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &EffectAction::ms_RTTI, &PulsingLight::ms_RTTI, &Sun::ms_RTTI,
        &Nebula::ms_RTTI,       &MetaNebula::ms_RTTI,   &LensFlare::ms_RTTI,
    };
    return classes;
}
