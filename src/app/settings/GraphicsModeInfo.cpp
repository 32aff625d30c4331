#include "app/settings/GraphicsModeInfo.h"

#include "platform/ScreenSizes.h"
#include "script/PyEmbed_Import.h"

#include <algorithm>
#include <iterator>

static std::optional<GraphicsModeInfo> currentMode;

GraphicsModeInfo* GraphicsModeInfo::GetCurrentMode() { return currentMode ? &*currentMode : nullptr; }
void GraphicsModeInfo::DeleteCurrentMode() { currentMode.reset(); }

void GraphicsModeInfo::BuildCurrentMode()
{
    GraphicsModeInfo& mode = currentMode.emplace();
    mode.description.emplace();
    if (const NiRenderer* renderer = NiRenderer::GetCurrent()) {
        const bool isTrueColor = renderer->GetFlags() & NiRenderer::TRUE_COLOR;
        mode.description = renderer->GetDeviceDescription();
        mode.windowed = !renderer->IsFullScreen();
        mode.width = renderer->GetScreenWidth();
        mode.height = renderer->GetScreenHeight();
        mode.colorDepth = isTrueColor ? 32 : 16;
        mode.highZBuffer = isTrueColor;
    }
    PyEmbed_ImportModule(mode.GetVexilString());
}

std::int32_t GraphicsModeInfo::GetResolutionIndex() const
{
    const auto found = std::ranges::find(SCREEN_SIZES, width, &ScreenSize::width);
    return found == std::end(SCREEN_SIZES) ? RES_640x480 : static_cast<std::int32_t>(found - SCREEN_SIZES);
}

const char* GraphicsModeInfo::GetVexilString() const
{
    constexpr const char* names[] = {"VEXIL_640", "VEXIL_800", "VEXIL_1024", "VEXIL_1280", "VEXIL_1600"};
    return names[GetResolutionIndex()];
}

const char* GraphicsModeInfo::GetVexilModule() const
{
    constexpr const char* names[] = {"Icons.VEXIL_640", "Icons.VEXIL_800", "Icons.VEXIL_1024", "Icons.VEXIL_1280",
                                     "Icons.VEXIL_1600"};
    return names[GetResolutionIndex()];
}
