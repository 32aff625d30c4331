// fontsheet SIZE FONT FILE   draws a font's letters for the interface, SIZE pixels high
//
// The file's ending says what is wanted: the sheet of letters (.png), or where each of them stands on it (.py).

#include "platform/Format.h"
#include "tools/icons/SheetFile.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>

namespace {

using Picture = NiPointer<NiRawImageData>;

// How the program numbers characters: Latin-1, and a few of its own.
enum Character {
    SUBSTITUTE = 0,
    TAB = 9,
    SPACE = 32,
    EURO = 128,
    LOW_QUOTES = 132,
    HARD_SPACE = 160,
    LAST = 255,
    TEXT_CURSOR = 0xE098
};

} // namespace

static bool IsDrawn(int character)
{
    const bool isControl = character < SPACE || (character > 126 && character < HARD_SPACE);
    return !isControl || character == TAB || character == EURO || character == LOW_QUOTES;
}

namespace {

class Font {
public:
    bool Open(const char* file, int pixels)
    {
        if (FT_Init_FreeType(&library) || FT_New_Face(library, file, 0, &face) ||
            FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(pixels)))
            return false;
        const auto inPixels = [&](int units) {
            return static_cast<int>(std::ceil(static_cast<double>(units * pixels) / face->units_per_EM));
        };
        ascent = inPixels(face->ascender);
        height = ascent + inPixels(-face->descender);
        return true;
    }
    ~Font() { FT_Done_FreeType(library); }

    // As tall as a line, and as wide as the place that the letter takes there. White everywhere: the alpha is the
    // letter.
    Picture Draw(int character)
    {
        const int advance = Load(character);
        const bool isBlank = character == TAB || character == SPACE || character == HARD_SPACE;
        if (isBlank || FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL))
            return NewCell(advance);
        const FT_Bitmap& ink = face->glyph->bitmap;
        const int inkWidth = static_cast<int>(ink.width), width = std::max(advance, inkWidth);
        const Picture cell = NewCell(width);
        // Letters that lean over their neighbours stay in their own cell.
        const int left = std::clamp(face->glyph->bitmap_left, 0, width - inkWidth),
                  top = ascent - face->glyph->bitmap_top;
        for (int y = 0; y < static_cast<int>(ink.rows); ++y)
            for (int x = 0; x < inkWidth; ++x)
                if (top + y >= 0 && top + y < height)
                    cell->GetRow(top + y)[(left + x) * 4 + 3] = ink.buffer[y * ink.pitch + x];
        return cell;
    }

    // An empty box, for all characters that the font lacks.
    Picture DrawSubstitute()
    {
        const int width = Load('n'), top = ascent * 2 / 5;
        const Picture cell = NewCell(width);
        for (int y = top; y < ascent; ++y)
            for (int x = 1; x < width - 1; ++x)
                if (x == 1 || x == width - 2 || y == top || y == ascent - 1)
                    cell->GetRow(y)[x * 4 + 3] = 160;
        return cell;
    }

    Picture DrawTextCursor() const { return NewCell(std::max(1, height / 12), 255); }

    int GetSpaceWidth() { return Load(SPACE); }

private:
    // Returns the advance width.
    int Load(int character)
    {
        const int unicode = character == EURO ? 0x20AC : character == LOW_QUOTES ? 0x201E : character;
        if (FT_Load_Char(face, static_cast<FT_ULong>(unicode), FT_LOAD_TARGET_LIGHT))
            return 0;
        return static_cast<int>((face->glyph->advance.x + 32) / 64);
    }

    Picture NewCell(int width, std::uint8_t alpha = 0) const
    {
        const Picture cell = new NiRawImageData(NiRawImageData::FORMAT_RGBA, std::max(1, width), height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < cell->GetWidth(); ++x)
                std::memcpy(cell->GetRow(y) + x * 4, std::initializer_list<std::uint8_t>{255, 255, 255, alpha}.begin(),
                            4);
        return cell;
    }

    FT_Library library = nullptr;
    FT_Face face = nullptr;
    int ascent = 0, height = 0; // of a line, in pixels
};

} // namespace

int main(int count, char** words)
{
    Font font;
    if (count != 4 || !font.Open(words[2], std::atoi(words[1]))) {
        std::fprintf(stderr, "usage: fontsheet SIZE FONT FILE, with a font that can be read\n");
        return 2;
    }
    SheetFile sheet(256, SheetFile::CLEAR_WHITE);
    sheet.Add(SUBSTITUTE, font.DrawSubstitute());
    for (int character = TAB; character <= LAST; ++character)
        if (IsDrawn(character))
            sheet.Add(character, font.Draw(character));
    sheet.Add(TEXT_CURSOR, font.DrawTextCursor());

    const int space = font.GetSpaceWidth();
    if (sheet.Save(words[3], Format("space = %d\ntab = %d\n", space, 8 * space)))
        return 0;
    std::fprintf(stderr, "%s cannot be written.\n", words[3]);
    return 1;
}
