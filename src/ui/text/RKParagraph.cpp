/*
 * Holds a text with its cursor and turns it into glyph quads. A change of text, font or wrap width
 * goes through RecalcBounds, which drops the quads and has Measure break the lines and set the
 * size. Layout measures again, since children may have changed, and makes quads just for the
 * letters in view, then places the children and the cursor. Without a font nothing is measured or
 * drawn.
 */
#include "ui/text/RKParagraph.h"

#include "framework/objects/Record.h"
#include "ui/drawing/QuadPlacer.h"
#include "ui/drawing/RKFontManager.h"

#include <algorithm>

RKParagraph::RKParagraph(const RKString& text_, float wrapWidth_, const NiColorA* color_, const char* fontName,
                         float fontSize, std::uint32_t textFlags)
    : text(text_), wrapWidth(wrapWidth_), color(color_ ? *color_ : NiColorA::WHITE), cursor(text_.GetLength())
{
    // The mask keeps the caller from touching flags that belong to the base classes. The flags
    // must be set before the font, because SetFontGroup measures at once, and Measure reads the
    // word wrap and read-only flags.
    SetFlag((textFlags & RKPF_FLAGS_MASK) | RKPF_INSERT_MODE, true);
    RKFontGroup* const wanted = g_kFontManager.GetFontGroup(fontName, fontSize);
    SetFontGroup(wanted ? wanted : g_kFontManager.GetDefaultFont(), false);
}

RKParagraph::~RKParagraph()
{
    // The blink timer is shared by all paragraphs and its event names this one, so it has to go
    // first.
    if (HasTrueFocus())
        RKParagraph::LostTrueFocus(false); // the base leaves the tree too late for it to hear that
}

// -- The text ---------------------------------------------------------------------------------------------------------

void RKParagraph::SetString(const RKString& newText, bool update)
{
    text = newText;
    // The cursor keeps its place unless the new text is too short: at 8 in a text of 5 it goes to
    // 5.
    cursor = std::min(cursor, text.GetLength());
    RecalcBounds(update);
}

void RKParagraph::InsertChar(char16_t character, bool update)
{
    InsertString(RKString(std::u16string_view(&character, 1)), update);
}

void RKParagraph::InsertString(const RKString& other, bool update)
{
    const std::int32_t count = other.GetLength();
    // Replaces as many letters as come in, or fewer near the end: "XY" at 3 in "abcd" erases only
    // the "d" and gives "abcXY", with the cursor at 5.
    if (!(GetFlags() & RKPF_INSERT_MODE))
        Erase(cursor, count);
    text.Insert(cursor, other);
    cursor += count;
    RecalcBounds(update);
}

// Needs a position from 0 to the length; a count that is too large is cut to what is left. It
// neither moves the cursor nor measures, so that is up to the caller.
void RKParagraph::Erase(std::int32_t position, std::int32_t count)
{
    text.Erase(position, std::clamp(count, 0, text.GetLength() - position));
}

void RKParagraph::SetFontGroup(RKFontGroup* group, bool update)
{
    font = group;
    RecalcBounds(update);
}

void RKParagraph::SetColor(const NiColorA& newColor)
{
    color = newColor;
    glyphs.SetColor(color);
    if (cursorQuad)
        cursorQuad->SetColor(color);
}

void RKParagraph::SetWrapWidth(float width, bool update)
{
    wrapWidth = width;
    RecalcBounds(update);
}

void RKParagraph::InsertChild(std::int32_t position, RKUIObject* child, float x, float y, bool update)
{
    RKPane::InsertChild(position, child, x, y, update);
    SetFocus(nullptr, update); // typing is for the text
}

// -- Layout -----------------------------------------------------------------------------------------------------------

void RKParagraph::RecalcBounds(bool update)
{
    ReleaseQuads();
    // Inner texts come first, as Measure reads the children's sizes to leave room for them.
    for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i)
        if (auto* inner = Cast<RKParagraph>(GetTrueNthChild(i)))
            inner->RecalcBounds(false);
    if (font) {
        // Tells Measure that the text alone decides the size, so that the paragraph can shrink
        // again even after it was resized from outside.
        SetFlag(RKPF_RECALC_BOUNDS, true);
        Measure();
        SetFlag(RKPF_RECALC_BOUNDS, false);
    }
    if (update)
        Layout();
}

