#pragma once

#include "framework/texts/OptionalText.h"
#include "ui/drawing/QuadList.h"

class RKUIObject;

// A nine-slice frame, for frames, buttons and bars. The nine icons are numbered consecutively, row by row from the
// upper left. Corners keep their size; edges and centre fill the space between them.
class NineSlice {
public:
    enum Fit : std::int32_t {
        STRETCH_TO_FIT,
        WRAP_TEXTURES_TO_FIT, // repeats the texture: for icons that fill theirs
        TILE_POLYS_TO_FIT     // whole icons side by side, the last one cut
    };
    // Which edges are as thick as their own icons. The others are as thick as the corner that they start from.
    enum EdgeStretch : std::int32_t { STRETCH_NONE, NO_STRETCH_TB, NO_STRETCH_LR };

    OptionalText groupName; // none: no frame
    std::int32_t firstIcon = 0;
    float scale = 1; // of the icons
    std::int32_t fit = STRETCH_TO_FIT;
    std::int32_t edgeStretch = STRETCH_NONE;
    NiColorA color = NiColorA::WHITE;

    // Lays the frame along the bounds of the object, in its pane's frame. `variant` is added to the icon numbers.
    void Layout(RKUIObject& object, std::int32_t variant = 0);
    // The area between the edges as the last layout left it, counted like the object's bounds; these when there is no
    // frame.
    RKRect inner;

    QuadList quads;

private:
    class Layer;
};
