/*
 * Makes suns, nebulae and lens flares available to scripts. The creating functions take flat lists
 * of numbers and strings and pack them into the structures the C++ constructors expect, and
 * GetNebulaSpheres does the reverse for results. AddSceneryEffectBindings registers the five
 * tables, some with special handling.
 */
#include "bindings/world/ClassLookups.h"
#include "effects/scenery/LensFlare.h"
#include "effects/scenery/MetaNebula.h"
#include "effects/scenery/Sun.h"
#include "effects/scenery/SunEffect.h"
#include "script/binding/Bindings.h"
#include "script/binding/SelfRegistered.h"

// Supplies the script type for SunEffect by hand. It has to come before the first use of
// scriptClass<SunEffect>, since a template can't be specialized once it has been instantiated.
template <> struct ScriptTypeOf<SunEffect> {
    static constexpr NiRTTI type{"SunEffect"};
};

namespace Bindings {

// -- Suns -------------------------------------------------------------------------------------------------------------

static Sun* CreateSun(float radius, float atmosphereRadius, float /*ignored*/, const char* baseTexture,
                      const char* flareTexture)
{
    // The third number is dropped but keeps its place, so the textures stay the fourth and fifth
    // arguments. Create(r) gives radius r, the default atmosphere and two null textures.
    return new Sun(radius, atmosphereRadius, baseTexture, flareTexture);
}

constexpr ScriptFunction sunFunctions[] = {
    function<&CreateSun>("Create", double{Planet::DEFAULT_ATMOSPHERE}, 0.0, nullptr, nullptr),
};

constexpr ScriptFunction sunEffectFunctions[] = {
    function<+[](const char* baseTexture, const char* flareTexture, float outerRadius, float coreRadius) {
        // The cast makes scripts receive a general NiAVObject instead of a SunEffect.
        return static_cast<NiAVObject*>(
            SunEffect::Create(baseTexture, flareTexture, outerRadius, coreRadius).HandOut());
    }>("Create"),
};

// -- Nebulae ----------------------------------------------------------------------------------------------------------

static Nebula* CreateNebula(float r, float g, float b, float visibility, const char* texture, float distanceFactor)
{
    // Scripts pass the texture before the distance factor, but the structure wants them the other
    // way round. CreateMetaNebula takes the factor first, so the two argument lists are not
    // interchangeable.
    return new Nebula({{r, g, b}, visibility, distanceFactor, texture});
}

constexpr ScriptFunction nebulaFunctions[] = {
    function<&CreateNebula>("Create", 0.25),
    CLASS_LOOKUPS(Nebula),
    method<&Nebula::SetupDamage>("SetupDamage", -1.0),
    method<&Nebula::IsObjectInNebula>("IsObjectInNebula"),
};

static MetaNebula* CreateMetaNebula(float r, float g, float b, float visibility, float distanceFactor,
                                    const char* texture, const char* outerTexture)
{
    return new MetaNebula({{r, g, b}, visibility, distanceFactor, texture}, outerTexture);
}

static std::vector<std::tuple<RKPoint3, float>> GetNebulaSpheres(const MetaNebula& nebula)
{
    // The spheres are copied out as pairs of center and radius, so changing the list leaves the
    // nebula as it was. A nebula without spheres gives an empty list.
    std::vector<std::tuple<RKPoint3, float>> spheres;
    for (const NiBound& sphere : nebula.GetNebulaSpheres())
        spheres.emplace_back(sphere.center, sphere.radius);
    return spheres;
}

constexpr ScriptFunction metaNebulaFunctions[] = {
    function<&CreateMetaNebula>("Create"),
    method<+[](MetaNebula& nebula, float x, float y, float z, float radius) {
        nebula.AddNebulaSphere({x, y, z}, radius);
    }>("AddNebulaSphere"),
    method<&GetNebulaSpheres>("GetNebulaSpheres"),
};

// -- Lens flares ------------------------------------------------------------------------------------------------------

static void AddFlare(LensFlare& flare, std::int32_t segments, const char* texture, float position, float size,
                     float wobbleSpeed, float wobbleAmplitude)
{
    // The braces fill the structure by position, so this order must follow its fields.
    flare.AddFlare({segments, texture, position, size, wobbleSpeed, wobbleAmplitude});
}

constexpr ScriptFunction lensFlareFunctions[] = {
    function<&LensFlare::Create>("Create"),
    method<&LensFlare::SetSource>("SetSource", 0),
    method<&AddFlare>("AddFlare", 0.0, 0.0),
    method<&LensFlare::Build>("Build"),
};

void AddSceneryEffectBindings()
{
    AddClass(scriptClass<Sun>(sunFunctions));
    AddClass(scriptClass<SunEffect>(sunEffectFunctions, SINGLETON));
    AddClass(scriptClass<Nebula>(nebulaFunctions));
    AddClass(scriptClass<MetaNebula>(metaNebulaFunctions));
    // The lens flare is the one class here that is wrapped in selfRegistered.
    AddClass(selfRegistered(scriptClass<LensFlare>(lensFlareFunctions)));
}

} // namespace Bindings
