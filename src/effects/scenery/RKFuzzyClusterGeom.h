#pragma once

#include "engine/meshes/NiTriShape.h"

#include <memory>

class SphereListShape;

// The two kinds of cloud that nebulae are drawn with. Both are spheres of radius 1, to be scaled, and set the alpha of
// their vertices anew for each camera. They take no part in the glow image.

// A ball of a nebula, seen from outside. It is opaque where it faces the camera and has no visible edge, and it thins
// out near the camera so that one can fly into it.
class RKFuzzyClusterGeom : public NiTriShape {
    NI_CLASS(RKFuzzyClusterGeom, NiTriShape)

    // The pattern of its texture follows from the sphere, so it is the same after a load.
    RKFuzzyClusterGeom(const NiBound& sphere, float fadeDistance_);

    void UpdateVertexAlpha(const NiPoint3& eye, float opacity = 1);
    bool PreDisplay(NiCamera& camera) override;

private:
    float GetOpacityInFog(const NiCamera& camera);

    const float fadeDistance;
};

// A cloud around the camera, seen from within and drawn over everything before it. With a volume it shows only where
// it reaches into that volume.
class RKFuzzyClusterInnerGeom : public NiTriShape {
    NI_CLASS(RKFuzzyClusterInnerGeom, NiTriShape)

    RKFuzzyClusterInnerGeom(const NiColor& color, std::shared_ptr<const SphereListShape> volume_);

    float GetOpacity() const { return opacity; }
    void SetOpacity(float fraction) { opacity = fraction; }
    bool PreDisplay(NiCamera& camera) override;

private:
    bool CoverByVolume();

    const std::shared_ptr<const SphereListShape> volume;
    float opacity = 1;
};
