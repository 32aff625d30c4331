/*
 * Adds to an icon group what text needs: the font's spacings, the greatest glyph height and a
 * direct table for the first 256 character codes. Table and height are derived from the icons, so
 * SetIconLocation, Reset and ScaleTo keep them in step. The screen sizes are converted on each
 * call and so follow the current resolution.
 */
#include "ui/drawing/RKFontGroup.h"

#include "ui/drawing/RKFontManager.h"
#include "ui/drawing/RKIconManager.h"

#include <algorithm>

RKFontGroup::RKFontGroup(const char* fontName_, float size_)
    : RKIconGroup(RKFontManager::GetGroupName(fontName_, size_).c_str()), fontName(fontName_ ? fontName_ : ""),
      size(size_)
{}

// Calls the font manager directly: once this destructor is done, a virtual call from the base
// class no longer reaches the LeaveLists below.
RKFontGroup::~RKFontGroup() { RKFontManager::RemoveFromAll(*this); }

void RKFontGroup::LeaveLists()
{
    RKFontManager::RemoveFromAll(*this);
    RKIconGroup::LeaveLists();
}

float RKFontGroup::GetScreenSpaceWidth() const { return g_kIconManager.ToScreenWidth(spaceWidth); }
float RKFontGroup::GetScreenTabWidth() const { return g_kIconManager.ToScreenWidth(tabWidth); }
float RKFontGroup::GetScreenHorizontalSpacing() const { return g_kIconManager.ToScreenWidth(horizontalSpacing); }
float RKFontGroup::GetScreenVerticalSpacing() const { return g_kIconManager.ToScreenWidth(verticalSpacing); }
float RKFontGroup::GetScreenMaxHeight() const { return g_kIconManager.ToScreenHeight(maxHeight); }

void RKFontGroup::SetIconLocation(std::int32_t number, std::int32_t texture, float left, float top, float width,
                                  float height, std::int32_t rotation, std::int32_t mirror)
{
    RKIconGroup::SetIconLocation(number, texture, left, top, width, height, rotation, mirror);
    if (RKIconLocation* icon = icons.Find(number)) {
        icon->isGlyph = true;
        Enter(number, *icon);
    }
}

void RKFontGroup::Enter(std::int32_t number, const RKIconLocation& icon)
{
    // Codes outside the table, negative ones included, stay out of it; GetGlyph looks up the
    // higher ones in the group.
    if (number >= 0 && number < static_cast<std::int32_t>(latinGlyphs.size()))
        latinGlyphs[static_cast<std::size_t>(number)] = &icon;
    // Only grows: replacing a tall glyph with a lower one does not reduce it. Reset starts again
    // from 0.
    maxHeight = std::max(maxHeight, icon.height);
}

void RKFontGroup::Reset()
{
    RKIconGroup::Reset();
    // The table points at the icons, so it must be emptied along with them.
    latinGlyphs = {};
    maxHeight = 0;
}

void RKFontGroup::ScaleTo(RKFontGroup& other) const
{
    other.Reset();
    CopyTo(other);
    // From size 12 to size 18 the ratio is 1.5, and a space of 8 pixels becomes 12. The other
    // group's own size is only read.
    const float ratio = other.size / size;
    for (auto& [number, icon] : other.icons) {
        icon.width *= ratio;
        icon.height *= ratio;
        // Enters the other group's own copies. Copying the table instead would leave it pointing
        // at the icons of this group.
        other.Enter(number, icon);
    }
    other.spaceWidth = spaceWidth * ratio;
    other.tabWidth = tabWidth * ratio;
    other.horizontalSpacing = horizontalSpacing * ratio;
    other.verticalSpacing = verticalSpacing * ratio;
    // Comes after the loop, as it replaces the height that Enter gathered there.
    other.maxHeight = maxHeight * ratio;
}
