/*
 * Builds a frame from nine consecutive icons. Layout drops the old quads and hands the work to a
 * short-lived Layer, which looks up the icons and their scaled sizes once, sets the corners and
 * then fills the edges and the centre between them. Depending on the fit, a filling is one
 * stretched quad, one quad with a repeated texture or a grid of tiles. Every piece passes through
 * the same QuadPlacer, and what it makes ends up in the frame's list. The centre rectangle comes
 * back as the new inner area.
 */
#include "ui/drawing/NineSlice.h"

#include "ui/RKUIModule.h"
#include "ui/RKUIObject.h"
#include "ui/drawing/QuadPlacer.h"
#include "ui/drawing/RKIconManager.h"

#include <algorithm>
#include <cmath>

// Lays the pieces of one frame.
class NineSlice::Layer {
public:
    Layer(NineSlice& frame_, RKUIObject& object, const RKIconGroup& group, std::int32_t first)
        : frame(frame_), placer(object), bounds(object.GetBounds())
    {
        for (std::int32_t k = 0; k < PIECES; ++k) {
            icons[k] = group.GetIcon(first + k);
            size[k] = NiPoint2{group.GetIconScreenWidth(first + k), group.GetIconScreenHeight(first + k)} * frame.scale;
        }
    }

    RKRect Lay()
    {
        const float left = bounds.left, top = bounds.top, right = bounds.GetRight(), bottom = bounds.GetBottom();
        const auto piece = [this](Piece k, float x, float y) { return RKRect(x, y, size[k].x, size[k].y); };
        const RKRect topLeft = piece(TOP_LEFT, left, top);
        // The right and lower corners are measured from the far edges. In bounds 0.1 wide, two
        // corners of 0.06 overlap, the space between them is -0.02, and Fill leaves out the edge.
        const RKRect topRight = piece(TOP_RIGHT, right - size[TOP_RIGHT].x, top);
        const RKRect bottomLeft = piece(BOTTOM_LEFT, left, bottom - size[BOTTOM_LEFT].y);
        const RKRect bottomRight = piece(BOTTOM_RIGHT, right - size[BOTTOM_RIGHT].x, bottom - size[BOTTOM_RIGHT].y);

        // How far the edges reach inward.
        const bool ownHeights = frame.edgeStretch & NO_STRETCH_TB, ownWidths = frame.edgeStretch & NO_STRETCH_LR;
        const float innerLeft = left + (ownWidths ? size[LEFT] : size[TOP_LEFT]).x;
        const float innerRight = right - (ownWidths ? size[RIGHT] : size[TOP_RIGHT]).x;
        // With a corner 0.03 high and a top icon 0.01 high, the top edge is 0.03 thick, or 0.01
        // with NO_STRETCH_TB. The other three sides work alike.
        const float innerTop = top + (ownHeights ? size[TOP] : size[TOP_LEFT]).y;
        const float innerBottom = bottom - (ownHeights ? size[BOTTOM] : size[BOTTOM_LEFT]).y;
        const RKRect center(innerLeft, innerTop, innerRight - innerLeft, innerBottom - innerTop);

        Add(TOP_LEFT, topLeft);
        Add(TOP_RIGHT, topRight);
        Add(BOTTOM_RIGHT, bottomRight);
        Add(BOTTOM_LEFT, bottomLeft);
        Fill(TOP, Between(topLeft.GetRight(), top, topRight.left, innerTop), ALONG_X);
        Fill(BOTTOM, Between(bottomLeft.GetRight(), innerBottom, bottomRight.left, bottom), ALONG_X);
        // The sides start and end at the corners, not at the inner area, so that no gap opens
        // where an edge is thinner than its corner.
        Fill(LEFT, Between(left, topLeft.GetBottom(), innerLeft, bottomLeft.top), ALONG_Y);
        Fill(RIGHT, Between(innerRight, topRight.GetBottom(), right, bottomRight.top), ALONG_Y);
        Fill(CENTER, center, ALONG_BOTH);
        return center;
    }

private:
    // In the order of the icon numbers: piece k shows icon first + k. The arrays below use the
    // same index.
    enum Piece { TOP_LEFT, TOP, TOP_RIGHT, LEFT, CENTER, RIGHT, BOTTOM_LEFT, BOTTOM, BOTTOM_RIGHT, PIECES };
    enum Run { ALONG_X = 1, ALONG_Y = 2, ALONG_BOTH = 3 };

    static RKRect Between(float left, float top, float right, float bottom)
    {
        return {left, top, right - left, bottom - top};
    }

