/*
 * Covers the whole sphere with stars and rescales their texture coordinates for the camera that is
 * about to draw. `BuildGeometry` makes two meshes, and `UpdateForCamera` switches the shape
 * between them, recomputing one only when neither suits the view.
 */
#include "world/scenery/StarSphere.h"

#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "framework/objects/Record.h"
#include "models/ImageManagerClass.h"

#include <cmath>
#include <numbers>

void StarSphere::SetTextureFileName(const char* name)
{
    if (!name) {
        textureFile = nullptr;
        return;
    }
    BackdropSphere::SetTextureFileName(name);
    // Zero, when there is no image, makes `UpdateForCamera` return early.
    pixelWidth = texture ? static_cast<float>(texture->GetWidth()) : 0;
}

NiPointer<NiTriShape> StarSphere::BuildGeometry()
{
    constexpr float pi = std::numbers::pi_v<float>;
    const NiPointer<NiAlphaProperty> alpha =
        new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_INVSRCALPHA);
    const auto filter = static_cast<NiTextureModeProperty::Filter>(g_kImageManager.GetDefaultFilterMode());
    // v runs half as far as u, because pole to pole is half a turn. The spans, tiles and blend
    // modes of the base class play no part here.
    const NiPointer<NiTriShape> shape = BuildPatch({2 * pi, pi, {1, 0.5f}}, *alpha, filter);
    const NiTriShapeData& mesh = *shape->GetData();
    const auto triangles = mesh.GetTriangles();
    meshes = {ScaledMesh{shape->GetData()},
              ScaledMesh{new NiTriShapeData(mesh.GetArrays(), {triangles.begin(), triangles.end()})}};
    return shape;
}

void StarSphere::UpdateForCamera(const NiCamera& camera)
{
    constexpr float LEAST_CHANGE = 2;
    auto* const shape = NiDynamicCast<NiTriShape>(GetNiObject());
    const NiFrustum& frustum = camera.GetFrustum();
    const float halfAngle = std::atan((frustum.m_fRight - frustum.m_fLeft) * 0.5f);
    // The shape must still hold the mesh that is first in `meshes`, or the swap below would mix up
    // which one is drawn.
    if (!shape || shape->GetData() != meshes[0].data || pixelWidth <= 0 || halfAngle <= 0)
        return;
    const float turns = halfAngle / (2 * std::numbers::pi_v<float>);
    // A frustum from -1 to 1 has a half angle of 45 degrees, 0.125 turns; with 1024 pixels across
    // and a texture of 256, the scale is 19.2. Zooming in raises it.
    const float scale = 0.6f * static_cast<float>(NiRenderer::GetCurrentWidth()) / (turns * pixelWidth);
    const auto fits = [scale](const ScaledMesh& mesh) { return std::abs(mesh.scale - scale) <= LEAST_CHANGE; };
    if (fits(meshes[0]))
        return;
    std::swap(meshes[0], meshes[1]);
    NiTriShapeData& mesh = *meshes[0].data;
    if (!fits(meshes[0])) {
        meshes[0].scale = scale;
        // Starting from the unscaled second set keeps rounding errors from adding up.
        const auto drawn = mesh.GetTextures(0), unscaled = mesh.GetTextures(1);
        for (std::size_t i = 0; i < drawn.size(); ++i)
            drawn[i] = unscaled[i] * scale;
        mesh.Revise();
    }
    shape->SetData(&mesh);
}

void StarSphere::Fields(Record& record)
{
    BackdropSphere::Fields(record);
    record.Values(pixelWidth);
}
