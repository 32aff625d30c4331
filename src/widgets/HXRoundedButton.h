#pragma once

#include "framework/texts/RKString.h"
#include "widgets/StateColoredButton.h"

class RKParagraph;

// A push button with a centred caption on a shape that the script module `UIHelpers` builds for the button's size. The
// icons among the shape's children take the colour of the button's state. If the script fails, only the caption shows.
class HXRoundedButton : public StateColoredButton {
    RK_CLASS(HXRoundedButton, RKButtonBase, CT_HX_ROUNDED_BUTTON, Creatable{}, OwnHandlers{})

    explicit HXRoundedButton(std::int32_t id = 0) : StateColoredButton(id) {}
    HXRoundedButton(const RKString& name, RKEvent* event, float width, float height, bool isRightRounded = false);

    RKString GetName() const;
    void SetName(const RKString& name, bool update = true);

    void SetColor(const NiColorA& color); // of the shape, until the next change of state or layout
    void SetColorBasedOnFlags() override;

    void Resize(float width, float height, bool update = true) override; // builds a new shape
    void Layout() override;
    void Fields(Record& record) override;

private:
    enum Child { CAPTION, SHAPE };

    void ApplyColors(const NiColorA& shapeColor, const NiColorA& textColor);
    void CenterCaption();

    bool rightRounded = false;
};
