#pragma once

#include "framework/texts/OptionalText.h"
#include "framework/texts/RKString.h"
#include "ui/RKPane.h"

#include <string>

class RKParagraph;
class RKPrompt;

// Runs lines of Python and shows what they print. Its children are its lines, the oldest first; the last one is the
// prompt, and only there can be typed. It hangs from the lower edge of its pane and grows upwards; lines are never
// taken away.
//
// It takes its width from the pane in which it is first laid out. From then on that pane swallows every key that
// reaches it.
class RKConsole : public RKPane {
    RK_CLASS(RKConsole, RKPane, 517, Creatable{}, OwnHandlers{})

    explicit RKConsole(std::int32_t id = 0) : RKPane(id) { SetBatchChildPolys(false); }

    // As if it had been typed. False when it failed.
    bool EvalString(const RKString& line);
    void AddConsoleString(const RKString& text); // a line of its own above the prompt
    void ShowOutput();                           // the same for all that scripts have printed since it was last shown
    void SetConsoleFont(const char* name, float size);

    // How far lines stand from the left edge; fraction of the screen, of all consoles.
    static float GetTextIndent();
    static void SetTextIndent(float indent);
    // What scripts have printed since the last call.
    static RKString GetPyString();

    void Layout() override;
    void UpdateCompletelyVisible() override;
    void ScreenResized() override;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    static constexpr std::size_t NOTHING_RECALLED = ~std::size_t{0};

    RKPrompt* GetPrompt(); // made when there is none
    RKPrompt* AddPrompt();
    RKParagraph* NewLine(const RKString& text) const;
    void AddLine(RKParagraph* line);
    void InsertAbovePrompt(const RKString& text);
    void AddOutput();
    template <class Change> void SetAllLines(Change change);
    bool Execute(RKPrompt& prompt);
    static void Close(RKPrompt& prompt);
    void Recall(bool older);
    void HangDown();
    const char* GetFontName() const { return fontName.Get(); }
    float GetLineWidth() const { return GetWidth() - GetTextIndent(); }

    void KeyboardHandler(RKEvent* event);

    std::vector<std::string> history; // as it was run, the oldest first
    std::size_t recalled = NOTHING_RECALLED;
    OptionalText fontName;
    float fontSize = 0;
    std::int32_t firstShown = 0; // the lines before it were out of view when it was last laid out
};
