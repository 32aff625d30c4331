/*
 * Runs what is typed at the prompt and keeps the console's lines stacked. Enter leads from
 * KeyboardHandler to Execute, which closes the prompt, runs its text, adds the output below it and
 * opens a fresh prompt; ShowOutput and AddConsoleString insert above the prompt instead. Each line
 * takes its top from the bottom of the one before it. AddLine and InsertAbovePrompt only place
 * lines, so whoever calls them must end with HangDown, which fits the height to the last line,
 * moves the console and lays out what is in view.
 */
#include "ui/text/RKConsole.h"

#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "platform/Utf8.h"
#include "script/PyEmbed.h"
#include "script/PyEmbed_Console.h"
#include "script/PyEmbed_State.h"
#include "ui/drawing/RKFontManager.h"
#include "ui/text/RKPrompt.h"

// A new value moves no line by itself: SetAllLines keeps each left edge. It counts for lines
// placed later, and for the wrap width that GetLineWidth derives from it.
static float consoleTextIndent = RKCONSOLE_DEFAULT_TEXT_INDENT;

float RKConsole::GetTextIndent() { return consoleTextIndent; }
void RKConsole::SetTextIndent(float indent) { consoleTextIndent = indent; }

// Takes the output away as it reads it, so a piece of printed text reaches one caller only, be it
// AddOutput, ShowOutput or a caller from outside.
RKString RKConsole::GetPyString()
{
    const std::string printed = PyEmbed_TakeOutput();
    const std::optional<std::string> latin1 = FromUtf8(printed);
    return latin1 ? *latin1 : printed; // better some strange letters than nothing
}

// -- Lines ------------------------------------------------------------------------------------------------------------

// Nothing is laid out here: many lines may come at once.
void RKConsole::AddLine(RKParagraph* line)
{
    const RKUIObject* const last = GetLastChild();
    AddChild(line, consoleTextIndent, last ? last->GetBottom() : GetHeight(), false);
}

RKParagraph* RKConsole::NewLine(const RKString& text) const
{
    auto* const line = new RKParagraph(text, GetLineWidth(), nullptr, GetFontName(), fontSize);
    line->SetNoFocus(); // or a click on it would take the typing away from the prompt
    return line;
}

// What was typed stays as a line like any other.
void RKConsole::Close(RKPrompt& prompt)
{
    prompt.SetReadOnly(true);
    prompt.SetNoFocus();
}

RKPrompt* RKConsole::AddPrompt()
{
    if (auto* last = Cast<RKPrompt>(GetLastChild()))
        Close(*last);
    auto* const prompt = new RKPrompt(GetLineWidth(), GetFontName(), fontSize);
    AddLine(prompt);
    SetFocus(prompt);
    return prompt;
}

RKPrompt* RKConsole::GetPrompt()
{
    // A closed prompt counts too, since only the type is looked at. While Execute runs a line,
    // that line is still the last child, so text shown by the script goes above it and no second
    // prompt is made.
    auto* const prompt = Cast<RKPrompt>(GetLastChild());
    return prompt ? prompt : AddPrompt();
}

// Every break ends a piece, so "a\n" gives "a" and an empty line, and an empty text gives one
// empty line. AddOutput keeps that blank line; ShowOutput cuts off one final break first. The
// pieces are copies and may outlive the text.
static std::vector<RKString> SplitIntoLines(std::u16string_view text)
{
    std::vector<RKString> lines;
    for (std::size_t start = 0, end = 0; end != text.npos; start = end + 1) {
        end = text.find_first_of(u"\r\n", start);
        lines.emplace_back(text.substr(start, end - start));
    }
    return lines;
}

void RKConsole::AddOutput()
{
    for (const RKString& line : SplitIntoLines(GetPyString().GetText()))
        AddLine(NewLine(line));
}

void RKConsole::ShowOutput()
{
    if (GetWidth() == 0) // lines could not be wrapped yet
        return;
    // Taken only after the width check, or output printed before the first layout would be lost
    // instead of waiting.
    std::u16string text = GetPyString().GetText();
    if (text.empty())
        return;
    if (text.back() == u'\n')
        text.pop_back();
    for (const RKString& line : SplitIntoLines(text))
        InsertAbovePrompt(line);
    HangDown();
}

void RKConsole::AddConsoleString(const RKString& text)
{
    InsertAbovePrompt(text);
    HangDown();
}

void RKConsole::InsertAbovePrompt(const RKString& text)
{
    // Must come before the children are counted, as it may add the prompt. After it the prompt is
    // the last child, and its index is the count less one.
    RKPrompt* const prompt = GetPrompt();
    RKParagraph* const line = NewLine(text);
    InsertChild(GetNumChildren() - 1, line, consoleTextIndent, prompt->GetTop(), false);
    prompt->SetPosition(consoleTextIndent, line->GetBottom(), false);
}

void RKConsole::SetConsoleFont(const char* name, float size)
{
    fontName = name;
    fontSize = size;
    // Falls back to the default font as the paragraph's constructor does, so old lines and later
    // ones look alike.
    RKFontGroup* const font = g_kFontManager.GetFontGroup(name, size);
    SetAllLines([&](RKParagraph& line) { line.SetFontGroup(font ? font : g_kFontManager.GetDefaultFont(), false); });
}

