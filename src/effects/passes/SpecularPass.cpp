#include "effects/passes/SpecularPass.h"

#include "effects/RenderState.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiLight.h"
#include "models/ModelTree.h"
#include "world/lod/LODModelManager.h"

#include <algorithm>

namespace {

struct Highlight {
    NiPoint3 halfVector; // between the directions to the light and to the viewer, in the world
    NiColor color;
    float intensity;
};

// The first light replaces the colours. The highlight is a copy, so that the compiler can keep it in registers.
template <bool IS_FIRST> void AddHighlight(Highlight highlight, const NiTriShape& shape, std::span<NiColorA> colors)
{
    const NiPoint3 halfVector = shape.GetWorld().rotation.TransposeTimes(highlight.halfVector);
    const NiPoint3* normal = shape.GetData()->GetNormals().data();
    for (NiColorA& color : colors) {
        float power = std::max(halfVector.Dot(*normal++), 0.0f);
        power *= power, power *= power, power *= power, power *= power; // to the 16th
        NiColor sum = highlight.color * std::min(power * highlight.intensity, 1.0f);
        if constexpr (!IS_FIRST)
            sum = sum + color.Opaque();
        color = {sum.r, sum.g, sum.b, 0};
    }
}

// The hull's alpha counts too, so that a cloaking ship loses its highlights.
void TintHighlights(std::span<const NiColorA> tints, std::span<NiColorA> colors)
{
    for (std::size_t i = 0; i < tints.size(); ++i) {
        const NiColor tint = tints[i].Opaque() * tints[i].a;
        NiColorA& color = colors[i];
        color = {std::min(color.r, 1.0f) * tint.r, std::min(color.g, 1.0f) * tint.g, std::min(color.b, 1.0f) * tint.b,
                 0};
    }
}

} // namespace

void SpecularPass::SetKsInTree(NiAVObject* tree, float ks)
{
    ForEachObject(tree, [ks](NiAVObject& object) {
        if (auto* const pass = NiDynamicCast<SpecularPass>(&object))
            pass->ks = ks;
    });
}

bool SpecularPass::IsWanted() const { return lights && g_kLODModelManager.AreSpecularMapsEnabled(); }

NiPointer<NiTriShape> SpecularPass::CreateCopy(NiTriShape& shape) const
{
    const auto* const maps = shape.GetProperty<NiMultiTextureProperty>();
    NiImage* const gloss = maps ? maps->maps[NiMultiTextureProperty::GLOSS].image.Get() : nullptr;
    const NiTriShapeData& data = *shape.GetData();
    if (!gloss || data.GetNormals().empty())
        return nullptr;
    const NiPointer<NiTriShape> copy =
        new NiTriShape(CopyVertices(data), {data.GetTriangles().begin(), data.GetTriangles().end()});
    RenderState::MakeLuminous(*copy, RenderState::Blend::ADDITIVE);
    RenderState::SetTexture(*copy, gloss, NiTextureModeProperty::WRAP_S_WRAP_T, NiTextureModeProperty::FILTER_TRILERP);
    copy->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_ONE, NiAlphaProperty::ALPHA_ONE));
    return copy;
}

bool SpecularPass::UpdateCopies(const NiCamera& camera)
{
    constexpr float faintest = 8.0f / 255;
    int lightCount = 0;
    for (const NiLight* light : lights->GetLights()) {
        Highlight highlight{-(light->GetWorldDirection() + camera.GetWorldDirection()), light->GetDiffuse(),
                            light->GetDimmer() * ks};
        if (light->GetKind() != NiLight::Kind::DIRECTIONAL || !light->IsOn() || highlight.intensity <= faintest ||
            highlight.halfVector.Unitize() <= 0.0001f)
            continue;
        const auto add = lightCount == 0 ? AddHighlight<true> : AddHighlight<false>;
        for (const PassEntry& entry : entries)
            add(highlight, *entry.source, entry.copy->GetData()->GetColors());
        ++lightCount;
    }
    if (lightCount == 0)
        return false;
    for (const PassEntry& entry : entries) {
        TintHighlights(entry.source->GetData()->GetColors(), entry.copy->GetData()->GetColors());
        entry.copy->GetData()->Revise();
    }
    return true;
}
