/*
 * Draws the glowing parts of a scene into a 256-texel image, shrinks it step by step to 32, and
 * adds the smaller images together into a blurred result that Composite lays over the frame.
 * GlowObjectAccumulator stands in for the usual accumulator while the camera draws, and decides
 * for each shape whether it glows, blocks the glow or is left out. The blur itself is a set of
 * screen quads that BuildShapes makes once; EndGlowImage only draws them, and each step reads what
 * the step before has written.
 */
#include "effects/passes/GlowAccumulator.h"

#include "effects/Quads.h"
#include "effects/RenderState.h"
#include "engine/scene/NiCamera.h"

#include <algorithm>

// In texels of the image that is drawn into.
constexpr NiPoint2 REDUCTION_TAPS[] = {{0.5f, 0.5f}, {0.5f, -0.5f}, {-0.5f, -0.5f}, {-0.5f, 0.5f},
                                       {0, 1},       {0, -1},       {1, 0},         {-1, 0}};
// The plain centre tap comes first because a recipe uses the leading taps of the list: the cheap
// blur takes this one alone, as does the overlay.
constexpr NiPoint2 ENLARGEMENT_TAPS[] = {{0, 0}, {1, 1}, {1, -1}, {-1, -1}, {-1, 1}};

namespace {

// The gains are totals for a whole set of taps; CreateScreenQuads divides them among its quads.
struct BlurRecipe {
    std::size_t reductionTaps, enlargementTaps;
    float reductionGain;
    float strength, falloff; // the weight of the smallest image, and the factor from each to the next larger
};

} // namespace

constexpr BlurRecipe CHEAP_BLUR{4, 1, 1.25f, 1.5f, 0.125f}, FINE_BLUR{8, 5, 1.1f, 1.2f, 0.25f};

// One full-screen quad for each tap. Together they add `gain` times the source to the target.
static NiPointer<NiTriShape> CreateScreenQuads(const NiRenderTarget& source, std::span<const NiPoint2> taps,
                                               float texelSize, float gain)
{
    // Vertices are in screen space from 0 to 1 with y upward, while v runs downward, hence the 1 -
    // y. The tap {0.5, -0.5} on a target 128 texels wide shifts u by 1/128 and leaves v as it is.
    NiVertexArrays arrays;
    for (const NiPoint2 tap : taps)
        for (const NiPoint2 corner : {NiPoint2{0, 0}, NiPoint2{1, 0}, NiPoint2{1, 1}, NiPoint2{0, 1}}) {
            arrays.vertices.emplace_back(corner.x, corner.y, 1.0f);
            arrays.textures.push_back(NiPoint2{corner.x, 1 - corner.y} + (tap + NiPoint2{0.5f, 0.5f}) * texelSize);
        }
    const NiPointer<NiTriShape> shape =
        new NiTriShape(std::move(arrays), Quads::MakeTriangles(static_cast<int>(taps.size())));
    RenderState::MakeLuminous(*shape, RenderState::Blend::ADDITIVE);
    // The alpha is the share of one tap: a gain of 1.1 over eight taps gives 0.1375 each. It is
    // capped at 1, so a single quad adds the source at most once.
    RenderState::SetFlatColor(*shape, NiColor::WHITE, std::min(gain / static_cast<float>(taps.size()), 1.0f));
    RenderState::SetTexture(*shape, source.GetTexture(), NiTextureModeProperty::CLAMP_S_CLAMP_T,
                            NiTextureModeProperty::FILTER_BILERP);
    return shape;
}

// -- GlowObjectAccumulator --------------------------------------------------------------------------------------------

GlowPass::Properties GlowObjectAccumulator::MakeGlowProperties(NiImage* glowMap)
{
    // These replace the shape's own texture, material and fog, which would otherwise show up in
    // the glow image.
    auto* const maps = new NiMultiTextureProperty;
    maps->maps[NiMultiTextureProperty::GLOW_ALPHA].image = glowMap;
    // Without lights only the alpha of the vertices counts, so the halos of a cloaking hull fade with it.
    return {new NiVertexColorProperty(NiVertexColorProperty::SOURCE_AMB_DIFF, NiVertexColorProperty::LIGHTING_E),
            new NiMaterialProperty, new NiTextureProperty, new NiFogProperty, maps};
}

GlowObjectAccumulator::GlowObjectAccumulator() : black(MakeGlowProperties(nullptr)) {}

// Black that is added to what is there changes nothing. Running lights and bolts are such shapes.
static bool IsInvisibleInBlack(const NiPropertyState& properties)
{
    const auto* const alpha = properties.Get<NiAlphaProperty>();
    return alpha && alpha->GetBlend() && alpha->GetDestination() == NiAlphaProperty::ALPHA_ONE;
}

