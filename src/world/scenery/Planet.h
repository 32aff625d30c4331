#pragma once

#include "world/objects/ObjectClass.h"

class ProximityCheck;

// A planet: solid ground of a given radius under an atmosphere. A damageable object gets ET_PLANET_COLLISION while it
// touches the ground, and ET_ENVIRONMENT_DAMAGE in every update while it touches the atmosphere.
//
// The planet notices objects through a proximity check, which it makes when it joins a set. So the set must have its
// proximity manager by then, and a later change of the atmosphere does not widen the check.
class Planet : public ObjectClass {
    RK_CLASS(Planet, ObjectClass, CT_PLANET, Creatable{}, OwnHandlers{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    static constexpr float DEFAULT_ATMOSPHERE = 125;

    explicit Planet(std::int32_t id = 0) : ObjectClass(id) {}
    // The model is scaled to the radius. Without one the planet is invisible, but no less solid.
    Planet(float radius_, float atmosphereRadius_, const char* modelFile);

    // The thickness of the atmosphere, measured from the ground.
    float GetAtmosphereRadius() const override { return atmosphereRadius; }
    void SetAtmosphereRadius(float thickness) { atmosphereRadius = thickness; }

    // Points a second, for a fast ship just above the ground. Height and slow flight lessen them.
    void SetEnvironmentalHullDamage(float rate) { hullDamageRate = rate; }
    void SetEnvironmentalShieldDamage(float rate) { shieldDamageRate = rate; }
    EnvironmentDamage GetEnvironmentDamage(const ObjectClass& ship) const override;

    NiBound GetWorldBound() const override;
    void SetContainingSet(SetClass* set) override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    float GetGroundRadius() const { return radius; }

private:
    void SetupModel();
    void AtmosphereProximityHandler(RKEvent* event);

    OptionalText modelName;
    float radius = 0, atmosphereRadius = DEFAULT_ATMOSPHERE;
    float hullDamageRate = 0, shieldDamageRate = 0;
    ObjRef<ProximityCheck> check;
};
