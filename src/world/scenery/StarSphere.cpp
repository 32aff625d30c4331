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
    pixelWidth = texture ? static_cast<float>(texture->GetWidth()) : 0;
}

NiPointer<NiTriShape> StarSphere::BuildGeometry()
{
    scale = 0; // the new coordinates are those of the whole texture
    constexpr float pi = std::numbers::pi_v<float>;
    const NiPointer<NiAlphaProperty> alpha =
        new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_INVSRCALPHA);
    const auto filter = static_cast<NiTextureModeProperty::Filter>(g_kImageManager.GetDefaultFilterMode());
    return BuildPatch({2 * pi, pi, {1, 0.5f}}, *alpha, filter);
}

void StarSphere::UpdateForCamera(const NiCamera& camera)
{
    constexpr float LEAST_CHANGE = 2;
    auto* const shape = NiDynamicCast<NiTriShape>(GetNiObject());
    const NiFrustum& frustum = camera.GetFrustum();
    const float halfAngle = std::atan((frustum.m_fRight - frustum.m_fLeft) * 0.5f);
    if (!shape || pixelWidth <= 0 || halfAngle <= 0)
        return;
    const float turns = halfAngle / (2 * std::numbers::pi_v<float>);
    const float wanted = 0.6f * static_cast<float>(NiRenderer::GetCurrentWidth()) / (turns * pixelWidth);
    if (std::abs(scale - wanted) <= LEAST_CHANGE)
        return;
    scale = wanted;
    NiTriShapeData& data = *shape->GetData();
    const auto drawn = data.GetTextures(0), unscaled = data.GetTextures(1);
    for (std::size_t i = 0; i < drawn.size(); ++i)
        drawn[i] = unscaled[i] * scale;
    data.Revise();
}

void StarSphere::Fields(Record& record)
{
    BackdropSphere::Fields(record);
    record.Values(pixelWidth);
}