    void Add(Piece k, const RKRect& rect, NiPoint2 shown = {1, 1})
    {
        // Pieces out of view come back as null and get no entry in the list.
        if (auto quad = placer.Place(icons[k], rect, frame.color, IconClamp::NONE, shown))
            frame.quads.Add(std::move(quad));
    }

    void Fill(Piece k, const RKRect& rect, Run run)
    {
        // Has to come before GetRepeats, which reads the icon's corners without a check.
        if (!icons[k] || !(rect.width > 0 && rect.height > 0))
            return;
        if (frame.fit == STRETCH_TO_FIT)
            Add(k, rect);
        else if (frame.fit == WRAP_TEXTURES_TO_FIT)
            Add(k, rect, GetRepeats(k, rect));
        else
            Tile(k, rect, {run & ALONG_X ? size[k].x : rect.width, run & ALONG_Y ? size[k].y : rect.height});
    }

    NiPoint2 GetRepeats(Piece k, const RKRect& rect) const
    {
        // Exact for icons that fill their texture. Of others it shows what lies beside them.
        const auto repeats = [](float length, float icon, float share) {
            // For an icon that fills its texture the share is 1, which leaves length / icon: a
            // length of 0.5 with an icon of 0.2 gives 2.5 repeats. The share is negative for
            // mirrored icons, hence the absolute value.
            return icon > 0 && length != icon ? 1 + length / icon - std::abs(share) : 1;
        };
        const NiPoint2 share = icons[k]->corners[2] - icons[k]->corners[0];
        return {repeats(rect.width, size[k].x, share.x), repeats(rect.height, size[k].y, share.y)};
    }

    void Tile(Piece k, const RKRect& rect, NiPoint2 tile)
    {
        // What is smaller than half a pixel (a scale of 0) would never get to the end.
        const int across = Count(rect.width, tile.x, g_kIconManager.GetScreenWidth());
        const int down = Count(rect.height, tile.y, g_kIconManager.GetScreenHeight());
        // Neighbours share their rounded corners. Rounding each tile by itself would leave gaps between them.
        const auto cornerOf = [&](int column, int row) {
            // The limit ends the last tile exactly at the far edge of the rectangle.
            return RKUIModule::PixelAlignPoint({rect.left + std::min(static_cast<float>(column) * tile.x, rect.width),
                                                rect.top + std::min(static_cast<float>(row) * tile.y, rect.height)});
        };
        for (int row = 0; row < down; ++row)
            for (int column = 0; column < across; ++column) {
                const NiPoint2 from = cornerOf(column, row), to = cornerOf(column + 1, row + 1);
                // How many tiles still fit from here on. A width of 0.5 with tiles of 0.2 gives
                // 2.5, 1.5 and 0.5 for the three columns; limited to 1 below, the last quad is 0.1
                // wide and shows the left half of the icon.
                const NiPoint2 shown{rect.width / tile.x - static_cast<float>(column),
                                     rect.height / tile.y - static_cast<float>(row)};
                Add(k, Between(from.x, from.y, to.x, to.y), {std::min(shown.x, 1.0f), std::min(shown.y, 1.0f)});
            }
    }

    static int Count(float length, float tile, float pixels)
    {
        constexpr float nearly = 0.01f; // of a pixel: what rounding leaves over gets no tile of its own
        // A length of 400.005 pixels with tiles of 200 gives 399.995 / 200, rounded up to 2;
        // without the allowance it would be 3. A count of 0 draws nothing.
        return tile * pixels < 0.5f ? 0 : static_cast<int>(std::ceil((length * pixels - nearly) / (tile * pixels)));
    }

    NineSlice& frame;
    QuadPlacer placer;
    RKRect bounds;
    const RKIconLocation* icons[PIECES];
    NiPoint2 size[PIECES];
};

void NineSlice::Layout(RKUIObject& object, std::int32_t variant)
{
    // A disabled text button, for one, adds 18 for the variant and up to 8 for the slice: 26 of
    // the 100 kept free.
    constexpr std::int32_t HIGHEST_FIRST_ICON = INT32_MAX - 100; // the numbers of all variants and slices must fit
    quads.Release();
    // Holds when there is no such group or the fit is not a known one; otherwise the result of Lay
    // replaces it.
    inner = object.GetBounds();
    const RKIconGroup* const group = g_kIconManager.GetIconGroup(groupName.Get());
    if (group && fit >= STRETCH_TO_FIT && fit <= TILE_POLYS_TO_FIT)
        inner = Layer(*this, object, *group, std::min(firstIcon, HIGHEST_FIRST_ICON) + variant).Lay();
}
