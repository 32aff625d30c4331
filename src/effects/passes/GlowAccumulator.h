#pragma once

#include "effects/passes/GlowPass.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/renderer/NiAccumulator.h"
#include "engine/renderer/NiRenderTarget.h"
#include "engine/renderer/NiRenderer.h"

#include <array>

// Draws each shape at once and without lights, as its GlowPass mark says.
class GlowObjectAccumulator : public NiAccumulator {
    NI_CLASS(GlowObjectAccumulator, NiAccumulator)

    GlowObjectAccumulator();
    bool RegisterObject(NiGeometry& shape, float depth) override;

    // Draw a shape black, except for this map, which glows by its alpha. It may be null.
    static GlowPass::Properties MakeGlowProperties(NiImage* glowMap);

private:
    const GlowPass::Properties black;
};

// The bloom pass. What glows is drawn into a small image, which is blurred by scaling it down and up again, and then
// screen-blended over the frame. The functions are called in the order in which they stand here.
class GlowAccumulator : public NiObject {
    NI_CLASS(GlowAccumulator, NiObject)

    static NiPointer<GlowAccumulator> Create(NiRenderer& renderer); // null when the GPU has no room for the images

    void BeginGlowImage();
    void RenderGlowObjects(NiCamera& camera, bool clear); // for each depth pass; without `clear` only depth is cleared
    void EndGlowImage();
    // After the scene has been drawn. It covers the viewport of the camera that the frame was begun for.
    void Composite();

private:
    static constexpr std::size_t LEVELS = 3;

    explicit GlowAccumulator(NiRenderer& renderer_) : renderer(&renderer_) {}
    void BuildShapes();
    void DrawInto(NiRenderTarget& target, std::span<const NiPointer<NiTriShape>> shapes);

    const NiPointer<NiRenderer> renderer;
    const NiPointer<GlowObjectAccumulator> objectAccumulator = new GlowObjectAccumulator;
    std::array<NiPointer<NiRenderTarget>, LEVELS + 2> targets; // the glow image, its reductions, the blurred result
    std::array<NiPointer<NiTriShape>, LEVELS> reductions, enlargements;
    NiPointer<NiTriShape> overlay;
};
