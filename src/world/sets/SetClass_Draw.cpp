#include "world/sets/SetClass.h"
#include "effects/passes/GlowAccumulator.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiProperty.h"
#include "framework/GameClock.h"
#include "ui/drawing/RKIconManager.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectClass.h"
#include "world/scenery/StarSphere.h"
#include "world/sets/SceneCulling.h"
#include "world/sets/SceneFog.h"

#include <algorithm>
#include <limits>

// Rendering a set. Depth precision is poor far away, so a hull two units off and a planet at 8,000 cannot share one
// depth range: when there is a gap between near and far objects, each range is drawn in its own pass, the far one
// first.

struct DepthPass {
    NiAVObject* scene;
    float nearPlane, farPlane;
    bool newDepths; // clears the depth buffer first
};

constexpr float NO_LIMIT = std::numeric_limits<float>::max();
constexpr float FARTHEST_SINGLE_PASS = 10000;

static void Aim(NiCamera& camera, const DepthPass& pass)
{
    camera.SetScene(pass.scene);
    const float farPlane = std::max(pass.farPlane, 2 * pass.nearPlane);
    camera.SetFrustum(CameraObjectClass::WithPlanes(camera.GetFrustum(), pass.nearPlane, farPlane));
    camera.Update(gameClock.gameTime);
}

void SetClass::UpdateSceneIfDirty()
{
    if (std::exchange(sceneRootDirty, false))
        roots[SCENE]->Update(gameClock.gameTime);
}

void SetClass::Render()
{
    UpdateSceneIfDirty();
    if (NiCamera* camera = GetActiveNiCamera())
        RenderFromCamera(camera, true, true, true);
}

// Marks what the fog hides, and returns the distance beyond which nothing is visible.
float SetClass::HideInFog(const NiCamera& camera, std::uint32_t mark)
{
    SceneFog* const cloud = nebula ? nebula->GetSceneFog() : nullptr;
    const float limit = cloud ? cloud->UpdateForCamera(camera) : NO_LIMIT;
    if (!cloud || limit <= cloud->GetVisibility())
        return limit;
    const NiPoint3& eye = camera.GetWorldLocation();
    for (const Root root : {SCENE, EFFECT})
        for (const auto& child : roots[root]->GetChildren()) {
            if (!child || child == nebula->GetNode())
                continue;
            const NiBound& bound = child->GetWorldBound();
            const float radius = root == SCENE ? bound.radius : 0; // of an object its nearest point counts
            if (!cloud->IsWithinVisibility(bound.center + (eye - bound.center).Unitized() * radius, eye))
                child->SetCullMark(mark);
        }
    return limit;
}

// The passes of this frame, in order.
std::span<const DepthPass> SetClass::PlanPasses(const NiCamera& camera, std::uint32_t mark, float limit)
{
    static DepthPass passes[3];
    const float sky = roots[BACKDROP]->GetWorldBound().radius * SceneCulling::MARGIN;
    const float visibility = limit < NO_LIMIT ? nebula->GetSceneFog()->GetVisibility() : 0;
    float farthest = limit;
    if (limit >= 4 * visibility) { // deeper in the fog there is little to see
        SceneCulling culling(camera, mark, limit);
        culling.Add(*roots[SCENE]);
        culling.Add(*roots[EFFECT]);
        const DepthSplit depths = DepthSplit::Find(culling.GetIntervals(), splitDistance);
        farthest = std::min(depths.farthest, limit);
        if (depths.isSplit && splitEnabled && splitLargeZRenders) {
            roots[BACKDROP]->SetCullMark(mark); // it has a pass of its own
            passes[0] = {roots[BACKDROP], 1, sky, false};
            passes[1] = {topRoot, depths.cut, farthest, true};
            passes[2] = {topRoot, 1, depths.cut, true};
            return passes;
        }
    }
    farthest = std::min(farthest, FARTHEST_SINGLE_PASS);
    passes[0] = {topRoot, 1, limit > visibility ? std::max(farthest, sky) : farthest, false};
    return {passes, 1};
}

// Brings up to date what depends on the camera, and what has changed since the last draw.
void SetClass::PrepareForCamera(NiCamera& camera)
{
    const float time = gameClock.gameTime;
    const bool areLightsDirty = std::exchange(lightsDirty, false);
    if (std::exchange(propertiesDirty, false))
        topRoot->UpdateProperties(); // with the lights
    else if (areLightsDirty)
        topRoot->UpdateEffects();
    camera.Update(0);
    // Sky and foreground go with the eye, but do not turn with it.
    for (const Root root : {BACKDROP, FOREGROUND}) {
        roots[root]->SetTranslation(camera.GetWorldLocation());
        roots[root]->Update(time);
    }
    roots[EFFECT]->Update(time);
    if (starSphere)
        starSphere->UpdateForCamera(camera);
}

