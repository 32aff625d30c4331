#pragma once

#include "framework/CharacterCodes.h"
#include "ui/drawing/RKIconGroup.h"

#include <array>

// A bitmap font at one size: glyphs are icons numbered by character code, drawn white and tinted by the text. Icon 0
// stands for all missing characters, WC_CURSOR is the text cursor.
//
// Sizes in pixels are those of the texture, screen sizes are fractions of the screen; the space between lines counts as
// a fraction of the screen's width, like all distances between letters.
class RKFontGroup : public RKIconGroup {
    NI_CLASS(RKFontGroup, RKIconGroup)

    RKFontGroup(const char* fontName, float size);
    ~RKFontGroup() override;

    const char* GetFontName() const { return fontName.c_str(); }
    float GetFontSize() const { return size; }

    std::int32_t MapChar(std::int32_t character) const { return IsNumValid(character) ? character : 0; }
    // What is drawn for a character; null for nothing.
    const RKIconLocation* GetGlyph(char16_t character) const
    {
        const RKIconLocation* const glyph = character < latinGlyphs.size() ? latinGlyphs[character]
                                            : character == WC_CURSOR       ? nullptr
                                                                           : GetIcon(character);
        return glyph || IsWhiteSpace(character) ? glyph : GetIcon(0);
    }
    static bool IsWhiteSpace(char16_t character)
    {
        return character == ' ' || (character >= '\t' && character <= '\r');
    }

    float GetPixelSpaceWidth() const { return spaceWidth; }
    float GetPixelTabWidth() const { return tabWidth; }
    float GetPixelHorizontalSpacing() const { return horizontalSpacing; }
    float GetPixelVerticalSpacing() const { return verticalSpacing; }
    float GetPixelMaxHeight() const { return maxHeight; }
    void SetSpaceWidth(float pixels) { spaceWidth = pixels; }
    void SetTabWidth(float pixels) { tabWidth = pixels; }
    void SetHorizontalSpacing(float pixels) { horizontalSpacing = pixels; }
    void SetVerticalSpacing(float pixels) { verticalSpacing = pixels; }

    float GetScreenSpaceWidth() const;
    float GetScreenTabWidth() const;
    float GetScreenHorizontalSpacing() const;
    float GetScreenVerticalSpacing() const;
    float GetScreenMaxHeight() const; // of a line

    void SetIconLocation(std::int32_t number, std::int32_t texture, float left, float top, float width, float height,
                         std::int32_t rotation = ROTATE_0, std::int32_t mirror = MIRROR_NONE) override;
    void Reset() override;

    // Makes the other group a copy of this one as it would be at the other's size.
    void ScaleTo(RKFontGroup& other) const;

private:
    void LeaveLists() override;
    void Enter(std::int32_t number, const RKIconLocation& icon);

    std::string fontName;
    float size;
    float spaceWidth = 0, tabWidth = 0, horizontalSpacing = 0, verticalSpacing = 0, maxHeight = 0;
    std::array<const RKIconLocation*, 256> latinGlyphs{}; // of nearly all text; icons never move
};
