#pragma once

#include "world/objects/ObjectClass.h"
#include "world/sets/SceneFog.h"

#include <memory>

class SphereListShape;
class VolumeShape;

// Coloured fog that fills its whole set. It limits sight, changes how far sensors reach and can damage ships. See
// MetaNebula for one with a shape. Of several nebulae in a set, only the one added last makes fog.
//
// Damageable objects get ET_ENTERED_NEBULA and ET_EXITED_NEBULA, once each, and ET_ENVIRONMENT_DAMAGE in every update
// between the two if the nebula does damage.
class Nebula : public ObjectClass, public SceneFog {
    RK_CLASS(Nebula, ObjectClass, CT_NEBULA, Creatable{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    struct Settings {
        NiColor color;
        float visibility = 1;         // how far one sees through it
        float distanceFactor = 0.25f; // sensors count distances in it so many times
        OptionalText texture = {};    // of the wisps around the camera; it only darkens. Without it there are none.
    };

    explicit Nebula(std::int32_t id = 0);
    explicit Nebula(const Settings& settings_);
    ~Nebula() override;

    void Update(float time) override;
    void SetContainingSet(SetClass* set) override;

    // Points a second. A shield rate of exactly -1 stands for the hull's.
    void SetupDamage(float hullRate, float shieldRate = -1);
    EnvironmentDamage GetEnvironmentDamage(const ObjectClass& ship) const override;

    // -- Extent -------------------------------------------------------------------------------------------------------
    bool IsObjectInNebula(const ObjectClass* object) const override; // as of the last update
    std::optional<NiPoint3> FindLineEntry(const NiPoint3& start, const NiPoint3& end) const override;
    virtual float GetDistanceToSphere(const NiBound& /*sphere*/) const { return 0; } // the gap; 0 when they touch
    float GetDistanceToPoint(const NiPoint3& point) const { return GetDistanceToSphere({point, 0}); }

    // -- Fog ----------------------------------------------------------------------------------------------------------
    SceneFog* GetSceneFog() override { return this; }
    float GetVisibility() const override { return settings.visibility; }
    const NiAVObject* GetWisps() const override { return clusterNode; }
    float UpdateForCamera(const NiCamera&) override { return GetVisibility(); }
    bool IsWithinVisibility(const NiPoint3& a, const NiPoint3& b) const override;

    void Fields(Record& record) override;

protected:
    const Settings& GetSettings() const { return settings; }
    // Makes the volume and the clouds from the settings, while the nebula is not in a scene yet.
    void Configure(const Settings& newSettings);
    void BuildCloud(std::shared_ptr<const SphereListShape> spheres); // null: it is everywhere
    void AddVolumeAndWisps(SetClass& set);

    virtual void Build();
    virtual void AddToSetScene(SetClass& set);
    virtual void RemoveFromSetScene(SetClass& set);
    virtual bool IsObjectInside(const ObjectClass& /*member*/) const { return true; }

private:
    void UpdateMembership();
    void Post(std::int32_t eventType, std::int32_t objectID);

    Settings settings;
    float hullDamageRate = 0, shieldDamageRate = 0;
    std::shared_ptr<const VolumeShape> volume;
    const NiPointer<NiNode> clusterNode = new NiNode; // holds the wisps, and follows the camera
    std::vector<std::int32_t> inside, wasInside;      // object IDs, rising
};
