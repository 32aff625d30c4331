/*
 * Draws a text inside a nine-slice frame that changes with the button's state. The text is a child
 * paragraph, while the frame's quads belong to the button itself. A resize leads to a new wrap
 * width, that to a new alignment, and that to a layout. A flag remembers whether the size still
 * comes from the text, so that a change of resolution can measure it again.
 */
#include "ui/controls/RKTextButton.h"

#include "framework/objects/Record.h"
#include "ui/text/RKParagraph.h"

RKTextButton::RKTextButton(const RKString& text, const char* iconGroup, std::int32_t firstIcon, float frameScale,
                           std::int32_t frameMode, float widthIndent_, float heightIndent_)
    : RKButtonBase(0.0f, 0.0f), widthIndent(widthIndent_), heightIndent(heightIndent_)
{
    frame.groupName = iconGroup;
    frame.firstIcon = firstIcon;
    frame.scale = frameScale;
    frame.fit = frameMode;

    // Must be the first child, because GetText looks for the paragraph there.
    AddChild(new RKParagraph(text), widthIndent, heightIndent, false);
    SizeToText();
}

void RKTextButton::SizeToText()
{
    RKParagraph* paragraph = GetText();
    if (!paragraph)
        return;
    // Measures with the whole width of the screen to wrap in, not with the width left from the
    // last size.
    paragraph->SetWrapWidth(1, false);
    Resize(paragraph->GetWidth() + 2 * widthIndent, paragraph->GetHeight() + 2 * heightIndent, false);
    // Must follow Resize, which clears the flag whenever the size changes.
    SetFlag(SIZED_TO_TEXT, true);
}

// The letters keep their size in pixels, so the text now covers another fraction of the screen.
void RKTextButton::ScreenResized()
{
    if (HasFlag(SIZED_TO_TEXT))
        SizeToText();
}

// Callers check for null: a button made from an id alone gets no paragraph in its constructor.
RKParagraph* RKTextButton::GetText() const { return Cast<RKParagraph>(GetTrueNthChild(0)); }

void RKTextButton::SetTextW(const RKString& text)
{
    if (RKParagraph* paragraph = GetText())
        paragraph->SetString(text, false);
    // The button keeps its size, but the new text may have another one and so needs a new
    // position.
    AlignText();
    Layout();
}

void RKTextButton::SetIcons(const char* iconGroup, std::int32_t firstIcon)
{
    frame.groupName = iconGroup;
    // Without a group the frame disappears, and the old icon number is kept.
    if (iconGroup)
        frame.firstIcon = firstIcon;
    Layout();
}

// -- Position of the text ---------------------------------------------------------------------------------------------

void RKTextButton::Resize(float width, float height, bool)
{
    // Being given the same size again does not stop the button from following its text. The update
    // argument is not used: with a paragraph, SetTextWrapWidth below ends in a layout anyway.
    if (width != GetWidth() || height != GetHeight())
        SetFlag(SIZED_TO_TEXT, false);
    RKUIObject::Resize(width, height, false);
    // Rounding to pixels may take a little of the width that the text measured: half a space keeps it on its line.
    const RKParagraph* paragraph = GetText();
    const RKFontGroup* font = paragraph ? paragraph->GetFontGroup() : nullptr;
    // A text of 0.26 with indents of 0.02 makes a button 0.3 wide. With a space of 0.01 the wrap
    // width is 0.3 - 0.04 + 0.005 = 0.265.
    SetTextWrapWidth(GetWidth() - 2 * widthIndent + (font ? font->GetScreenSpaceWidth() / 2 : 0));
}

void RKTextButton::SetTextWrapWidth(float width)
{
    RKParagraph* paragraph = GetText();
    if (!paragraph)
        return;
    paragraph->SetWrapWidth(width, false);
    AlignText();
    Layout();
}

// Serves both directions, as both enums count from the near edge to the far one. With a room of
// 0.3, a length of 0.2 and an indent of 0.02, the results are 0.02, 0.05 and 0.08. The middle
// ignores the indent, and any value but 0 and 1 counts as the far edge.
static float Align(std::int32_t alignment, float room, float length, float indent)
{
    return alignment == 0 ? indent : alignment == 1 ? (room - length) / 2 : room - length - indent;
}

void RKTextButton::AlignTextHorizontal(std::int32_t alignment, bool update)
{
    // Stored even without a paragraph, since AlignText applies it again after each change of text
    // or wrap width.
    horizontal = alignment;
    if (RKParagraph* text = GetText())
        text->SetPosition(Align(alignment, GetWidth(), text->GetWidth(), widthIndent), text->GetTop(), update);
}

void RKTextButton::AlignTextVertical(std::int32_t alignment, bool update)
{
    vertical = alignment;
    if (RKParagraph* text = GetText())
        text->SetPosition(text->GetLeft(), Align(alignment, GetHeight(), text->GetHeight(), heightIndent), update);
}

void RKTextButton::AlignText()
{
    AlignTextHorizontal(horizontal, false);
    AlignTextVertical(vertical, false);
}

// -- Layout and drawing -----------------------------------------------------------------------------------------------

// There is a frame for each of these states.
void RKTextButton::StateSet(std::uint32_t flag, bool update)
{
    // A change of the enabled state lays the button out even without the update; a change of
    // selection waits for the next layout then.
    if (flag == RKUIO_ENABLED || (update && flag == RKUIO_SELECTED))
        Layout();
}

void RKTextButton::Layout()
{
    // Disabled wins over selected. With a first icon of 100, the enabled frame uses 100 to 108,
    // the selected one 109 to 117 and the disabled one 118 to 126.
    frame.Layout(*this, !IsEnabled() ? 18 : IsSelected() ? 9 : 0);
    RKPane::Layout();
}

void RKTextButton::ReleaseQuads()
{
    // The frame is no child, so its quads have to be handled here, and likewise when moving and
    // clipping.
    frame.quads.Release();
    RKPane::ReleaseQuads();
}

void RKTextButton::OffsetQuads(NiPoint2 delta)
{
    frame.quads.Offset(delta);
    RKPane::OffsetQuads(delta);
}

void RKTextButton::ClipQuads(const RKRect& clip)
{
    frame.quads.ClipTo(clip);
    RKPane::ClipQuads(clip);
}

void RKTextButton::Fields(Record& record)
{
    RKButtonBase::Fields(record);
    record.TextOrNull(frame.groupName);
    // The frame's colour and edge stretch are left out: the button never changes them from their
    // defaults.
    record.Values(frame.firstIcon, frame.scale, frame.fit, horizontal, vertical);
    frame.inner.Fields(record);
    record.Values(widthIndent, heightIndent);
}
