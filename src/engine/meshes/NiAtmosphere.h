#pragma once

#include "engine/meshes/NiTriShape.h"

// The air round a planet that stands at the origin: a ring of light along the visible edge, which fades outward into
// space and inward over the ground. The vertices are placed anew for each camera that sees it, so it is smooth from any
// distance, also from within the air.
//
// Its vertex alpha is the density of the air. The colour comes from the diffuse material, as far as light falls there.
class NiAtmosphere : public NiTriShape {
    NI_CLASS(NiAtmosphere, NiTriShape)

    NiAtmosphere() = default;
    NiAtmosphere(float radius_, float thickness_); // of the ground, and of the air above it

    bool PreDisplay(NiCamera& camera) override;

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    void CopyMembers(const NiAtmosphere& original, NiCloneMap& copies);

private:
    void BuildMesh();

    float radius = 1, thickness = 0;
};
