#include "effects/passes/MotionBlurPass.h"

#include "engine/meshes/NiTriShapeDynamicData.h"
#include "framework/GameClock.h"
#include "world/lod/LODModelManager.h"

namespace {

// Moves the vertices that face away from the motion back by the offset, and keeps the triangles that touch one.
void StretchRearSide(const NiTriShapeData& from, NiTriShapeDynamicData& to, const NiPoint3& offset)
{
    constexpr float baseAlpha = 0.3f;
    const auto positions = from.GetVertices(), normals = from.GetNormals();
    const auto tints = from.GetColors();
    const auto stretched = to.GetVertices();
    const auto colors = to.GetColors();
    for (std::size_t i = 0; i < positions.size(); ++i) {
        const bool trails = normals[i].Dot(offset) < 0;
        stretched[i] = trails ? positions[i] - offset : positions[i];
        colors[i] = tints.empty() ? NiColorA::WHITE : tints[i];
        colors[i].a = trails ? 0 : baseAlpha;
    }
    NiTriangle* const kept = to.GetTriangles().data();
    int count = 0;
    for (const NiTriangle& triangle : from.GetTriangles())
        if (triangle[0] != triangle[1] && colors[triangle[0]].a * colors[triangle[1]].a * colors[triangle[2]].a == 0)
            kept[count++] = triangle;
    to.SetActive(to.GetVertexCount(), count);
}

} // namespace

bool MotionBlurPass::IsWanted() const
{
    constexpr float slowestBlurred = 12;
    return g_kLODModelManager.IsMotionBlurEnabled() && source->GetWorldVelocity().Length() > slowestBlurred;
}

NiPointer<NiTriShape> MotionBlurPass::CreateCopy(NiTriShape& shape) const
{
    const NiTriShapeData& data = *shape.GetData();
    if (data.GetNormals().empty())
        return nullptr;
    NiVertexArrays arrays = CopyVertices(data);
    arrays.normals = data.GetArrays().normals;
    const NiPointer<NiTriShape> copy = new NiTriShape(
        new NiTriShapeDynamicData(std::move(arrays), std::vector<NiTriangle>(data.GetTriangles().size())));
    for (const int type : {NiProperty::TEXTURE, NiProperty::MULTI_TEXTURE})
        if (NiProperty* const property = shape.GetProperty(type))
            copy->AttachProperty(property);
    copy->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_INVSRCALPHA));
    copy->AttachProperty(new NiTextureModeProperty(NiTextureModeProperty::WRAP_S_WRAP_T,
                                                   NiTextureModeProperty::FILTER_TRILERP,
                                                   NiTextureModeProperty::APPLY_HIGHLIGHT));
    copy->AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_AMB_DIFF));
    return copy;
}

bool MotionBlurPass::UpdateCopies(const NiCamera&)
{
    // The smear covers the last twentieth of a second, and pulses by a tenth.
    const NiPoint3 motion = source->GetWorldVelocity();
    const NiPoint3 smear = (motion - motion.Unitized() / 3) * (0.05f * (1 + 0.1f * std::sin(5 * gameClock.gameTime)));
    for (const PassEntry& entry : entries) {
        const NiTransform& placed = entry.source->GetWorld();
        StretchRearSide(*entry.source->GetData(), static_cast<NiTriShapeDynamicData&>(*entry.copy->GetData()),
                        placed.scale > 0 ? placed.rotation.TransposeTimes(smear) / placed.scale : NiPoint3());
    }
    return true;
}