// Breaks the text into lines. A paragraph that was made larger than its text stays so.
void RKParagraph::Measure()
{
    std::vector<NiPoint2> objects;
    for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i)
        objects.push_back({GetTrueNthChild(i)->GetWidth(), GetTrueNthChild(i)->GetHeight()});

    // A text within a text does not begin with the space between lines once more.
    float top = font->GetScreenVerticalSpacing();
    // With 0.006 of its own and 0.004 in the outer font, 0.002 is left; a smaller spacing than the
    // outer one gives 0.
    if (const auto* outer = Cast<RKParagraph>(GetParent()); outer && outer->font)
        top = std::max(0.0f, top - outer->font->GetScreenVerticalSpacing());
    layout.Lay(text.GetText(), *font, {wrapWidth, (GetFlags() & RKPF_WORD_WRAP) != 0, top, objects});

    NiPoint2 size{layout.GetWidth(), layout.GetHeight()};
    if (!IsReadOnly()) // there must be room for the cursor
        size.x = std::max(size.x, font->GetIconScreenWidth(WC_CURSOR));
    const NiPoint2 old{GetWidth(), GetHeight()};
    // A size other than the last measured one was set from outside and is then a minimum: a
    // paragraph widened from 0.2 to 0.5 stays at 0.5 until its text needs more.
    const bool isMine = (GetFlags() & RKPF_RECALC_BOUNDS) || old == measured;
    RKUIObject::Resize(isMine ? size.x : std::max(size.x, old.x), isMine ? size.y : std::max(size.y, old.y), false);
    // Read back instead of copied from size, for the comparison above is exact and would fail if
    // Resize had adjusted the values.
    if (isMine)
        measured = {GetWidth(), GetHeight()};
}

void RKParagraph::Layout()
{
    if (!font || !IsCompletelyVisible())
        return;
    ReleaseQuads();
    Measure();

    const QuadPlacer placer(*this, QuadPlacer::OF_OBJECT);
    const RKRect visible = placer.GetVisible();
    const std::u16string& letters = text.GetText();
    const std::int32_t first = visible.IsEmpty() ? layout.GetLength() : layout.FindLine(visible.top);
    // Signs above the view have used up their children already. With three children and one sign
    // above, the next two signs stand for children and any further one is drawn as a letter. The
    // count may fall below 0, which means none are left.
    auto objectsLeft = GetTrueNumChildren() - std::count(letters.begin(), letters.begin() + first, char16_t{WC_CURSOR});
    for (std::int32_t i = first; i < layout.GetLength(); ++i) {
        const RKRect rect = layout.GetRect(i);
        if (rect.top > visible.GetBottom())
            break;
        const char16_t letter = letters[static_cast<std::size_t>(i)];
        const bool isObject = letter == WC_CURSOR && objectsLeft-- > 0;
        if (rect.width > 0 && !isObject)
            glyphs.Add(placer.Place(font->GetGlyph(letter), rect, color));
    }
    // Children are placed before the base lays out, so that it finds them where they belong.
    PlaceObjects();
    ShowCursor();
    RKPane::Layout();
}

void RKParagraph::PlaceObjects()
{
    std::int32_t object = 0;
    // Starts at the beginning of the text and not at the view, because the n-th sign belongs to
    // the n-th child.
    for (std::int32_t i = 0; i < layout.GetLength() && object < GetTrueNumChildren(); ++i)
        if (text.GetCharAt(i) == WC_CURSOR) {
            const RKRect rect = layout.GetRect(i);
            GetTrueNthChild(object++)->SetPosition(rect.left, rect.top, false);
        }
}

void RKParagraph::ReleaseQuads()
{
    cursorQuad.reset();
    glyphs.Release();
    RKPane::ReleaseQuads();
}

void RKParagraph::OffsetQuads(NiPoint2 delta)
{
    if (cursorQuad)
        cursorQuad->Offset(delta.x, delta.y);
    glyphs.Offset(delta);
    RKPane::OffsetQuads(delta);
}

void RKParagraph::ClipQuads(const RKRect& clip)
{
    if (cursorQuad)
        cursorQuad->ClipTo(clip);
    glyphs.ClipTo(clip);
    RKPane::ClipQuads(clip);
}

// -- Saving -----------------------------------------------------------------------------------------------------------

void RKParagraph::Fields(Record& record)
{
    RKPane::Fields(record);
    if (record.IsSaving()) {
        // The font itself cannot be saved, so its name and size stand in for it until the fix-up
        // looks it up again.
        storedFont = font ? font->GetFontName() : nullptr;
        storedFontSize = font ? font->GetFontSize() : 0;
    }
    record.TextOrNull(storedFont);
    if (storedFont)
        record.Values(storedFontSize);
    record.WideText(text);
    // Only fills its place in the record: after loading, the text's own length is what counts.
    std::int32_t length = text.GetLength();
    record.Values(wrapWidth, length, cursor, maxChars, color);
    record.WideText(ignored);

    if (record.IsLoading())
        cursor = std::clamp(cursor, 0, text.GetLength());
    if (record.IsFixingUp()) {
        // The content may have lost the font since.
        font = g_kFontManager.GetFontGroup(storedFont.Get(), storedFontSize);
        if (!font)
            font = g_kFontManager.GetDefaultFont();
        storedFont.reset();
    }
}
