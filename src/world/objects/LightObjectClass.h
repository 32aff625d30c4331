#pragma once

#include "engine/scene/NiLight.h"
#include "world/objects/BaseObjectClass.h"

#include <string_view>
#include <vector>

// A light in a set. It shines on the whole set until it is given single objects; the backdrops it lights in either
// case.
class LightObjectClass : public BaseObjectClass {
    RK_CLASS(LightObjectClass, BaseObjectClass, CT_LIGHT_OBJECT, Creatable{}, OwnHandlers{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit LightObjectClass(std::int32_t id = 0) : BaseObjectClass(id) {}
    explicit LightObjectClass(NiLight* light); // takes over its name

    NiLight* GetLight() const; // null when the model is none: then nothing below has an effect

    float GetIntensity() const;
    void SetIntensity(float intensity);

    // Each returns how many objects the light now illuminates. An object that was added twice counts twice.
    virtual std::int32_t AddIlluminatedObject(BaseObjectClass* object);
    virtual std::int32_t RemoveIlluminatedObject(BaseObjectClass* object);
    // The objects stay noted: a load gives the light to them again.
    virtual void IlluminateEntireSet();
    virtual void UnilluminateEntireSet();
    void RestoreIlluminatedObjects(); // after a load

    void Fields(Record& record) override;

    // -- Making lights ------------------------------------------------------------------------------------------------
    // Without glow maps the levels of light are doubled, up to 1, so that hulls do not sink into the dark.
    static NiPointer<NiLight> MakeAmbientLight(const NiColor& color, float intensity, std::string_view name);
    static NiPointer<NiLight> MakeDirectionalLight(const NiColor& color, float intensity, const NiPoint3& direction,
                                                   std::string_view name);
    // At the range the light has half its strength; a negative range gives the engine's own fall-off.
    static NiPointer<NiLight> MakePointLight(const NiColor& color, float intensity, float range, std::string_view name);
    static NiPointer<NiLight> MakeSpotLight(const NiColor& color, float intensity, const NiPoint3& direction,
                                            float coneAngle, std::string_view name);

protected:
    void EnterScene(SetClass& set) override;

private:
    void MarkLightsChanged(NiAVObject& alone);
    void LightFields(Record& record);

    std::vector<ObjRef<BaseObjectClass>> illuminatedObjects; // oldest first
};
