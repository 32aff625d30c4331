/*
 * Divides a row into left cap, marker, body and right cap, from left to right, with positions and
 * sizes aligned to pixels. `WithBodyWidth` does the arithmetic; `WithWidth` uses it to find what
 * is left for the body, and `Tall` stretches the result of that.
 */
#include "widgets/EndCapRow.h"

#include "ui/RKUIModule.h"
#include "widgets/Palette.h"

EndCapRow EndCapRow::WithBodyWidth(const Artwork& artwork, float bodyWidth, float height)
{
    constexpr float markerShare = 0.25f; // of the left cap's width
    const float rowHeight = RKUIModule::PixelAlignValue(height, false);
    const float gap = RKUIModule::PixelAlignValue(MARKER_INDENT_HORIZ);
    // A cap without height gets the scale 0, and so no width, instead of a division by zero.
    const auto scaleOf = [rowHeight](NiPoint2 cap) { return cap.y > 0 ? rowHeight / cap.y : 0; };
    const auto piece = [rowHeight](float left, float width) {
        return RKRect(left, 0, RKUIModule::PixelAlignValue(width), rowHeight);
    };

    EndCapRow row;
    row.scale = scaleOf(artwork.leftCap);
    row.leftCap = piece(0, artwork.leftCap.x * row.scale);
    row.marker = piece(row.leftCap.GetRight() + gap, markerShare * row.leftCap.width);
    row.body = piece(row.marker.GetRight() + gap, bodyWidth);
    row.rightCap = piece(row.body.GetRight(), artwork.rightCap.x * scaleOf(artwork.rightCap));
    return row;
}

EndCapRow EndCapRow::WithWidth(const Artwork& artwork, float width, float height)
{
    EndCapRow row = WithBodyWidth(artwork, 0, height);
    // The row was first made with an empty body, so its width is what the other pieces and gaps
    // need. If that is 0.2 of 0.5, the body gets 0.3, and the right cap has to move behind it.
    row.body.width = RKUIModule::PixelAlignValue(width - row.GetWidth());
    row.rightCap.left = row.body.GetRight();
    return row;
}

EndCapRow EndCapRow::Tall(const Artwork& artwork, float width, float height)
{
    // Laid out at the artwork's own height, so the caps keep about their natural width; only the
    // heights are changed afterwards.
    EndCapRow row = WithWidth(artwork, width, artwork.leftCap.y);
    for (RKRect* piece : {&row.leftCap, &row.marker, &row.body, &row.rightCap})
        piece->height = RKUIModule::PixelAlignValue(height, false);
    return row;
}

RKRect EndCapRow::GetCaptionArea(bool useEndCapSpace) const
{
    return {body.left, 0, body.width + (useEndCapSpace ? rightCap.width : 0), body.height};
}
