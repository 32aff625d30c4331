#pragma once

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiNode.h"

class NiImage;

// The patches of a ship's shield that light up where it is hit. Each sparkles and fades within three seconds, and is
// then kept for the next hit from about the same direction. Directions are in the ship's model space.
class ShieldPatchParticles : public NiNode {
    NI_CLASS(ShieldPatchParticles, NiNode)

    // The shield is an ellipsoid with these semi-axes.
    ShieldPatchParticles(const NiPoint3& radii, const NiPoint3& center, NiImage* image);

    // The patch has about `count` / 2 vertices and spans `size` half turns.
    void AddHit(float time, NiPoint3 direction, const NiColorA& color, std::uint32_t count, float size);
    void HidePatchesFacing(const NiPoint3& direction); // give a unit vector

    // A node is as large as its children, hidden ones too; patches that have faded are left out here.
    NiBound ComputeWorldBound() const override;

protected:
    void OnUpdate(float time) override;

private:
    class PatchInstance;

    const NiPoint3 radii;
};
