/*
 * Rounds positions and sizes to whole pixels of the current screen, and empties the root pane and
 * the icon and font managers at the end of the module's life.
 */
#include "ui/RKUIModule.h"

#include "framework/math/ToInt.h"
#include "ui/RKRootPane.h"
#include "ui/drawing/RKFontManager.h"
#include "ui/drawing/RKIconManager.h"

RKUIModule& RKUIModule::Get()
{
    static RKUIModule module;
    return module;
}

// -- Whole pixels -----------------------------------------------------------------------------------------------------

static float AlignToPixels(float value, float pixels)
{
    // The half takes the sign of the value: -0.0026 on 1000 pixels is -2.6, becomes -3.1 and ends
    // as pixel -3.
    const float exact = value * pixels;
    const std::int32_t pixel = ToInt(exact + (exact >= 0 ? 0.5f : -0.5f));
    // Pixel 0 returns before the division, which would be 0 / 0 while there is no screen.
    return pixel == 0 ? 0 : static_cast<float>(pixel) / pixels;
}

float RKUIModule::PixelAlignValue(float value, bool horizontal)
{
    return AlignToPixels(value, horizontal ? g_kIconManager.GetScreenWidth() : g_kIconManager.GetScreenHeight());
}

NiPoint2 RKUIModule::PixelAlignPoint(NiPoint2 point)
{
    return {AlignToPixels(point.x, g_kIconManager.GetScreenWidth()),
            AlignToPixels(point.y, g_kIconManager.GetScreenHeight())};
}

RKRect RKUIModule::PixelAlignRect(const RKRect& rect)
{
    return {PixelAlignValue(rect.left, true), PixelAlignValue(rect.top, false), PixelAlignValue(rect.width, true),
            PixelAlignValue(rect.height, false)};
}

// -- Life of the module -----------------------------------------------------------------------------------------------

void RKUIModule::Purge() { g_kRootWindow.KillChildren(); }

void RKUIModule::Terminate()
{
    // This leaves the children alone; they go in `Purge`.
    g_kRootWindow.Clear();
    g_kIconManager.Clear();
    g_kFontManager.ForgetAll();
}
