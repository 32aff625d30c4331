#include "tests/ui/ArtProgram.h"

#include "platform/input/Keyboard.h"
#include "ui/text/RKConsole.h"
#include "ui/text/RKPrompt.h"

using Text = ArtProgram;

// The lines as they are shown, with "|" between them.
static std::string Lines(const TextLayout& layout, const std::string& text)
{
    std::string lines;
    float top = 0;
    for (std::int32_t i = 0; i < layout.GetLength(); ++i) {
        const RKRect place = layout.GetRect(i);
        // One "|" for each 16 pixels down to this character, so an empty line shows as "||". The
        // margin takes up rounding.
        for (; top + 0.001f < place.top; top += 16 / 768.0f)
            lines += '|';
        // Line breaks, and a blank that no longer fits at the end of a line, have no width.
        if (place.width > 0)
            lines += text[static_cast<std::size_t>(i)];
    }
    return lines;
}

TEST_F(Text, LinesBreakBetweenWordsOrInTheMiddle)
{
    const struct {
        const char* text;
        float width; // in pixels; a letter has 8, a blank 4
        bool wordWrap;
        const char* lines;
    } cases[] = {
        {"ab cd", 36, true, "ab cd"}, // exactly
        {"ab cd", 35, true, "ab |cd"},
        {"ab cd", 35, false, "ab c|d"},
        {"ab abcdefgh c", 40, true, "ab |abcde|fgh c"}, // wider than a line: it is broken, but stays together
        {"abcde abc", 43, true, "abcde|abc"},           // the blank ends the line
        {"ab\ncd\n", 100, true, "ab|cd|"},
        {"ab\r\ncd", 100, true, "ab||cd"},
        {"a\tb", 100, true, "a\tb"},
        {"", 100, true, ""},
        {"abc", 4, true, "a|b|c"}, // never an empty line first
    };
    // "ab cd" takes 4 * 8 + 4 = 36 pixels, so it fits into 36 but not into 35. In 40 pixels the
    // long word starts a line of its own and breaks after 5 letters; the rest, "fgh c", takes 36.
    // A line of 4 pixels is narrower than a letter and still gets one.
    for (const auto& [text, width, wordWrap, lines] : cases) {
        TextLayout layout;
        layout.Lay(RKString(text).GetText(), *font, {width / 1024, wordWrap, 0, {}});
        EXPECT_EQ(Lines(layout, text), lines) << text << ' ' << width;
    }

    TextLayout layout;
    // The tab leads to the stop at 40, not 40 pixels on from the end of the a at 8.
    layout.Lay(u"a\tb", *font, {});
    EXPECT_FLOAT_EQ(layout.GetRect(2).left * 1024, 40);
    // The sum of 77 widths may be rounded; given exactly that width, the text must not break.
    const std::u16string letters(77, u'i');
    layout.Lay(letters, *font, {});
    const float width = layout.GetWidth();
    layout.Lay(letters, *font, {width, true, 0, {}});
    EXPECT_EQ(layout.GetWidth(), width); // fits into its own width
}

TEST_F(Text, CursorAndClicksMeet)
{
    TextLayout layout;
    layout.Lay(u"abi\nc", *font, {});
    const struct {
        float x, y; // pixels
        std::int32_t position;
        float cursor; // where the text cursor then stands
    } cases[] = {
        {3, 5, 0, 0},  {5, 5, 1, 7},  {11, 5, 1, 7},    {500, 5, 3, 18},
        {1, 20, 4, 0}, {7, 20, 5, 6}, {500, 500, 5, 6}, {-5, -5, 0, 0},
    };
    // The middle of a letter decides: the a reaches from 0 to 8, so 3 gives position 0 and 5 gives
    // 1. The cursor, 2 wide, is centred between letters, 8 - 1 = 7, but stays within the line: 0
    // at its start and 20 - 2 = 18 at its end.
    for (const auto& [x, y, position, cursor] : cases) {
        EXPECT_EQ(layout.FindPosition({x / 1024, y / 768}), position) << x << ' ' << y;
        EXPECT_FLOAT_EQ(layout.GetCursorRect(position).left * 1024, cursor) << x << ' ' << y;
    }
}

