/*
 * Gives each character of a text its rectangle in pixels and answers questions about the result.
 * `Lay` stores the screen size and the font's measures, then a `Writer` goes through the text once
 * and fills `places`. The queries convert between those pixels and fractions of the screen with
 * the stored size, so they fit the last `Lay` and need another one after a change of text, font or
 * resolution. `places` has one entry per character, line ends included, so an index into the text
 * is also an index there.
 */
#include "ui/text/TextLayout.h"

#include "framework/math/ToInt.h"
#include "ui/drawing/RKIconManager.h"

#include <algorithm>
#include <cmath>

// Scripts choose sizes and spacings freely. Lengths and positions are kept where their sums cannot overflow.
static std::int32_t LimitPixels(std::int32_t pixels) { return std::clamp(pixels, -(1 << 28), 1 << 28); }

static std::int32_t WholePixels(float pixels) { return LimitPixels(ToInt(std::round(pixels))); }

// At least 1 in both directions, because conversions back to fractions divide by it.
static NiPoint2 GetScreenPixels()
{
    return {std::max(1.0f, g_kIconManager.GetScreenWidth()), std::max(1.0f, g_kIconManager.GetScreenHeight())};
}

// Writes one text, letter after letter. All in pixels.
class TextLayout::Writer {
public:
    // The hundredth of a pixel makes up for rounding: a width that comes back as 299.995 pixels
    // counts as 300, while 299.9 counts as 299. The layout's line height and screen size are read
    // here, so `Lay` sets them beforehand.
    Writer(TextLayout& layout_, std::u16string_view text_, const RKFontGroup& font_, const Form& form)
        : layout(layout_), text(text_), font(font_), objects(form.objects), scale(g_kIconManager.GetScale()),
          // A text that was measured fits into its own width, whatever became of that on the way.
          wrapWidth(WholePixels(std::floor(form.wrapWidth * layout.screen.x + 0.01f))),
          lineGap(WholePixels(font.GetScreenVerticalSpacing() * layout.screen.y)), rowHeight(layout.lineHeight),
          y(WholePixels(form.top * layout.screen.y))
    {}

    void Write(bool wordWrap)
    {
        for (std::size_t i = 0; i < text.size(); ++i) {
            const char16_t character = text[i];
            const bool endsLine = IsLineEnd(character);
            // Measured at the current x because a tab's width depends on where it starts. That is
            // also why it is measured again after a break further down.
            std::int32_t width = GetWidth(character, x, object);
            if (wordWrap && x > 0 && !endsLine) {
                const bool isWhite = RKFontGroup::IsWhiteSpace(character);
                // White space stays only if as much again would fit behind it. With a wrap width
                // of 100 and a space of 5, one at x = 90 stays, and one at x = 92 starts the next
                // line.
                if (isWhite && x + 2 * width > wrapWidth) {
                    BeginLine();
                    // It takes no room there, so the next word begins at the left edge. As `Place`
                    // is passed over, it adds nothing to the measured size either.
                    layout.places[i] = {0, y, 0, 0};
                    continue;
                }
                // Asked only at the first letter of a word. There is a character before this one,
                // since x > 0 means that something already stands in the line.
                if (!isWhite && RKFontGroup::IsWhiteSpace(text[i - 1]) && !DoesWordFit(i))
                    BeginLine();
            }
            // A line end is placed at the start of the line it opens, not at the end of the one it
            // closes. Without the test for x > 0, a character wider than the line would leave an
            // empty line before it.
            if (endsLine || (x > 0 && x + width > wrapWidth)) {
                BeginLine();
                width = GetWidth(character, 0, object);
            }
            Place(layout.places[i], width, endsLine ? layout.lineHeight : GetHeight(character));
            if (!endsLine)
                x = LimitPixels(x + width + layout.spacing); // also for a character that has no glyph
            // Counts on even when the objects have run out; such a character is then measured as a
            // glyph of the font.
            object += character == WC_CURSOR;
        }
    }

private:
    static bool IsLineEnd(char16_t character) { return character == '\n' || character == '\r'; }

    bool IsObject(char16_t character, std::size_t number) const
    {
        return character == WC_CURSOR && number < objects.size();
    }

    std::int32_t GetWidth(char16_t character, std::int32_t left, std::size_t number) const
    {
        if (IsLineEnd(character))
            return 0;
        if (character == ' ')
            return Scaled(font.GetPixelSpaceWidth());
        if (character == '\t')
            return GetTabWidth(left);
        if (IsObject(character, number))
            return WholePixels(objects[number].x * layout.screen.x);
        const RKIconLocation* const glyph = font.GetGlyph(character);
        return glyph ? Scaled(glyph->width) : 0;
    }

    std::int32_t GetHeight(char16_t character) const
    {
        if (IsObject(character, object))
            return WholePixels(objects[object].y * layout.screen.y);
        const RKIconLocation* const glyph = font.GetGlyph(character);
        return glyph ? Scaled(glyph->height) : 0;
    }

