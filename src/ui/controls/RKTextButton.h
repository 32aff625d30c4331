#pragma once

#include "framework/texts/RKString.h"
#include "ui/controls/RKButtonBase.h"
#include "ui/drawing/NineSlice.h"

class RKParagraph;

// A button with a text in a frame of icons: 27 of them follow each other in their group, nine each for the enabled, the
// pressed (selected) and the disabled button. The text is its first child.
class RKTextButton : public RKButtonBase {
    RK_CLASS(RKTextButton, RKButtonBase, 523, Creatable{}, OwnHandlers{})

    enum Horizontal : std::int32_t { ALIGN_LEFT, ALIGN_CENTER, ALIGN_RIGHT };
    enum Vertical : std::int32_t { ALIGN_TOP, ALIGN_MIDDLE, ALIGN_BOTTOM };

    explicit RKTextButton(std::int32_t id = 0) : RKButtonBase(id) {}
    // As large as the text, with the indents around it. For the mode see NineSlice::Fit.
    explicit RKTextButton(const RKString& text, const char* iconGroup = nullptr, std::int32_t firstIcon = 0,
                          float frameScale = 1, std::int32_t frameMode = NineSlice::STRETCH_TO_FIT,
                          float widthIndent_ = RKTB_WIDTH_INDENT, float heightIndent_ = RKTB_HEIGHT_INDENT);

    virtual void SetTextW(const RKString& text);
    virtual void SetIcons(const char* iconGroup, std::int32_t firstIcon);
    virtual void SetTextWrapWidth(float width);
    virtual void AlignTextHorizontal(std::int32_t alignment, bool update = true);
    virtual void AlignTextVertical(std::int32_t alignment, bool update = true);
    const RKRect& GetInnerRect() const { return frame.inner; } // inside the frame, as the last layout left it

    void Resize(float width, float height, bool update = true) override;

    void ScreenResized() override;
    void Layout() override;
    void ReleaseQuads() override;
    void OffsetQuads(NiPoint2 delta) override;
    void ClipQuads(const RKRect& clip) override;

    void Fields(Record& record) override;

protected:
    void StateSet(std::uint32_t flag, bool update) override;

private:
    static constexpr std::uint32_t SIZED_TO_TEXT = 0x80000000; // until it is given another size

    void SizeToText();
    RKParagraph* GetText() const;
    void AlignText();

    NineSlice frame;
    std::int32_t horizontal = ALIGN_CENTER, vertical = ALIGN_MIDDLE;
    float widthIndent = 0, heightIndent = 0; // between the button's edges and its text
};