TEST_F(Text, TypingChangesIt)
{
    auto* field = new RKParagraph("abcde", 1, nullptr, nullptr, 0, 0);
    field->SetFontGroup(font);
    g_kRootWindow.AddChild(field);
    g_kRootWindow.SetFocus(field);
    field->SetMaxChars(7);
    field->SetIgnoreString("x");

    // Characters and backspace act with KS_NORMAL; cursor keys, delete, insert and the cut act
    // when the key comes up.
    constexpr std::int32_t types = RKKeyboardEvent::KS_NORMAL, comesUp = RKKeyboardEvent::KS_KEYUP;
    const struct {
        std::int32_t key, state;
        const char* text;
        std::int32_t cursor;
    } steps[] = {
        {'f', types, "abcdef", 6},
        {'x', types, "abcdef", 6}, // refused
        {WC_F1, types, "abcdef", 6},
        {WC_NUMPAD7, types, "abcdef7", 7},
        {'g', types, "abcdef7", 7}, // full
        {WC_BACKSPACE, types, "abcdef", 6},
        {WC_HOME, comesUp, "abcdef", 0},
        {WC_BACKSPACE, types, "abcdef", 0},
        {WC_DELETE, comesUp, "bcdef", 0},
        {WC_RIGHT, comesUp, "bcdef", 1},
        {WC_INSERT, comesUp, "bcdef", 1}, // from now on it replaces
        {'X', types, "bXdef", 2},
        {WC_CTRL_K, comesUp, "bX", 2},
        {'y', types, "bXy", 3}, // behind the end there is nothing to replace
        {WC_LEFT, comesUp, "bXy", 2},
    };
    // Each step goes on from the last. After insert the X at position 1 replaces the c, and the
    // cut then removes all from position 2 on.
    for (const auto& [key, state, text, cursor] : steps) {
        Key(key, state);
        EXPECT_EQ(field->GetString().GetCString(), text) << key;
        EXPECT_EQ(field->GetCursorPosition(), cursor) << key;
    }
    Keyboard::Get().SetCapsLock(true);
    // Caps Lock makes it an A, and as typing still replaces, it takes the place of the y at
    // position 2.
    Key('a', types);
    Keyboard::Get().SetCapsLock(false);
    EXPECT_EQ(field->GetString().GetCString(), "bXA");

    field->SetReadOnly(true);
    EXPECT_FALSE(Key('b', types));
    EXPECT_EQ(field->GetString().GetCString(), "bXA");
    field->SetCursorPosition(1000);
    EXPECT_EQ(field->GetCursorPosition(), 3);
}

TEST_F(Text, ADeletedFieldStopsBlinking)
{
    const std::size_t objects = RKObject::GetObjectCount();
    auto* field = new RKParagraph("abc", 1, nullptr, nullptr, 0, 0);
    g_kRootWindow.AddChild(field);
    g_kRootWindow.SetFocus(field);
    // With the focus, the field brings at least one object besides itself, which has to go with
    // it.
    EXPECT_GT(RKObject::GetObjectCount(), objects + 1);
    field->RequestDestroy(); // as a script does it
    EXPECT_EQ(RKObject::GetObjectCount(), objects);
}

TEST_F(Text, ObjectsLieAmongTheLetters)
{
    // The literal is split because the b would otherwise be read as a further hex digit of the
    // escape.
    auto* text = new RKParagraph(RKString(std::u16string_view(u"a\xE098"
                                                              u"b\xE098")),
                                 1);
    text->SetFontGroup(font);
    g_kRootWindow.AddChild(text);
    auto* first = new RKPane(32 / 1024.0f, 32 / 768.0f);
    auto* second = new RKPane(8 / 1024.0f, 8 / 768.0f);
    // Children belong to the placeholders in their order. The a ends at 8, then come 32 pixels of
    // pane and 8 of b, so the second pane stands at 48. The taller one sets the height.
    text->InsertChild(0, first);
    text->InsertChild(1, second);
    text->RecalcBounds();
    EXPECT_FLOAT_EQ(first->GetLeft() * 1024, 8);
    EXPECT_FLOAT_EQ(second->GetLeft() * 1024, 48);
    EXPECT_FLOAT_EQ(text->GetHeight() * 768, 32);
    EXPECT_FALSE(text->GetFocus());
}