// The renderer takes the next shape's own properties and lights afresh, so nothing has to be put back.
bool GlowObjectAccumulator::RegisterObject(NiGeometry& shape, float)
{
    // A mark overrules the blend test, so an additive shape can still be included. One without
    // replacements is drawn with its own properties.
    const GlowPass* const mark = shape.FindExtraData<GlowPass>();
    if (mark ? mark->skip : IsInvisibleInBlack(renderer->GetPropertyState()))
        return true;
    for (NiProperty* property : mark ? mark->properties : black)
        renderer->ChangePropertyState().Set(property);
    renderer->SetEffectState(nullptr);
    shape.Draw(*renderer);
    return true;
}

// -- GlowAccumulator --------------------------------------------------------------------------------------------------

NiPointer<GlowAccumulator> GlowAccumulator::Create(NiRenderer& renderer)
{
    constexpr int sizes[] = {256, 128, 64, 32, 256};
    const NiPointer<GlowAccumulator> glow = new GlowAccumulator(renderer);
    for (std::size_t i = 0; i < glow->targets.size(); ++i) {
        glow->targets[i] = renderer.CreateRenderTarget(sizes[i], sizes[i]);
        // The pointers release the images made so far.
        if (!glow->targets[i])
            return nullptr;
    }
    // The quads refer to the textures and widths of the targets, so the targets must exist first.
    glow->BuildShapes();
    return glow;
}

void GlowAccumulator::BuildShapes()
{
    const auto texelSize = [](const NiRenderTarget* target) { return 1 / static_cast<float>(target->GetWidth()); };
    const BlurRecipe& recipe = renderer->GetTargetBits() == 16 ? CHEAP_BLUR : FINE_BLUR;
    // The fine blur weights the images of 32, 64 and 128 texels by 1.2, 0.3 and 0.075, so the
    // widest blur counts most.
    float weight = recipe.strength;
    for (std::size_t i = 0; i < LEVELS; ++i) {
        reductions[i] = CreateScreenQuads(*targets[i], {REDUCTION_TAPS, recipe.reductionTaps},
                                          texelSize(targets[i + 1]), recipe.reductionGain);
        // Index 0 reads the smallest image, targets[3], and index 2 reads targets[1]. The
        // unreduced glow image is not added.
        enlargements[i] = CreateScreenQuads(*targets[LEVELS - i], {ENLARGEMENT_TAPS, recipe.enlargementTaps},
                                            texelSize(targets.back()), weight);
        weight *= recipe.falloff;
    }
    overlay = CreateScreenQuads(*targets.back(), {ENLARGEMENT_TAPS, 1}, 0, 1);
    // Screen blending gives s + d * (1 - s) for a source s and a frame d: 0.5 over 0.5 becomes
    // 0.75, and the sum never passes 1.
    overlay->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_INVDESTCOLOR, NiAlphaProperty::ALPHA_ONE));
}

void GlowAccumulator::BeginGlowImage() { renderer->SetRenderTarget(targets.front()); }

void GlowAccumulator::RenderGlowObjects(NiCamera& camera, bool clear)
{
    // This reference keeps the usual accumulator alive while another one is set.
    const NiPointer<NiAccumulator> usual = renderer->GetAccumulator();
    renderer->SetAccumulator(objectAccumulator);
    renderer->SetBackgroundColor(NiColor::BLACK);
    // Clearing only the depth lets a later depth pass draw over the glow of the earlier ones.
    camera.Clear(clear ? NiRenderer::CLEAR_ALL : NiRenderer::CLEAR_DEPTH);
    camera.Draw();
    renderer->SetAccumulator(usual);
}

void GlowAccumulator::EndGlowImage()
{
    // DrawInto clears to this colour and then adds, so anything but black would brighten the
    // result.
    renderer->SetBackgroundColor(NiColor::BLACK);
    for (std::size_t i = 0; i < LEVELS; ++i)
        DrawInto(*targets[i + 1], {&reductions[i], 1});
    // The enlargements share one call, because a second one would clear the sum of the first.
    DrawInto(*targets.back(), enlargements);
    renderer->SetRenderTarget(nullptr);
}

void GlowAccumulator::DrawInto(NiRenderTarget& target, std::span<const NiPointer<NiTriShape>> shapes)
{
    renderer->SetRenderTarget(&target);
    renderer->Clear(NiRenderer::CLEAR_COLOR);
    renderer->BeginFrame();
    renderer->BeginScreenSpace();
    for (NiTriShape* shape : shapes)
        renderer->Draw(*shape);
    renderer->EndScreenSpace();
    renderer->EndFrame();
}

void GlowAccumulator::Composite()
{
    renderer->BeginScreenSpace();
    renderer->Draw(*overlay);
    renderer->EndScreenSpace();
}
