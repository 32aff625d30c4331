#pragma once

#include "framework/texts/OptionalText.h"
#include "framework/texts/RKString.h"
#include "ui/RKPane.h"
#include "ui/drawing/QuadList.h"
#include "ui/text/TextLayout.h"

// A text: a label, or a field to type in.
//
// It is as large as its text, which is broken into lines at the wrap width. A character WC_CURSOR in the text stands
// for the paragraph's next child, which takes its place among the letters.
//
// An editable paragraph shows a blinking cursor while it has the true focus. Only one can have that, so one timer
// serves all; it runs only then and is never saved.
class RKParagraph : public RKPane {
    RK_CLASS(RKParagraph, RKPane, 521, Creatable{}, OwnHandlers{})

    enum Flags : std::uint32_t {
        RKPF_READ_ONLY = 0x80000000,
        RKPF_INSERT_MODE = 0x40000000, // typing pushes what follows on, else it replaces it
        RKPF_WORD_WRAP = 0x20000000,   // lines end between words
        RKPF_RECALC_BOUNDS = 0x10000000,
        RKPF_FLAGS_MASK = 0xF0000000
    };

    // An editable paragraph sends it to itself.
    static constexpr std::int32_t ET_KEY_TYPED = FIRST_RK_UI_MODULE_EVENT_TYPE + 3;

    explicit RKParagraph(std::int32_t id = 0) : RKPane(id) {}
    // Without a colour white, in the default font when there is none of that name.
    explicit RKParagraph(const RKString& text, float wrapWidth = 1, const NiColorA* color = nullptr,
                         const char* fontName = nullptr, float fontSize = 0, std::uint32_t flags = RKPF_READ_ONLY);
    ~RKParagraph() override;

    // -- The text -----------------------------------------------------------------------------------------------------
    virtual RKString GetString() const { return text; }
    void SetString(const RKString& newText, bool update = true);
    // At the cursor; `Append` at the end.
    void InsertChar(char16_t character, bool update = true);
    void InsertString(const RKString& other, bool update = true);
    void AppendChar(char16_t character, bool update = true) { MoveCursorToEnd(), InsertChar(character, update); }
    void AppendString(const RKString& other, bool update = true) { MoveCursorToEnd(), InsertString(other, update); }
    std::int32_t GetLength() const { return text.GetLength(); }

    // -- How it looks -------------------------------------------------------------------------------------------------
    RKFontGroup* GetFontGroup() const { return font; }
    void SetFontGroup(RKFontGroup* group, bool update = true);
    const NiColorA& GetColor() const { return color; }
    void SetColor(const NiColorA& newColor);
    float GetWrapWidth() const { return wrapWidth; }
    void SetWrapWidth(float width, bool update = true);
    void RecalcBounds(bool update = true); // makes it as large as its text

    // -- Typing -------------------------------------------------------------------------------------------------------
    bool IsReadOnly() const { return GetFlags() & RKPF_READ_ONLY; }
    void SetReadOnly(bool on);
    std::int32_t GetCursorPosition() const { return cursor; }
    virtual void SetCursorPosition(std::int32_t position); // -1: the end
    void MoveCursorToStart() { SetCursorPosition(0); }
    void MoveCursorToEnd() { SetCursorPosition(text.GetLength()); }
    // How many characters can be typed; a longer text is not cut.
    std::int32_t GetMaxChars() const { return maxChars; }
    void SetMaxChars(std::int32_t count) { maxChars = count; }
    void SetIgnoreString(const RKString& characters) { ignored = characters; } // that cannot be typed
    void SetSingleLine() { ignored = "\r\n\t"; }       // Enter and Tab are for what is around the field
    static void SetCursorBlinkInterval(float seconds); // for the next field that is typed in

    void InsertChild(std::int32_t position, RKUIObject* child, float x = 0, float y = 0, bool update = true) override;
    void IconGroupsSwitched() override { RecalcBounds(false); }
    void GotTrueFocus(bool update) override;
    void LostTrueFocus(bool update) override;
    void Layout() override;
    void ReleaseQuads() override;
    void OffsetQuads(NiPoint2 delta) override;
    void ClipQuads(const RKRect& clip) override;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    void KeyboardHandler(RKEvent* event);

private:
    enum class Change { NONE, CURSOR, TEXT };

    Change TypeKey(std::int32_t character); // keys that go down and repeat
    Change ReleaseKey(std::int32_t key);    // arrows and their like
    void Erase(std::int32_t position, std::int32_t count);

    void Measure();
    void PlaceObjects();
    void ShowCursor();
    void StartBlinking();
    bool IsTypedIn() const { return HasTrueFocus() && !IsReadOnly(); }

    void MouseHandler(RKEvent* event);
    void CursorBlinkHandler(RKEvent* event);

    RKString text;
    TextLayout layout;
    NiPointer<RKFontGroup> font;
    float wrapWidth = 1;
    NiColorA color = NiColorA::WHITE;
    QuadList glyphs;
    NiPoint2 measured; // the size that the text gave it

    std::int32_t cursor = 0;
    std::unique_ptr<RKIconPoly> cursorQuad;
    RKString ignored;
    std::int32_t maxChars = INT32_MAX;

    // The font as it is saved; while a game loads, all there is of it.
    OptionalText storedFont;
    float storedFontSize = 0;
};
