#pragma once

#include "world/scenery/Planet.h"

// A planet whose model is a SunEffect. It lights nothing: the set needs a light of its own that comes from the sun.
class Sun : public Planet {
    RK_CLASS(Sun, Planet, CT_SUN, Creatable{}, OwnHandlers{})

    explicit Sun(std::int32_t id = 0) : Planet(id) {}
    // See `SunEffect::Create` for the textures. The flare texture counts only together with a base texture.
    Sun(float radius, float atmosphereRadius, const char* baseTexture_, const char* flareTexture_);

    void Fields(Record& record) override;

private:
    void SetupModel();

    OptionalText baseTexture, flareTexture;
};
