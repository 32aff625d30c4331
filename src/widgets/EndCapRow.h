#pragma once

#include "ui/RKRect.h"

// The geometry shared by buttons and menu titles. From left to right: end cap, focus marker, body, end cap. The caps
// keep the proportions of their artwork and the body takes the remaining width. All edges lie on whole pixels, so the
// pieces meet without seams and fill the row exactly.
struct EndCapRow {
    struct Artwork {
        NiPoint2 leftCap, rightCap; // natural sizes, in fractions of the screen
    };

    static EndCapRow WithWidth(const Artwork& artwork, float width, float height);
    // For several lines of text: the caps keep their natural widths, however tall they are.
    static EndCapRow Tall(const Artwork& artwork, float width, float height);
    static EndCapRow WithBodyWidth(const Artwork& artwork, float bodyWidth, float height);

    // The space for the caption: the body, and optionally the right cap as well.
    RKRect GetCaptionArea(bool useEndCapSpace) const;
    float GetWidth() const { return rightCap.GetRight(); }

    RKRect leftCap, marker, body, rightCap; // relative to the row's top left corner
    float scale = 0;                        // of the left cap's artwork; also applies to what is drawn on it
};
