#pragma once

#include "ui/RKRect.h"
#include "ui/drawing/RKFontGroup.h"

#include <span>
#include <string_view>
#include <vector>

// Text layout: the position of each glyph, with line breaks and word wrap. Nothing is drawn here; measuring a text,
// making its quads, placing the text cursor and hit testing all read it.
//
// Glyphs are snapped to pixels. Rectangles are fractions of the screen, relative to the text's upper left corner. Only
// `Lay` reads the screen size and the font.
class TextLayout {
public:
    struct Form {
        float wrapWidth = 1;   // fraction of the screen
        bool wordWrap = false; // breaks lines between words; one that is wider than a line is broken all the same
        float top = 0;         // of the first line
        // Of the objects that lie in the text, in the order of the characters WC_CURSOR that stand for them.
        std::span<const NiPoint2> objects{};
    };
    void Lay(std::u16string_view text, const RKFontGroup& font, const Form& form);

    std::int32_t GetLength() const { return static_cast<std::int32_t>(places.size()); }
    float GetWidth() const { return static_cast<float>(width) / screen.x; }
    float GetHeight() const { return static_cast<float>(height) / screen.y; } // at least one line
    // Of characters that take no room, like line ends, the width is 0.
    RKRect GetRect(std::int32_t character) const { return ToScreen(places[static_cast<std::size_t>(character)]); }

    // The first character that does not lie wholly above this height.
    std::int32_t FindLine(float y) const;
    // The position between characters that is next to the point.
    std::int32_t FindPosition(NiPoint2 point) const;
    // The text cursor before a character, or behind the last one.
    RKRect GetCursorRect(std::int32_t position) const;

private:
    struct Place { // in pixels
        std::int32_t x, y, width, height;
    };
    class Writer;

    RKRect ToScreen(const Place& place) const;

    std::vector<Place> places;
    std::int32_t width = 0, height = 0;
    std::int32_t lineHeight = 0, cursorWidth = 0, spacing = 0; // of the font
    NiPoint2 screen{1, 1};                                     // in pixels
};
