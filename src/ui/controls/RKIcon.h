#pragma once

#include "framework/texts/OptionalText.h"
#include "ui/RKUIObject.h"
#include "ui/controls/RKIconPoly.h"

#include <memory>

// Shows one icon of a group.
class RKIcon : public RKUIObject {
    RK_CLASS(RKIcon, RKUIObject, 514, Creatable{}, OwnHandlers{})

    explicit RKIcon(std::int32_t id = 0) : RKUIObject(id) {}
    // As large as its artwork, and never with the focus. Without a name it stays empty until it gets one.
    RKIcon(const char* groupName, std::int32_t number, const NiColorA* color = nullptr);

    NiPoint2 GetArtworkSize() const; // fractions of the screen; 0 for a missing icon
    void SizeToArtwork(bool update = true);

    std::int32_t GetIconNum() const { return number; }
    void SetIconNum(std::int32_t newNumber, bool update = true);
    const char* GetIconGroupName() const { return groupName.Get(); }
    void SetIconGroupName(const char* name, bool update = true);
    const NiColorA& GetColor() const { return color; }
    void SetColor(const NiColorA* newColor); // null: white
    IconClamp GetClamp() const { return clamp; }
    void SetClamp(IconClamp mode) { clamp = mode; }        // for the next layout
    RKIconPoly* GetIconPoly() const { return quad.get(); } // null while it is not shown

    void SetPosition(float x, float y, bool update = true) override;
    void Move(float dx, float dy, bool update = true) override;
    void Layout() override;
    void ReleaseQuads() override { quad.reset(); }
    void OffsetQuads(NiPoint2 delta) override;
    void ClipQuads(const RKRect& clip) override;

    void Fields(Record& record) override;

private:
    std::unique_ptr<RKIconPoly> quad;
    OptionalText groupName;
    std::int32_t number = 0;
    NiColorA color = NiColorA::WHITE;
    IconClamp clamp = IconClamp::NONE;
};
