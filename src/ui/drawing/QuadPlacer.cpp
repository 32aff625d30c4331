/*
 * Turns a widget's rectangles into quads on the screen. The constructor reads the batches, the
 * offset and the visible area once, so a placer is only good for the layout it was made for. Place
 * then shifts each rectangle, drops what is empty or out of view, and clips what is partly
 * visible.
 */
#include "ui/drawing/QuadPlacer.h"

#include "ui/RKPane.h"
#include "ui/RKUIModule.h"
#include "ui/drawing/RKIconManager.h"

// Objects keep their positions when the resolution changes, and icons may be scaled, so snap to pixels against blur.
// Edges that meet stay together.
static RKRect OnWholePixels(const RKRect& rect)
{
    const NiPoint2 from = RKUIModule::PixelAlignPoint(rect.GetPosition());
    const NiPoint2 to = RKUIModule::PixelAlignPoint({rect.GetRight(), rect.GetBottom()});
    // The size follows from the two aligned corners. Aligned by itself, it could end a pixel away
    // from where the neighbour begins.
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

QuadPlacer::QuadPlacer(RKUIObject& object, Frame frame_)
    : frame(frame_), batches(object.GetBatchList()), origin(object.GetScreenOffset()),
      visible(object.GetScreenClipRect())
{
    // Bounds already contain the object's position in its pane, so it is taken off here. An object
    // at 0.3 on the screen and 0.1 in its pane gives 0.2, and adding its left edge of 0.1 leads
    // back to 0.3.
    origin = frame == OF_PANE ? origin - object.GetPosition() : RKUIModule::PixelAlignPoint(origin);
}

std::unique_ptr<RKIconPoly> QuadPlacer::Place(const RKIconLocation* icon, const RKRect& rect, const NiColorA& color,
                                              IconClamp clamp, NiPoint2 shown) const
{
    const RKRect place = frame == OF_PANE ? OnWholePixels(rect + origin) : rect + origin;
    // What lies wholly inside needs neither the intersection test nor a clip.
    const bool isInView = place.left >= visible.left && place.top >= visible.top &&
                          place.GetRight() <= visible.GetRight() && place.GetBottom() <= visible.GetBottom();
    const bool hasSize = place.width > 0 && place.height > 0;
    if (!hasSize || !(isInView || visible.DoesIntersect(place)))
        return nullptr;
    auto quad = g_kIconManager.CreateIconPoly(batches, icon, place, color, clamp, shown);
    if (quad && !isInView)
        quad->ClipTo(visible);
    return quad;
}
