/*
 * Gives scripts the text controls RKParagraph, RKConsole and RKPrompt through three constexpr
 * tables, which AddParagraphBindings hands to AddClass. An entry either names a C++ function
 * directly or wraps it in a captureless lambda where the script's argument differs from the C++
 * one, such as narrow letters for an RKString. Text goes out in two ways: GetString fills an
 * RKString that the script supplies, and GetCString returns a plain character pointer. The values
 * after an entry's name are defaults for its last parameters.
 */
#include "script/binding/Bindings.h"
#include "ui/text/RKConsole.h"
#include "ui/text/RKPrompt.h"

namespace Bindings {

// Takes the text by pointer so that CreateW can offer null as its default; the five arguments
// after it go to the RKParagraph constructor unchanged.
static RKParagraph* CreateWideParagraph(const RKString* text, float wrapWidth, const NiColorA* color,
                                        const char* fontName, float fontSize, std::uint32_t flags)
{
    // Null becomes a default-constructed RKString, since dereferencing it would be undefined.
    return new RKParagraph(text ? *text : RKString(), wrapWidth, color, fontName, fontSize, flags);
}
// Doubles as the default flags of all three ways to create a paragraph and as the value scripts
// see under RKPF_READ_ONLY. A script that wants a paragraph created without it has to pass flags
// of its own.
constexpr std::uint32_t LABEL = RKParagraph::RKPF_READ_ONLY;

// Each text operation under two names, for narrow texts and for RKString.
#define TEXT_FUNCTIONS(Name)                                                                                           \
    method<+[](RKParagraph& to, const char* letters, bool update) { to.Name(RKString(letters), update); }>(#Name,      \
                                                                                                           true),      \
        method<&RKParagraph::Name>(#Name "W", true),

// The create entry has no name, so its list starts straight with the default text, while Create
// and CreateW put the name first; a changed default has to be repeated in all three. SetFontGroup
// uses a lambda to turn a reference into a pointer, and SetColor one to replace a null colour by
// NiColorA::WHITE. TEXT_FUNCTIONS already ends with a comma, so its uses follow one another
// without one.
constexpr ScriptFunction paragraphFunctions[] = {
    create<RKParagraph, const char*, float, const NiColorA*, const char*, float, std::uint32_t>("", 1, nullptr, "", 0,
                                                                                                LABEL),
    function<&ScriptLines::Make<RKParagraph, const char*, float, const NiColorA*, const char*, float, std::uint32_t>>(
        "Create", "", 1, nullptr, "", 0, LABEL),
    function<&CreateWideParagraph>("CreateW", 1, nullptr, "", 0, LABEL),
    method<&RKParagraph::GetFontGroup>("GetFontGroup"),
    method<+[](RKParagraph& to, RKFontGroup& font, bool update) { to.SetFontGroup(&font, update); }>("SetFontGroup",
                                                                                                     true),
    method<+[](RKParagraph& text, const NiColorA* color) { text.SetColor(color ? *color : NiColorA::WHITE); }>(
        "SetColor"),
    method<&RKParagraph::SetReadOnly>("SetReadOnly"),
    method<&RKParagraph::IsReadOnly>("IsReadOnly"),
    function<&RKParagraph::SetCursorBlinkInterval>("SetCursorBlinkInterval"),
    method<+[](const RKParagraph& paragraph, RKString& text) { text = paragraph.GetString(); }>("GetString"),
    method<+[](const RKParagraph& paragraph) { return paragraph.GetString().GetCString(); }>("GetCString"),
    method<&RKParagraph::GetWrapWidth>("GetWrapWidth"),
    method<&RKParagraph::SetWrapWidth>("SetWrapWidth", true),
    method<&RKParagraph::SetMaxChars>("SetMaxChars"),
    method<&RKParagraph::GetMaxChars>("GetMaxChars"),
    method<&RKParagraph::InsertChild>("InsertChild", 0, 0, true),
    method<+[](RKParagraph& to, std::uint16_t letter, bool update) { to.InsertChar(letter, update); }>("InsertChar",
                                                                                                       true),
    method<+[](RKParagraph& to, std::uint16_t letter, bool update) { to.AppendChar(letter, update); }>("AppendChar",
                                                                                                       true),
    method<&RKParagraph::RecalcBounds>("RecalcBounds", true),
    TEXT_FUNCTIONS(InsertString) TEXT_FUNCTIONS(AppendString) TEXT_FUNCTIONS(SetString)
        method<+[](RKParagraph& text, const char* letters) { text.SetIgnoreString(RKString(letters)); }>(
            "SetIgnoreString"),
    method<&RKParagraph::SetIgnoreString>("SetIgnoreStringW"),
    method<&RKParagraph::SetCursorPosition>("SetCursorPosition"),
    method<&RKParagraph::MoveCursorToStart>("MoveCursorToStart"),
    method<&RKParagraph::MoveCursorToEnd>("MoveCursorToEnd"),
    {"RKPF_READ_ONLY", LABEL},
    {"RKPF_INSERT_MODE", RKParagraph::RKPF_INSERT_MODE},
    {"RKPF_WORD_WRAP", RKParagraph::RKPF_WORD_WRAP},
    {"RKPF_RECALC_BOUNDS", RKParagraph::RKPF_RECALC_BOUNDS},
    {"RKPF_FLAGS_MASK", static_cast<std::int32_t>(RKParagraph::RKPF_FLAGS_MASK)},
};

// -- Console ----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction consoleFunctions[] = {
    method<+[](RKConsole& console, const char* line) { return console.EvalString(RKString(line)); }>("EvalString"),
    method<+[](RKConsole& console, const char* text) { console.AddConsoleString(RKString(text)); }>("AddConsoleString"),
    method<&RKConsole::SetConsoleFont>("SetConsoleFont"),
    function<+[] { return RKConsole::GetPyString().GetCString(); }>("GetPyString"),
    function<&RKConsole::SetTextIndent>("SetTextIndent"),
    function<&RKConsole::GetTextIndent>("GetTextIndent"),
};

// All three constructor parameters have defaults, so a script can make a prompt with no arguments
// and gets 0.5, nullptr and 0.
constexpr ScriptFunction promptFunctions[] = {
    create<RKPrompt, float, const char*, float>(0.5, nullptr, 0),
    method<+[](const RKPrompt& prompt, RKString& text) { text = prompt.GetString(); }>("GetString"),
    method<+[](const RKPrompt& prompt) { return prompt.GetString().GetCString(); }>("GetCString"),
    method<&RKPrompt::SetCursorPosition>("SetCursorPosition"),
};

// The tables have static storage and outlast this call, so what is registered here may go on
// referring to them.
void AddParagraphBindings()
{
    AddClass(scriptClass<RKParagraph>(paragraphFunctions));
    AddClass(scriptClass<RKConsole>(consoleFunctions));
    AddClass(scriptClass<RKPrompt>(promptFunctions));
}

} // namespace Bindings
