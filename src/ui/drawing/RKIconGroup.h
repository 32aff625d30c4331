#pragma once

#include "framework/containers/HashMap.h"
#include "framework/texts/OptionalText.h"
#include "ui/drawing/RKIconBatch.h"

#include <string>
#include <string_view>

// One icon: a piece of a texture.
struct RKIconLocation {
    NiPointer<NiTextureProperty> texture;
    IconCorners corners;
    float width = 0, height = 0; // in pixels of the texture, as it is shown
    bool isGlyph = false;
};

// A named set of icons, each cut from one of the group's textures and known by a number. Content fills it in a function
// that the icon manager calls when the group is first asked for, and again when all art is reloaded.
//
// Groups are reference counted: a paragraph holds its font. A group that was added to a manager holds itself until it
// is deleted there, and dies with its last user.
class RKIconGroup : public NiObject {
    NI_CLASS(RKIconGroup, NiObject)

    enum Rotation : std::int32_t { ROTATE_0, ROTATE_90, ROTATE_180, ROTATE_270 };
    enum Mirror : std::int32_t { MIRROR_NONE, MIRROR_HORIZONTAL, MIRROR_VERTICAL };

    explicit RKIconGroup(const char* name_) { SetName(name_); }
    ~RKIconGroup() override;

    const char* GetName() const { return name.Get(); }
    bool IsCalled(std::string_view text) const { return name == text; }
    void SetName(const char* newName);

    // The texture's number in this group, or -1 when the file cannot be read. Mip-maps are for what is shown smaller
    // than it was drawn; letters are sharper without.
    std::int32_t LoadIconTexture(const char* file, bool mipMaps = true);
    // Cuts an icon out of a texture, all in pixels; it is turned first, then mirrored. Without effect for a texture
    // that the group does not have.
    virtual void SetIconLocation(std::int32_t number, std::int32_t texture, float left, float top, float width,
                                 float height, std::int32_t rotation = ROTATE_0, std::int32_t mirror = MIRROR_NONE);

    const RKIconLocation* GetIcon(std::int32_t number) const { return icons.Find(number); } // null when there is none
    bool IsNumValid(std::int32_t number) const { return GetIcon(number); }
    std::int32_t GetCount() const { return static_cast<std::int32_t>(icons.GetCount()); }
    // Of an icon that the group lacks: 0. Screen sizes are fractions of the screen.
    float GetIconPixelWidth(std::int32_t number) const;
    float GetIconPixelHeight(std::int32_t number) const;
    float GetIconScreenWidth(std::int32_t number) const;
    float GetIconScreenHeight(std::int32_t number) const;

    // All numbers, one a call; -1 when there are no more. One walk at a time in the whole program.
    void GoToFirstPos();
    std::int32_t GetNext() const;

    virtual void Reset(); // drops icons and textures, for refilling the group

    // -- For the managers ---------------------------------------------------------------------------------------------
    void Keep(); // it was added
    bool IsUsed() const { return GetRefCount() > (isKept ? 1 : 0); }
    void Delete(); // leaves the managers' lists and dies, at once or with its last user

protected:
    void CopyTo(RKIconGroup& other) const;
    virtual void LeaveLists();

    HashMap<std::int32_t, RKIconLocation> icons;

private:
    OptionalText name;
    std::vector<NiPointer<NiTextureProperty>> textures;
    bool isKept = false;
};
