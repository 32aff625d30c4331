#pragma once

#include "ui/controls/RKIconPoly.h"
#include "ui/drawing/RKIconGroup.h"

class RKUIObject;

// Creates a widget's quads during one layout, offset to the screen and clipped to the widget's visible area. What is
// out of view gets no quad.
class QuadPlacer {
public:
    // Rectangles count from the object's pane, like its bounds, or from the object itself; these are whole pixels
    // already.
    enum Frame { OF_PANE, OF_OBJECT };
    explicit QuadPlacer(RKUIObject& object, Frame frame = OF_PANE);

    // Null when the icon is null or nothing would be seen. `shown` tells how much of the icon fills the rectangle,
    // across and down: less than 1 cuts it, more repeats its texture.
    std::unique_ptr<RKIconPoly> Place(const RKIconLocation* icon, const RKRect& rect, const NiColorA& color,
                                      IconClamp clamp = IconClamp::NONE, NiPoint2 shown = {1, 1}) const;

    RKRect GetVisible() const { return visible - origin; } // in that frame

private:
    Frame frame;
    RKIconBatchList* batches; // null while the object is detached
    NiPoint2 origin;          // on the screen
    RKRect visible;           // on the screen
};