void SetClass::RenderFromCamera(NiCamera* camera, bool clearColor, bool present, bool drawInterface)
{
    NiRenderer* const renderer = camera ? camera->GetRenderer() : nullptr;
    if (!renderer)
        return;
    PrepareForCamera(*camera);
    renderer->ClearCullMarks();
    const float limit = HideInFog(*camera, renderer->GetCullMark());
    const std::span<const DepthPass> passes = PlanPasses(*camera, renderer->GetCullMark(), limit);
    camera->SetFogEnd(limit < NO_LIMIT ? limit : 0); // the same for all passes
    if (clearColor)
        renderer->WaitForPreviousFrame();
    const bool glows = glowEnabled && glowIntensity > 0 && glowImage;
    if (glows)
        MakeGlowImage(*camera, passes);
    DrawPasses(*camera, passes, clearColor);
    camera->SetFogEnd(0);

    if (glows) {
        renderer->BeginFrame(camera);
        glowImage->Composite();
        renderer->EndFrame();
    }
    if (drawInterface)
        g_kIconManager.Draw();
    if (present)
        renderer->Present();
}

// Lens flares hang in the foreground, and fade by what the main view shows, so only the fog is left of that.
void SetClass::RenderOutside(NiCamera& camera, std::span<const NiViewport> windows, const ObjectClass& ship)
{
    NiRenderer& renderer = *camera.GetRenderer();
    const NiFrustum whole = camera.GetFrustum();
    const float width = whole.m_fRight - whole.m_fLeft, height = whole.m_fTop - whole.m_fBottom;
    const SceneFog* const cloud = nebula ? nebula->GetSceneFog() : nullptr;
    PrepareForCamera(camera);
    renderer.WaitForPreviousFrame();
    for (const NiViewport& window : windows) {
        NiFrustum part = whole;
        part.m_fLeft = whole.m_fLeft + width * window.left, part.m_fRight = whole.m_fLeft + width * window.right;
        part.m_fBottom = whole.m_fBottom + height * window.bottom, part.m_fTop = whole.m_fBottom + height * window.top;
        camera.SetFrustum(part);
        camera.SetViewport(window);
        camera.Update(0);

        renderer.ClearCullMarks();
        const std::uint32_t mark = renderer.GetCullMark();
        ship.GetNode()->SetCullMark(mark);
        roots[EFFECT]->SetCullMark(mark);
        for (const auto& child : roots[FOREGROUND]->GetChildren())
            if (child && (!cloud || child != cloud->GetWisps()))
                child->SetCullMark(mark);
        const float limit = HideInFog(camera, mark);
        const std::span<const DepthPass> passes = PlanPasses(camera, mark, limit);
        camera.SetFogEnd(limit < NO_LIMIT ? limit : 0);
        DrawPasses(camera, passes, true);
    }
}

void SetClass::DrawPasses(NiCamera& camera, std::span<const DepthPass> passes, bool clearColor)
{
    NiRenderer& renderer = *camera.GetRenderer();
    const NiFrustum frustum = camera.GetFrustum();
    renderer.SetBackgroundColor(backgroundColor);
    renderer.Clear(clearColor ? NiRenderer::CLEAR_ALL : NiRenderer::CLEAR_DEPTH, camera.GetViewport());
    for (const DepthPass& pass : passes) {
        if (pass.newDepths)
            renderer.Clear(NiRenderer::CLEAR_DEPTH, camera.GetViewport());
        Aim(camera, pass);
        camera.Draw();
    }
    camera.SetScene(topRoot);
    camera.SetFrustum(CameraObjectClass::WithPlanes(frustum, frustum.m_fNear, frustum.m_fFar));
}

// Fog does not dim glow, and the glow image is filled completely, whatever the camera's viewport.
void SetClass::MakeGlowImage(NiCamera& camera, std::span<const DepthPass> passes)
{
    const bool hadFog = fog->GetFog();
    const NiViewport viewport = camera.GetViewport();
    fog->SetFog(false);
    camera.SetViewport({});
    glowImage->BeginGlowImage();
    for (const DepthPass& pass : passes) {
        Aim(camera, pass);
        glowImage->RenderGlowObjects(camera, &pass == passes.data());
    }
    glowImage->EndGlowImage();
    camera.SetViewport(viewport);
    fog->SetFog(hadFog);
}
