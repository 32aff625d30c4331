/*
 * Creates a light for the placement, changes it and keeps it aligned. Both public configuration
 * methods end in ConfigLight, which reuses a light of the right type and otherwise builds a new
 * one. The other methods reach the light through GetLight, which reports none if the light is not
 * in the placement's home set. Point and spot lights are recognised but are not created here.
 */
#include "world/placements/LightPlacement.h"

#include "framework/objects/Ownership.h"
#include "framework/objects/Record.h"
#include "world/objects/LightObjectClass.h"
#include "world/placements/PlacementText.h"
#include "world/sets/SetClass.h"

#include <cmath>

// A light that has moved to another set is not returned by GetLight and so outlives the placement.
LightPlacement::~LightPlacement() { delete GetLight(); }

void LightPlacement::Update(float time)
{
    // The base class goes first, so the light gets the transform that the placement has after its
    // own update.
    PlacementObject::Update(time);
    if (LightObjectClass* own = GetLight()) {
        own->SetMatrixRotation(GetRotation());
        own->SetTranslate(GetTranslate());
    }
}

LightObjectClass* LightPlacement::GetLight() const
{
    return light && light->GetContainingSet() == GetHomeSet() ? light.Get() : nullptr;
}

LightPlacement::LightType LightPlacement::GetLightType() const
{
    const NiLight* source = GetLight() ? GetLight()->GetLight() : nullptr;
    // Without a light the type is NO_LIGHT, which matches no requested type, so ConfigLight goes
    // on to create one.
    if (!source)
        return NO_LIGHT;
    switch (source->GetKind()) {
    case NiLight::Kind::AMBIENT: return AMBIENT_LIGHT;
    case NiLight::Kind::DIRECTIONAL: return DIRECTIONAL_LIGHT;
    case NiLight::Kind::POINT: return POINT_LIGHT;
    case NiLight::Kind::SPOT: return SPOT_LIGHT;
    }
    return NO_LIGHT;
}

// -- Configuration ----------------------------------------------------------------------------------------------------

void LightPlacement::ConfigAmbientLight(float red, float green, float blue, float newIntensity)
{
    ConfigLight(AMBIENT_LIGHT, {red, green, blue}, newIntensity);
}

void LightPlacement::ConfigDirectionalLight(float red, float green, float blue, float newIntensity)
{
    ConfigLight(DIRECTIONAL_LIGHT, {red, green, blue}, newIntensity);
}

void LightPlacement::ConfigLight(LightType type, const NiColor& color, float newIntensity)
{
    // One NaN or infinite value makes the whole sum non-finite, so a single test covers all four.
    // It comes before anything is stored, which leaves the old configuration intact.
    if (!std::isfinite(color.r + color.g + color.b + newIntensity))
        return;
    intensity = newIntensity;
    if (GetLightType() == type) {
        NiLight& source = *GetLight()->GetLight();
        // An ambient light keeps its colour in the ambient slot, a directional one in the diffuse
        // slot. WritePlacementBody reads them back from the same slots.
        type == AMBIENT_LIGHT ? source.SetAmbient(color) : source.SetDiffuse(color);
        source.SetDimmer(intensity);
        return;
    }

    const ObjectInUse inUse(this); // naming the light runs handlers
    // The old light goes first, because the new one gets the same name and the set refuses a name
    // that is taken. A placement called "Sun" has the light "SunLight".
    delete GetLight();
    const std::string lightName = std::string(GetName() ? GetName() : "") + "Light";
    auto* const created = new LightObjectClass(
        type == AMBIENT_LIGHT
            ? LightObjectClass::MakeAmbientLight(color, intensity, lightName)
            : LightObjectClass::MakeDirectionalLight(color, intensity, RKPoint3::GetModelForward(), lightName));
    light = created;
    if (SetClass* set = GetHomeSet(); !set || !set->AddLightToSet(created, lightName.c_str()))
        delete light.Get();
}

// -- Python source and saved games ------------------------------------------------------------------------------------

void LightPlacement::WritePlacementBody(ScriptWriter& script) const
{
    PlacementObject::WritePlacementBody(script);
    const auto write = [&](const char* function, const NiColor& color) {
        // The intensity comes from the placement and not from the light, whose own value may have
        // been raised.
        PlacementText::WriteCall(script, function, {color.r, color.g, color.b, intensity});
    };
    if (GetLightType() == AMBIENT_LIGHT)
        write("kThis.ConfigAmbientLight", GetLight()->GetLight()->GetAmbient());
    else if (GetLightType() == DIRECTIONAL_LIGHT)
        write("kThis.ConfigDirectionalLight", GetLight()->GetLight()->GetDiffuse());
}

void LightPlacement::Fields(Record& record)
{
    PlacementObject::Fields(record);
    // Only a reference is recorded, so the light's colour is not part of the placement's data.
    record.Ref(light);
    record.Values(intensity);
}