// Changes each line and stacks them anew, for they may have another height.
template <class Change> void RKConsole::SetAllLines(Change change)
{
    float bottom = 0;
    for (std::int32_t i = 0; i < GetNumChildren(); ++i)
        if (auto* line = Cast<RKParagraph>(GetNthChild(i))) {
            change(*line);
            line->SetPosition(line->GetLeft(), bottom, false);
            bottom = line->GetBottom();
        }
    HangDown();
}

// -- Running ----------------------------------------------------------------------------------------------------------

bool RKConsole::Execute(RKPrompt& prompt)
{
    // Copied before anything runs, for the script may delete the prompt along with the console.
    const std::string line = prompt.GetString().GetCString();
    Close(prompt);
    // Becomes empty when the console is deleted, so no member may be touched after the run until
    // it has been checked.
    const ObjRef<RKConsole> self(this);
    PyEmbed_NoteTypedCode();
    const bool succeeded = PyEmbed_RunString(ToUtf8(line).c_str());
    if (!self) // the line ended the console
        return succeeded;
    history.push_back(line);
    recalled = NOTHING_RECALLED;
    AddOutput();
    AddPrompt();
    HangDown();
    return succeeded;
}

bool RKConsole::EvalString(const RKString& line)
{
    RKPrompt* const prompt = AddPrompt();
    prompt->SetTyped(line);
    return Execute(*prompt);
}

void RKConsole::Recall(bool older)
{
    if (history.empty())
        return;
    const std::size_t newest = history.size() - 1;
    // Walks a ring of the history plus one empty place, relying on unsigned wraparound. With three
    // lines, Up gives 2, 1, 0, the empty prompt, then 2 again; Down from the empty prompt begins
    // at 0.
    if (older)
        recalled = recalled == NOTHING_RECALLED ? newest : recalled - 1; // before the oldest comes nothing
    else
        recalled = recalled == newest ? NOTHING_RECALLED : recalled + 1; // which counts as -1
    GetPrompt()->SetTyped(recalled == NOTHING_RECALLED ? RKString() : RKString(history[recalled]));
    HangDown();
}

// -- Layout -----------------------------------------------------------------------------------------------------------

// Makes room for all lines and brings the last one to the pane's lower edge.
void RKConsole::HangDown()
{
    const RKUIObject* const last = GetLastChild();
    if (!last)
        return;
    Resize(GetWidth(), last->GetBottom(), false);
    if (const RKPane* pane = GetParent())
        SetPosition(0, pane->GetHeight() - GetHeight(), false);
    Layout();
}

void RKConsole::Layout()
{
    const RKPane* const pane = GetParent();
    if (pane && GetWidth() == 0 && pane->GetWidth() > 0) {
        SetBounds({0, 0, pane->GetWidth(), 0}, false);
        if (GetWidth() == 0) // less than a pixel; stacking the lines would come back here
            return;
        // Lines made while the width was 0 have a useless wrap width, so all are wrapped again
        // now. SetAllLines ends in HangDown, which calls Layout once more, this time past this
        // branch.
        GetPrompt();
        SetAllLines([this](RKParagraph& line) { line.SetWrapWidth(GetLineWidth(), false); });
        return;
    }
    if (!IsCompletelyVisible())
        return;
    // Lines by the thousand lie above the view: only those are looked at that are in it, or were before.
    const float top = GetClipRect().top - GetTop();
    std::int32_t i = GetNumChildren() - 1, first = i + 1;
    for (; i >= 0 && (i >= firstShown || GetNthChild(i)->GetBottom() > top); --i) {
        if (GetNthChild(i)->GetBottom() > top)
            first = i;
        if (GetNthChild(i)->IsVisible())
            GetNthChild(i)->Layout();
    }
    firstShown = first;
}

void RKConsole::ScreenResized()
{
    SetAllLines([](RKParagraph& line) { line.RecalcBounds(false); });
}

void RKConsole::UpdateCompletelyVisible()
{
    RKPane::UpdateCompletelyVisible();
    if (RKPane* pane = GetParent())
        pane->SetAlwaysHandleEvents();
}

// -- Keys -------------------------------------------------------------------------------------------------------------

ClassHandlers RKConsole::Handlers()
{
    return {On<&RKConsole::KeyboardHandler>(ET_KEYBOARD, "RKConsole::KeyboardHandler")};
}

void RKConsole::KeyboardHandler(RKEvent* event)
{
    auto* const key = Cast<RKKeyboardEvent>(event);
    const std::int32_t code = key ? key->GetUnicode() : 0;
    if (key && key->GetKeyState() == RKKeyboardEvent::KS_NORMAL && code == WC_RETURN) {
        key->SetHandled();
        Execute(*GetPrompt());
    } else if (key && key->GetKeyState() == RKKeyboardEvent::KS_KEYDOWN && (code == WC_UP || code == WC_DOWN)) {
        Recall(code == WC_UP);
    } else {
        const ObjRef<RKConsole> self(this);
        CallNextHandler(event);
        if (self)
            HangDown(); // a line that broke in two pushes the others up
    }
}

// -- Saving -----------------------------------------------------------------------------------------------------------

void RKConsole::Fields(Record& record)
{
    RKPane::Fields(record);
    record.List(
        history,
        [&](std::string& line) {
            std::optional<std::string> text(line);
            record.TextOrNull(text);
            line = text.value_or("");
        },
        4);
    record.TextOrNull(fontName);
    record.Values(fontSize);
}
