/*
 * Keeps icons as texture corners with a pixel size, and governs how long the set lives. Textures
 * are loaded first, and SetIconLocation then takes their numbers. An added group holds one
 * reference to itself, recorded in isKept: Keep takes it and Delete gives it back.
 */
#include "ui/drawing/RKIconGroup.h"

#include "ui/drawing/RKIconManager.h"

#include <algorithm>
#include <utility>

// Unlists directly, as a call to the virtual LeaveLists would not reach a derived class from a
// destructor.
RKIconGroup::~RKIconGroup() { g_kIconManager.Unlist(*this); }

void RKIconGroup::SetName(const char* newName) { name = newName; }

std::int32_t RKIconGroup::LoadIconTexture(const char* file, bool mipMaps)
{
    NiImage* const image = file ? g_kIconManager.GetTexture(file, mipMaps) : nullptr;
    if (!image)
        return -1;
    textures.push_back(new NiTextureProperty(image));
    return static_cast<std::int32_t>(textures.size()) - 1;
}

void RKIconGroup::SetIconLocation(std::int32_t number, std::int32_t texture, float left, float top, float width,
                                  float height, std::int32_t rotation, std::int32_t mirror)
{
    if (texture < 0 || texture >= static_cast<std::int32_t>(textures.size()))
        return;
    RKIconLocation& icon = icons[number];
    icon.texture = textures[static_cast<std::size_t>(texture)];
    const auto imageWidth = static_cast<float>(icon.texture->GetImage()->GetWidth());
    const auto imageHeight = static_cast<float>(icon.texture->GetImage()->GetHeight());
    // A piece 32 wide at 64 in a texture of 256 spans 64 / 256 = 0.25 to 96 / 256 = 0.375.
    const float u = left / imageWidth, farU = (left + width) / imageWidth;
    const float v = top / imageHeight, farV = (top + height) / imageHeight;
    icon.corners = {{{u, v}, {u, farV}, {farU, farV}, {farU, v}}};
    icon.width = width, icon.height = height;

    if (rotation > ROTATE_0 && rotation <= ROTATE_270) {
        // One step puts the texture's bottom left at the top left of the quad, a quarter turn
        // clockwise; a 32 by 16 icon is then 16 by 32.
        std::ranges::rotate(icon.corners, icon.corners.begin() + rotation);
        if (rotation != ROTATE_180)
            std::swap(icon.width, icon.height);
    }
    if (mirror != MIRROR_NONE) {
        auto& [topLeft, bottomLeft, bottomRight, topRight] = icon.corners;
        const bool sideways = mirror == MIRROR_HORIZONTAL;
        std::swap(topLeft, sideways ? topRight : bottomLeft);
        std::swap(bottomRight, sideways ? bottomLeft : topRight);
    }
}

float RKIconGroup::GetIconPixelWidth(std::int32_t number) const
{
    const RKIconLocation* icon = GetIcon(number);
    return icon ? icon->width : 0;
}

float RKIconGroup::GetIconPixelHeight(std::int32_t number) const
{
    const RKIconLocation* icon = GetIcon(number);
    return icon ? icon->height : 0;
}

float RKIconGroup::GetIconScreenWidth(std::int32_t number) const
{
    return g_kIconManager.ToScreenWidth(GetIconPixelWidth(number));
}

float RKIconGroup::GetIconScreenHeight(std::int32_t number) const
{
    return g_kIconManager.ToScreenHeight(GetIconPixelHeight(number));
}

static std::int32_t iconWalkPosition = 0;

void RKIconGroup::GoToFirstPos() { iconWalkPosition = 0; }

std::int32_t RKIconGroup::GetNext() const
{
    // Counts from the first icon at each call. At the end the position stays, so -1 comes again
    // until GoToFirstPos.
    std::int32_t position = iconWalkPosition;
    for (const auto& icon : icons)
        if (position-- == 0) {
            ++iconWalkPosition;
            return icon.first;
        }
    return -1;
}

void RKIconGroup::Reset()
{
    icons.Clear();
    textures.clear();
}

void RKIconGroup::CopyTo(RKIconGroup& other) const
{
    other.name = name;
    other.icons = icons;
    other.textures = textures;
}

void RKIconGroup::Keep()
{
    if (!std::exchange(isKept, true))
        IncRefCount();
}

void RKIconGroup::Delete()
{
    LeaveLists();
    // This extra reference keeps the group alive until the last line, and lets a group that nobody
    // ever held die there. Kept without users, the count goes 1, 2, 1, 0; with one user 2, 3, 2,
    // 1.
    IncRefCount();
    if (std::exchange(isKept, false))
        DecRefCount();
    DecRefCount();
}

void RKIconGroup::LeaveLists() { g_kIconManager.Unlist(*this); }