    std::int32_t GetTabWidth(std::int32_t left) const
    {
        const float tab = font.GetPixelTabWidth() * scale;
        if (!(tab > 0))
            return 0;
        // The half pixel keeps a position that lies on a stop from being rounded to just before
        // it. With stops every 40 pixels, x = 39 leads to 40, and x = 40 leads to 80.
        const float stops = std::floor((static_cast<float>(left) + 0.5f) / tab) + 1; // behind a stop lies the next one
        // A tab ends at the wrap width at the latest, and its width is never negative.
        return std::max(0, std::min(wrapWidth, WholePixels(stops * tab)) - left);
    }

    std::int32_t Scaled(float pixels) const { return LimitPixels(ToInt(pixels * scale + 0.5f)); }

    // Looks ahead with copies of x and the object number, so the writer's state stays as it is.
    // The spacing behind the last letter is not counted: with a wrap width of 100, two letters of
    // 10 and a spacing of 1 fit from x = 79, but not from x = 80.
    bool DoesWordFit(std::size_t i) const
    {
        std::int32_t end = x;
        for (std::size_t number = object; i < text.size() && !RKFontGroup::IsWhiteSpace(text[i]); ++i) {
            end += GetWidth(text[i], end, number);
            if (end > wrapWidth)
                return false;
            end = LimitPixels(end + layout.spacing);
            number += text[i] == WC_CURSOR;
        }
        return true;
    }

    void BeginLine()
    {
        x = 0;
        // Uses the height of the line just finished, which a tall object may have raised, so the
        // reset to the font's height has to come after it.
        y = LimitPixels(y + rowHeight + lineGap);
        rowHeight = layout.lineHeight;
    }

    void Place(TextLayout::Place& place, std::int32_t width, std::int32_t height)
    {
        place = {x, y, width, height};
        rowHeight = std::max(rowHeight, height);
        layout.width = std::max(layout.width, x + width);
        // Needs the row height updated above. A tall object thus extends the text even if only
        // small letters follow it.
        layout.height = std::max(layout.height, y + rowHeight);
    }

    TextLayout& layout;
    std::u16string_view text;
    const RKFontGroup& font;
    std::span<const NiPoint2> objects;
    float scale;
    std::int32_t wrapWidth, lineGap, rowHeight;
    std::int32_t x = 0, y;
    std::size_t object = 0; // the next one
};

void TextLayout::Lay(std::u16string_view text, const RKFontGroup& font, const Form& form)
{
    screen = GetScreenPixels();
    lineHeight = WholePixels(font.GetScreenMaxHeight() * screen.y);
    spacing = WholePixels(font.GetScreenHorizontalSpacing() * screen.x);
    cursorWidth = WholePixels(font.GetIconScreenWidth(WC_CURSOR) * screen.x);
    // The size of an empty text: no width, but one line high.
    width = 0, height = lineHeight;
    places.resize(text.size());
    Writer(*this, text, font, form).Write(form.wordWrap);
}

RKRect TextLayout::ToScreen(const Place& place) const
{
    return {static_cast<float>(place.x) / screen.x, static_cast<float>(place.y) / screen.y,
            static_cast<float>(place.width) / screen.x, static_cast<float>(place.height) / screen.y};
}

// A binary search, which relies on the places being ordered from top to bottom. With lines of 20
// pixels at 0, 20 and 40, a height of 45 gives the first character of the third line. If all lie
// above, the result is the text's length.
std::int32_t TextLayout::FindLine(float y) const
{
    const float pixels = y * screen.y;
    const auto isAbove = [&](const Place& place) { return static_cast<float>(place.y + lineHeight) <= pixels; };
    return static_cast<std::int32_t>(std::ranges::partition_point(places, isAbove) - places.begin());
}

std::int32_t TextLayout::FindPosition(NiPoint2 point) const
{
    const float x = point.x * screen.x, y = point.y * screen.y;
    std::int32_t found = 0, i = 0;
    for (const Place& place : places) {
        // Places further on belong to lower lines. Until then later hits replace earlier ones, so
        // the last line that starts at or above the point decides, also for a point below the
        // text.
        if (y < static_cast<float>(place.y))
            break;
        if (x >= static_cast<float>(place.x))
            found = x >= static_cast<float>(place.x) + static_cast<float>(place.width) / 2 ? i + 1 : i;
        ++i;
    }
    return found;
}

RKRect TextLayout::GetCursorRect(std::int32_t position) const
{
    // This stays at the upper left corner for position 0 and for positions outside the text.
    Place cursor{0, 0, cursorWidth, lineHeight};
    if (position > 0 && position <= GetLength()) {
        const Place& before = places[static_cast<std::size_t>(position - 1)];
        cursor.x = before.x + before.width - cursorWidth, cursor.y = before.y;
        if (position < GetLength()) {
            // In the gap before the letter, unless that stands in another line.
            const Place& behind = places[static_cast<std::size_t>(position)];
            // A line end has no width, so the cursor before it stays behind the last letter of the
            // line above. Otherwise it is centred in the gap: for a letter at 50, spacing 2 and a
            // cursor of 4, it covers 47 to 51, around the gap from 48 to 50.
            if (behind.width > 0)
                cursor.x = behind.x - (spacing + cursorWidth) / 2, cursor.y = behind.y;
        }
        // At the start of a line both calculations can end up left of the text.
        cursor.x = std::max(0, cursor.x);
    }
    return ToScreen(cursor);
}
