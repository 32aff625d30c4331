#pragma once

#include "engine/scene/NiLight.h"
#include "world/objects/LightObjectClass.h"

// A row of lights along which the light seems to run: in each period one fades out while the next fades in. Only these
// two shine. The lights are not saved, so after a load it is dark.
class PulsingLight : public LightObjectClass {
    RK_CLASS(PulsingLight, LightObjectClass, CT_PULSING_LIGHT, Creatable{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit PulsingLight(std::int32_t id = 0) : LightObjectClass(id) {}
    ~PulsingLight() override { Darken(); }
    // Each light's present dimmer is its full brightness. The period is in seconds.
    static PulsingLight* Create(std::span<const NiPointer<NiLight>> lights, float period, const char* name);

    // These take effect at the next update.
    std::int32_t AddIlluminatedObject(BaseObjectClass* object) override;
    std::int32_t RemoveIlluminatedObject(BaseObjectClass* object) override;
    void IlluminateEntireSet() override { litObjects.clear(), lightsEntireSet = true; }
    void UnilluminateEntireSet() override { litObjects.clear(), lightsEntireSet = false; }

    void Update(float time) override;

private:
    struct Lamp {
        NiPointer<NiLight> light;
        float fullDimmer;
    };
    void Darken();
    void Shine(const Lamp& lamp, float fraction, float time);

    std::vector<Lamp> lamps;
    float period = 1;
    std::vector<ObjRef<BaseObjectClass>> litObjects;
    bool lightsEntireSet = false;
};
