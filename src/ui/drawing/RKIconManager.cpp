/*
 * Takes the interface from registered loaders to drawn quads. GetIconGroup runs a loader on first
 * use, its script fills a group from the textures cached here, CreateIconPoly puts the icons into
 * batches, and Draw has the root window draw them. The lists hold bare pointers, and a group takes
 * itself off through Unlist. Where groups change under quads, the order is to release the quads,
 * change the groups, then lay out again.
 */
#include "ui/drawing/RKIconManager.h"

#include "engine/renderer/NiRenderer.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/Path.h"
#include "ui/RKRootPane.h"
#include "ui/drawing/RKFontManager.h"

#include <algorithm>

RKIconManager& g_kIconManager = *new RKIconManager;

// -- Groups -----------------------------------------------------------------------------------------------------------

void RKIconManager::RegisterIconGroup(const char* name, const char* module, const char* function)
{
    if (name && module && function)
        loaders.push_back({name, module, function});
}

void RKIconManager::AddIconGroup(RKIconGroup* group)
{
    if (!group || !group->GetName() || FindGroup(group->GetName()))
        return;
    groups.push_back(group);
    group->Keep();
}

RKIconGroup* RKIconManager::FindGroup(std::string_view name) const
{
    const auto found = std::ranges::find_if(groups, [name](const RKIconGroup* group) { return group->IsCalled(name); });
    return found == groups.end() ? nullptr : *found;
}

RKIconGroup* RKIconManager::GetIconGroup(const char* name)
{
    if (!name)
        return nullptr;
    const auto found = std::ranges::find(loaders, std::string_view(name), &RKIconGroupLoader::name);
    if (found == loaders.end())
        return nullptr;
    if (RKIconGroup* group = FindGroup(name))
        return group;
    // A longer list may be moved, which would leave found pointing at nothing.
    const RKIconGroupLoader loader = *found; // it may register others
    loader.Load();
    // Null when the function failed or added no group under this name.
    return FindGroup(loader.name);
}

bool RKIconManager::DeleteIconGroup(const char* name)
{
    // A group not loaded yet is loaded first; if that fails, its loader stays registered and the
    // answer is false.
    RKIconGroup* const group = GetIconGroup(name);
    if (!group)
        return false;
    loaders.erase(std::ranges::find(loaders, group->GetName(), &RKIconGroupLoader::name));
    g_kRootWindow.ReleaseQuads();
    group->Delete();
    g_kRootWindow.Layout();
    return true;
}

void RKIconManager::Purge()
{
    // Delete takes the group off the list, so the loop needs a copy. The loaders stay, which is
    // what allows loading again.
    for (RKIconGroup* group : std::vector(groups))
        if (!group->IsUsed())
            group->Delete();
}

void RKIconManager::ReloadIconGroups()
{
    g_kRootWindow.ReleaseQuads();
    SetScreenSize(NiRenderer::GetCurrentWidth(), NiRenderer::GetCurrentHeight());
    // Without this, Load would return at once for functions that failed before.
    RKIconGroupLoader::ForgetFailures();
    std::erase_if(textures, [](const auto& entry) { return !entry.second; }); // it may be there now
    for (const RKIconGroupLoader& loader : std::vector(loaders)) {
        RKIconGroup* const group = GetIconGroup(loader.name.c_str());
        if (!group)
            continue;
        // The group is refilled in place, so that pointers which users hold stay good.
        group->Reset();
        loader.Load(group);
    }
    // Scaled sizes have no loader, so the loop above misses them; it has to come first, as they
    // are copied from what it loads.
    g_kFontManager.RefillScaledGroups();
    g_kRootWindow.Layout();
}

NiImage* RKIconManager::GetTexture(const char* file, bool mipMaps)
{
    const std::string path = ResolvePath(file);
    const auto known = textures.find(path);
    // A null entry is found as well, so a missing file is not tried again until ReloadIconGroups
    // drops the entry. The mipMaps of the first request holds for later ones.
    if (known != textures.end())
        return known->second;
    const NiPointer<NiImage> image = NiImage::Create(file, mipMaps);
    if (image)
        image->SetIgnoresSizeCap(true);
    else
        DebugOutput(Format("The icons' texture %s cannot be read.\n", file));
    // The map's reference keeps the image alive after the local pointer is gone.
    return textures[path] = image;
}

void RKIconManager::Clear()
{
    ForgetAll();
    camera = nullptr;
    textures.clear();
}

void RKIconManager::ForgetAll()
{
    loaders.clear();
    for (RKIconGroup* group : std::vector(groups))
        group->Delete();
    RKIconGroupLoader::ForgetFailures();
}

// -- Screen -----------------------------------------------------------------------------------------------------------

void RKIconManager::SetDisplayInfo(NiCamera* newCamera, float newScale)
{
    if (newCamera) {
        camera = newCamera;
        const NiRenderer* const renderer = camera->GetRenderer();
        SetScreenSize(renderer ? renderer->GetScreenWidth() : NiRenderer::GetCurrentWidth(),
                      renderer ? renderer->GetScreenHeight() : NiRenderer::GetCurrentHeight());
    }
    scale = newScale;
}

void RKIconManager::SetScreenSize(int width, int height)
{
    screenWidth = static_cast<float>(width);
    screenHeight = static_cast<float>(height);
    // The adjustment is a fraction of the screen, so a new size means working it out again.
    SetPixelCenterAdj(pixelCenterAdjustment);
}

void RKIconManager::SetPixelCenterAdj(float pixels)
{
    pixelCenterAdjustment = pixels;
    // Half a pixel on a screen 1000 wide gives 0.0005; a size of 0 gives 0 instead of a division
    // by zero.
    adjustment = {screenWidth > 0 ? pixels / screenWidth : 0, screenHeight > 0 ? pixels / screenHeight : 0};
}

// -- Quads and drawing ------------------------------------------------------------------------------------------------

std::unique_ptr<RKIconPoly> RKIconManager::CreateIconPoly(RKIconBatchList* batches, const RKIconLocation* icon,
                                                          const RKRect& rect, const NiColorA& color, IconClamp clamp,
                                                          NiPoint2 shown) const
{
    if (!icon || !batches || !camera || !(screenWidth > 0 && screenHeight > 0))
        return nullptr;
    RKIconBatch& batch = batches->GetBatch(*icon->texture, clamp, icon->isGlyph);
    if (shown == NiPoint2{1, 1})
        return batch.AddPoly(rect, icon->corners, color);
    const auto& [topLeft, bottomLeft, bottomRight, topRight] = icon->corners;
    // Taken along the icon's own edges rather than as u and v, which also suits turned icons. For
    // an icon from 0.25 to 0.75, a shown.x of 0.5 puts the right edge at 0.5, and 1.5 puts it at
    // 1.
    const NiPoint2 across = (topRight - topLeft) * shown.x, down = (bottomLeft - topLeft) * shown.y;
    return batch.AddPoly(rect, {{topLeft, topLeft + down, topLeft + down + across, topLeft + across}}, color);
}

void RKIconManager::Draw()
{
    // Not the camera's own renderer: it may be one that is gone.
    NiRenderer* const renderer = NiRenderer::GetCurrent();
    if (!camera || !renderer)
        return;
    renderer->BeginFrame(camera);
    renderer->BeginScreenSpace();
    g_kRootWindow.Draw(*renderer);
    renderer->EndScreenSpace();
    renderer->EndFrame();
}
