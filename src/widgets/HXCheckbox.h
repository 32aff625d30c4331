#pragma once

#include "framework/math/RKColorA.h"
#include "ui/RKPane.h"

// The check box that a choosable HXButton shows in place of its left end cap: a frame with a check mark centred on it.
// The mark is always drawn; its colour shows the state.
class HXCheckbox : public RKPane {
    RK_CLASS(HXCheckbox, RKPane, CT_HX_CHECKBOX, Creatable{})

    explicit HXCheckbox(std::int32_t id = 0) : RKPane(id) {}
    HXCheckbox(float width, float height);

    void SetChecked(bool on);
    void SetFrameColor(const NiColorA& color);
    void SetCheckedColor(const NiColorA& color);
    void SetUncheckedColor(const NiColorA& color);

    void Resize(float width, float height, bool update = true) override;
    void Fields(Record& record) override;

private:
    enum Child { MARK, FRAME };

    void ColorMark();

    bool checked = false;
    RKColorA checkedColor, uncheckedColor;
};
