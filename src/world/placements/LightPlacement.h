#pragma once

#include "engine/scene/NiLight.h"
#include "world/placements/PlacementObject.h"

class LightObjectClass;

// A placement that owns one light in its set. The light is named like the placement with "Light" appended. It takes
// the placement's position and direction in `Update`, and it is deleted with the placement.
class LightPlacement : public PlacementObject {
    RK_CLASS(LightPlacement, PlacementObject, CT_LIGHT_PLACEMENT, Creatable{}, OwnHandlers{})

    enum LightType { NO_LIGHT, AMBIENT_LIGHT, DIRECTIONAL_LIGHT, POINT_LIGHT, SPOT_LIGHT };

    using PlacementObject::PlacementObject;
    ~LightPlacement() override;

    void Update(float time) override;

    // These change the light if it is of that type already, and replace it otherwise. There is no light afterwards if
    // the set does not exist or the light's name is taken.
    void ConfigAmbientLight(float red, float green, float blue, float newIntensity);
    void ConfigDirectionalLight(float red, float green, float blue, float newIntensity);

    LightObjectClass* GetLight() const;
    LightType GetLightType() const;
    // As configured. The light itself may be brighter, to make up for glow maps that are switched off.
    float GetIntensity() const { return intensity; }

    void Fields(Record& record) override;

protected:
    const char* GetScriptLabel() const override { return "Light position"; }
    void WritePlacementBody(ScriptWriter& script) const override;

private:
    void ConfigLight(LightType type, const NiColor& color, float newIntensity);

    ObjRef<LightObjectClass> light;
    float intensity = 0;
};
