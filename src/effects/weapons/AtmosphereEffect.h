#pragma once

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiNode.h"

class NiImage;

// The shimmering shell around a ship that moves through an atmosphere: a shock cap in front and a long sheath that
// trails behind. Its +x axis points into the oncoming air.
class AtmosphereEffect : public NiNode {
    NI_CLASS(AtmosphereEffect, NiNode)

    // The intensity, 0 to 1, widens, lengthens and brightens the shell; the radii are the sheath's. The count sets the
    // resolution of the meshes. The tag has no effect.
    AtmosphereEffect(float tag, float intensity, const NiPoint3& radii, NiImage* shockImage, NiImage* flowImage,
                     std::uint32_t count);

    void Set(float tag, float intensity, const NiPoint3& radii); // shows at the next update

protected:
    void OnUpdate(float) override { Refill(); }

private:
    // A surface of revolution about x: a pole, then rings whose last vertex repeats the first.
    struct Layer {
        Layer(int columns, int rings, NiImage* image, NiTextureModeProperty::Clamp clamp);
        // `x` and `radius` are fractions of the radii. Ring 0 is the pole. `getUV` receives the fraction of the way
        // around.
        void WriteRing(int ring, float x, float radius, float alpha, const auto& getUV);

        const int columns, rings;
        NiPoint3 radii;
        NiPointer<NiTriShape> shape;
    };

    void Refill();
    void FillShock();
    void FillFlow();

    float intensity;
    Layer shock, flow;
};
