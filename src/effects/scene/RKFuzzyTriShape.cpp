/*
 * Recomputes vertex alpha from the view direction before each draw, so that a mesh fades out
 * toward its silhouette.
 */
#include "effects/scene/RKFuzzyTriShape.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/scene/NiCamera.h"

#include <algorithm>

NI_CREATE_CLONE(RKFuzzyTriShape)

std::span<float> RKFuzzyTriShape::GetVertexFactors()
{
    if (!GetData() || factors.size() != GetData()->GetVertices().size())
        ResetVertexFactors();
    return factors;
}

void RKFuzzyTriShape::ResetVertexFactors() { factors.assign(GetData() ? GetData()->GetVertices().size() : 0, 1.0f); }

void RKFuzzyTriShape::UpdateVertexAlpha(const NiCamera& camera)
{
    NiTriShapeData* const mesh = GetData();
    if (!mesh || mesh->GetNormals().empty() || mesh->GetColors().empty())
        return;
    // Turned into the mesh's own space once, so that the normals need no transform in the loop.
    const NiPoint3 toViewer = GetWorld().rotation.TransposeTimes(-camera.GetWorldDirection());
    const std::span<const float> scales = GetVertexFactors();
    const std::span<const NiPoint3> normals = mesh->GetNormals();
    const std::span<NiColorA> colors = mesh->GetColors();
    for (std::size_t i = 0; i < colors.size(); ++i) {
        const float facing = toViewer.Dot(normals[i]) * scales[i];
        const float squared = facing * facing;
        // A facing of 0.5 gives 0.0625. The sign is tested because an even power would make
        // vertices that face away opaque again; the upper limit matters for factors above 1.
        colors[i].a = facing > 0 ? std::min(squared * squared, 1.0f) : 0;
    }
    mesh->Revise();
}

bool RKFuzzyTriShape::PreDisplay(NiCamera& camera)
{
    UpdateVertexAlpha(camera);
    return NiTriShape::PreDisplay(camera);
}