// A text is as large as its letters, also after the screen has changed, unless somebody has made it larger.
TEST_F(Text, KeepsItsSizeInPixels)
{
    auto* text = new RKParagraph("abcd", 1);
    auto* wide = new RKParagraph("abcd", 1);
    for (RKParagraph* paragraph : {text, wide}) {
        paragraph->SetFontGroup(font);
        g_kRootWindow.AddChild(paragraph);
    }
    // Sized by hand, this one keeps its 0.5 on a wider screen, while the other keeps 4 * 8 = 32
    // pixels.
    wide->Resize(0.5f, 0.5f);
    g_kIconManager.SetScreenWidth(2048);
    g_kRootWindow.Layout();
    EXPECT_FLOAT_EQ(text->GetWidth() * 2048, 32);
    EXPECT_EQ(wide->GetWidth(), 0.5f);
    g_kIconManager.SetScreenWidth(1024);
    g_kRootWindow.Layout();
    EXPECT_FLOAT_EQ(text->GetWidth() * 1024, 32);
}

TEST_F(Text, PromptsKeepTheirBeginning)
{
    auto* prompt = new RKPrompt(1.0f);
    prompt->SetFontGroup(font);
    g_kRootWindow.AddChild(prompt);
    g_kRootWindow.SetFocus(prompt);
    Key('a', RKKeyboardEvent::KS_NORMAL);
    Key(WC_HOME, RKKeyboardEvent::KS_KEYUP);
    // The beginning "> " takes positions 0 and 1, so neither Home, Left nor a click gets the
    // cursor before 2.
    EXPECT_EQ(prompt->GetCursorPosition(), 2);
    // The key is handled, but there is nothing behind the beginning to delete.
    EXPECT_TRUE(Key(WC_BACKSPACE, RKKeyboardEvent::KS_NORMAL));
    Key(WC_LEFT, RKKeyboardEvent::KS_KEYUP);
    Press(0.001f, 0.001f);
    EXPECT_EQ(prompt->GetCursorPosition(), 2);
    EXPECT_EQ(prompt->GetString().GetCString(), "a");
    EXPECT_EQ(prompt->RKParagraph::GetString().GetCString(), "> a");
}

TEST_F(Text, CharactersWithoutAGlyphAreSpacedOrSubstituted)
{
    font->SetHorizontalSpacing(2);
    TextLayout layout;
    layout.Lay(u"a\u00E9b", *font, {});
    // The letter in the middle has no width but still gets its spacing: 8 + 2 + 2 = 12.
    EXPECT_FLOAT_EQ(layout.GetRect(2).left * 1024, 12);

    font->SetIconLocation(0, 0, 0, 0, 6, 16);
    // Glyph 0 stands in with its 6 pixels, not the cursor glyph with 2, and no spacing follows the
    // last character.
    layout.Lay(std::u16string(1, WC_CURSOR), *font, {});
    EXPECT_FLOAT_EQ(layout.GetWidth() * 1024, 6) << "an object's character without its object";
}

TEST_F(Text, IsMeasuredOutOfViewToo)
{
    auto* paragraph = new RKParagraph("abc");
    paragraph->SetFontGroup(font);
    g_kRootWindow.AddChild(paragraph, 2, 2);
    // At (2, 2) the paragraph lies wholly outside the root. Asked for no width, it still takes 3 *
    // 8 = 24 pixels.
    paragraph->Resize(0, paragraph->GetHeight());
    EXPECT_FLOAT_EQ(paragraph->GetWidth() * 1024, 24);
}
