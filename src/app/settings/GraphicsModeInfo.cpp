/*
 * Keeps the one current display mode and derives from a mode's size which icons and layout it
 * uses. `BuildCurrentMode` must run before `GetCurrentMode` gives anything but null. Names, module
 * and artwork scale all go through `GetResolutionIndex`, so they agree with each other.
 */
#include "app/settings/GraphicsModeInfo.h"

#include "platform/ScreenSizes.h"
#include "script/PyEmbed_Import.h"

#include <algorithm>
#include <iterator>

static std::optional<GraphicsModeInfo> currentMode;

GraphicsModeInfo* GraphicsModeInfo::GetCurrentMode() { return currentMode ? &*currentMode : nullptr; }
void GraphicsModeInfo::DeleteCurrentMode() { currentMode.reset(); }

GraphicsModeInfo GraphicsModeInfo::Describe(const NiRenderer& renderer)
{
    GraphicsModeInfo mode;
    mode.description = renderer.GetDeviceDescription();
    mode.windowed = !renderer.IsFullScreen();
    mode.width = renderer.GetScreenWidth();
    mode.height = renderer.GetScreenHeight();
    // The flag decides both fields: with TRUE_COLOR the depth is 32, without it 16.
    mode.highZBuffer = renderer.GetFlags() & NiRenderer::TRUE_COLOR;
    mode.colorDepth = mode.highZBuffer ? 32 : 16;
    return mode;
}

void GraphicsModeInfo::BuildCurrentMode()
{
    // Without a renderer the mode keeps its defaults, 640 x 480, with a description that is
    // present but blank, so the import below still has a layout.
    if (const NiRenderer* renderer = NiRenderer::GetCurrent())
        currentMode = Describe(*renderer);
    else
        currentMode.emplace().description.emplace();
    PyEmbed_ImportModule(currentMode->GetVexilString());
}

std::int32_t GraphicsModeInfo::GetResolutionIndex() const
{
    // Finds the first size that exceeds the mode in either direction and takes the one before it.
    // For 1280 x 960 that is 1280 x 1024, too high, so the result is 1024 x 768. The lower bound
    // catches modes smaller than the first size.
    const auto tooLarge = std::ranges::find_if(
        SCREEN_SIZES, [this](const ScreenSize& size) { return size.width > width || size.height > height; });
    return std::max(static_cast<std::int32_t>(tooLarge - SCREEN_SIZES) - 1, std::int32_t{RES_640x480});
}

float GraphicsModeInfo::GetArtworkScale() const
{
    return static_cast<float>(SCREEN_SIZES[GetResolutionIndex()].width) / 1024;
}

const char* GraphicsModeInfo::GetVexilString() const
{
    // Indexed by `Resolution`, so the order must match that enum.
    constexpr const char* names[] = {"VEXIL_640", "VEXIL_800", "VEXIL_1024", "VEXIL_1280", "VEXIL_1600"};
    return names[GetResolutionIndex()];
}

const char* GraphicsModeInfo::GetVexilModule() const
{
    constexpr const char* names[] = {"Icons.VEXIL_640", "Icons.VEXIL_800", "Icons.VEXIL_1024", "Icons.VEXIL_1280",
                                     "Icons.VEXIL_1600"};
    return names[GetResolutionIndex()];
}
