/*
 * Builds the sun's model from its texture names and radii, both on construction and once a record
 * has loaded.
 */
#include "effects/scenery/Sun.h"

#include "effects/scenery/SunEffect.h"
#include "framework/objects/Record.h"

Sun::Sun(float radius_, float atmosphereRadius_, const char* baseTexture_, const char* flareTexture_)
    : Planet(radius_, atmosphereRadius_, nullptr), baseTexture(baseTexture_),
      flareTexture(baseTexture_ ? flareTexture_ : nullptr)
{
    SetupModel();
}

void Sun::SetupModel()
{
    // The atmosphere radius is a thickness on top of the ground radius; at 0 the outer shell would
    // lie on the core.
    const float corona = GetAtmosphereRadius() != 0 ? GetAtmosphereRadius() : DEFAULT_ATMOSPHERE;
    SetNiObject(
        SunEffect::Create(baseTexture.Get(), flareTexture.Get(), GetGroundRadius() + corona, GetGroundRadius()));
    GetNiObject()->Update(0);
}

void Sun::Fields(Record& record)
{
    Planet::Fields(record);
    record.TextOrNull(baseTexture);
    record.TextOrNull(flareTexture);
    if (record.IsLoading() && record.IsOk())
        SetupModel();
}
