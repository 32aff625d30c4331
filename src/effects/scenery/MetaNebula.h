#pragma once

#include "effects/scenery/Nebula.h"

#include <span>

// A nebula in the shape of overlapping spheres. Fog, damage and the effect on sensors hold only inside them. From
// outside each sphere is a soft cloud, and on the way in a shell of the nebula's colour closes over the sky. So add
// the nebula to a set after its backdrops.
//
// The spheres are given in world space, and the object itself stays at the origin.
class MetaNebula : public Nebula {
    RK_CLASS(MetaNebula, Nebula, CT_META_NEBULA, Creatable{})

    explicit MetaNebula(std::int32_t id = 0);
    // The outer texture and the set's lights colour the clouds. If its file is missing, they are not drawn.
    MetaNebula(const Settings& settings_, const char* outerTexture_);
    ~MetaNebula() override;

    void AddNebulaSphere(const NiPoint3& center, float radius);
    std::span<const NiBound> GetNebulaSpheres() const;

    void Update(float time) override;
    std::optional<NiPoint3> FindLineEntry(const NiPoint3& start, const NiPoint3& end) const override;
    float GetDistanceToSphere(const NiBound& sphere) const override;
    float UpdateForCamera(const NiCamera& camera) override;
    bool IsWithinVisibility(const NiPoint3& a, const NiPoint3& b) const override;

    void Fields(Record& record) override;

protected:
    void Build() override;
    void AddToSetScene(SetClass& set) override;
    void RemoveFromSetScene(SetClass& set) override;
    bool IsObjectInside(const ObjectClass& member) const override;

private:
    float GetFadeDistance() const { return 0.8f * GetVisibility(); }
    float GetFogDensity(const NiCamera& camera) const;
    void BuildShell();
    void RemoveShell(SetClass& set);
    void SetCloudProperties();

    OptionalText outerTexture;
    std::shared_ptr<SphereListShape> spheres;
    NiPointer<NiAVObject> shell;
};
