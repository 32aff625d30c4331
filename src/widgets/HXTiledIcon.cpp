/*
 * Lets the base class lay out the icon, then moves the far texture coordinates of its polygon so
 * that the artwork repeats.
 */
#include "widgets/HXTiledIcon.h"

#include "framework/objects/Record.h"

void HXTiledIcon::Layout()
{
    RKIcon::Layout();
    RKIconPoly* poly = GetIconPoly();
    if (!poly)
        return;
    const NiPoint2 artwork = GetArtworkSize();
    const std::span<NiPoint2, 4> corners = poly->GetTexCoords();
    NiPoint2 &topLeft = corners[0], &bottomLeft = corners[1], &bottomRight = corners[2], &topRight = corners[3];

    // Yields the fixed count or one derived from the size. From 0 to 1, a length of 0.3 over a
    // natural 0.1 gives 1 + (3 - 1) * 1 = 3. A natural length of 0 avoids the division.
    const auto farCoordinate = [this](Direction direction, float near, float far, float length, float naturalLength) {
        if (!IsTileSize(direction))
            return GetTileNum(direction);
        const float repeats = naturalLength > 0 ? length / naturalLength : 0, span = far - near;
        return far + (repeats - span) * span;
    };
    if (IsTiling(DIRECTION_X))
        topRight.x = bottomRight.x = farCoordinate(DIRECTION_X, topLeft.x, bottomRight.x, GetWidth(), artwork.x);
    if (IsTiling(DIRECTION_Y))
        bottomLeft.y = bottomRight.y = farCoordinate(DIRECTION_Y, topLeft.y, bottomRight.y, GetHeight(), artwork.y);
    poly->Revise();
}

void HXTiledIcon::Fields(Record& record)
{
    RKIcon::Fields(record);
    record.Values(tileCount.x, tileCount.y);
}
