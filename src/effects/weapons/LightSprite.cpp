/*
 * Builds a camera-facing flare and fades it by what stands between it and the camera. The base
 * class supplies the two tests and the setter, and the subclasses' PreDisplay steps the visibility
 * up or down before handing on to the base. The visibility has no field of its own: it is the
 * alpha of the vertex colours, read back from the first one. A flare starts dark, and so does one
 * that is restarted.
 */
#include "effects/weapons/LightSprite.h"

#include "effects/Quads.h"
#include "effects/RenderState.h"
#include "effects/passes/GlowPass.h"
#include "effects/scene/LineOfSight.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "models/ImageManagerClass.h"
#include "world/objects/ObjectClass.h"

#include <algorithm>

LightSprite::LightSprite(ObjectClass& owner_, const NiColorA& outerColor, const NiColorA& innerColor)
    : NiBillboardNode(RIGID_FACE_CAMERA), owner(&owner_)
{
    NiVertexArrays arrays;
    Quads::AddSquare(arrays, 1.5f);
    Quads::AddSquare(arrays, 1);
    arrays.colors.resize(4, outerColor);
    // Growing from 4 to 8 keeps the first four entries, so the larger square stays in the outer
    // colour and the smaller one gets the inner.
    arrays.colors.resize(8, innerColor);
    squares = new NiTriShape(std::move(arrays), Quads::MakeTriangles(2));
    RenderState::SetTexture(*squares, g_kImageManager.GetImage("Data/Textures/Tactical/PhaserLights.tga"),
                            NiTextureModeProperty::CLAMP_S_CLAMP_T, NiTextureModeProperty::FILTER_BILERP);
    RenderState::MakeLuminous(*squares, RenderState::Blend::ADDITIVE);
    squares->AttachProperty(new NiZBufferProperty(false, false));
    GlowPass::Include(*squares);
    AttachChild(squares);
    SetVisibility(0);
}

bool LightSprite::IsInFrontOf(const NiCamera& camera) const
{
    return (GetWorld().translation - camera.GetWorldLocation()).Dot(camera.GetWorldDirection()) > 0;
}

bool LightSprite::IsBlocked(const NiCamera& camera) const
{
    const SetClass* const set = owner ? owner->GetContainingSet() : nullptr;
    return set && IsLineOfSightBlocked(*set, camera.GetWorldLocation(), GetWorld().translation + testOffset);
}

void LightSprite::SetVisibility(float visibility)
{
    for (NiColorA& color : squares->GetData()->GetColors())
        color.a = std::clamp(visibility, 0.0f, 1.0f);
    squares->GetData()->Revise();
}

void PhaserLightSprite::Restart()
{
    isFirstTest = true;
    SetVisibility(0);
}

void PhaserLightSprite::OnUpdate(float time)
{
    // Before the first test lastTime may be long out of date, so the gap is dropped instead of
    // being counted.
    timeSinceTest = isFirstTest ? 0 : timeSinceTest + time - lastTime;
    lastTime = time;
}

bool PhaserLightSprite::PreDisplay(NiCamera& camera)
{
    constexpr float testInterval = 1.0f / 15, fadeTime = 0.2f;
    if ((isFirstTest || timeSinceTest > testInterval) && IsInFrontOf(camera)) {
        // A first test steps by 1, which the clamp turns into fully lit or fully dark. Later a gap
        // of 0.1 seconds moves the alpha by 0.5.
        const float step = isFirstTest ? 1 : timeSinceTest / fadeTime;
        SetVisibility(GetVisibility() + (IsBlocked(camera) ? -step : step));
        isFirstTest = false;
        timeSinceTest = 0;
    }
    return LightSprite::PreDisplay(camera);
}

bool TractorLightSprite::PreDisplay(NiCamera& camera)
{
    constexpr float step = 0.15f;
    const NiRenderer* const renderer = camera.GetRenderer();
    // PreDisplay may run more than once in a frame; comparing frame numbers keeps that to one
    // step.
    if (renderer && renderer->GetFrameNumber() != testedFrame && IsInFrontOf(camera)) {
        testedFrame = renderer->GetFrameNumber();
        SetVisibility(GetVisibility() + (IsBlocked(camera) ? -step : step));
    }
    return LightSprite::PreDisplay(camera);
}
