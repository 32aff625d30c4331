/*
 * Times text, quads, mouse events and the console of the user interface. The benchmarks share one
 * Toolkit, started by whichever runs first, and the one root window. Each that adds a pane or a
 * paragraph to that window deletes it before it returns, so that the next does not work with
 * leftovers. The checks after the loops make sure that the timed work really had its effect.
 */
#include "bench/Interpreter.h"

#include "engine/images/NiImage.h"
#include "framework/input/RKIEvent.h"
#include "tests/ui/StartToolkit.h"
#include "ui/RKRootPane.h"
#include "ui/controls/RKButtonBase.h"
#include "ui/drawing/RKFontManager.h"
#include "ui/text/RKConsole.h"
#include "ui/text/RKParagraph.h"

#include "bench/Require.h"

#include <cstdio>
#include <unistd.h>

namespace {

// The toolkit with one font whose letters are all alike.
struct Toolkit {
    // Built on the first call and kept until the program ends, so the start of the toolkit and the
    // loading of the font stay out of the timed loops.
    static Toolkit& Get()
    {
        static Toolkit toolkit;
        return toolkit;
    }

    Toolkit()
    {
        StartToolkit();
        const std::int32_t texture = font->LoadIconTexture("data/Textures/Icons/Wheelhouse14.png", false);
        // Covers the visible ASCII characters, 33 to 126. The space, 32, has no icon and gets its
        // width separately below.
        for (std::int32_t letter = 33; letter < 127; ++letter)
            font->SetIconLocation(letter, texture, 0, 0, 8, 18);
        font->SetSpaceWidth(4);
        g_kFontManager.RegisterFont("Bench", 14, "none", "none");
        g_kFontManager.AddFontGroup(font);
    }

    // A thousand letters in words and lines, in the middle of the screen.
    RKParagraph* AddText() const
    {
        RKString text;
        // Each seventh character is a space, so words have six letters and word wrap finds places
        // to break.
        for (int i = 0; i < 1000; ++i)
            text.Append(i % 7 == 6 ? " " : "e");
        constexpr std::uint32_t label = RKParagraph::RKPF_READ_ONLY | RKParagraph::RKPF_WORD_WRAP;
        auto* paragraph = new RKParagraph(text, 0.5f, nullptr, nullptr, 0, label);
        paragraph->SetFontGroup(font, false);
        paragraph->RecalcBounds(false);
        g_kRootWindow.AddChild(paragraph, 0.125f, 0.125f);
        return paragraph;
    }

    NiPointer<RKFontGroup> font = new RKFontGroup("Bench", 14);
};

void LayOutText(benchmark::State& state)
{
    RKParagraph* text = Toolkit::Get().AddText();
    for (auto _ : state)
        text->Layout();
    Require(state, text->IsCompletelyVisible() && text->GetHeight() > 0, "the text is not shown");
    delete text;
}
BENCHMARK(LayOutText)->Unit(benchmark::kMicrosecond);

void MeasureText(benchmark::State& state)
{
    RKParagraph* text = Toolkit::Get().AddText();
    for (auto _ : state)
        text->RecalcBounds(false);
    Require(state, text->GetHeight() > 0, "the text was not measured");
    delete text;
}
BENCHMARK(MeasureText)->Unit(benchmark::kMicrosecond);

void MoveText(benchmark::State& state)
{
    RKParagraph* text = Toolkit::Get().AddText();
    float step = 1 / 1024.0f;
    // The sign flips before each move, so the text swings between two places and never wanders off
    // the screen, however many rounds are run. The step is a power of two, which a float holds
    // exactly.
    for (auto _ : state)
        text->Move(step = -step, 0);
    Require(state, text->IsCompletelyVisible() && text->GetHeight() > 0, "the text is not shown");
    delete text;
}
BENCHMARK(MoveText)->Unit(benchmark::kMicrosecond);

void AddAndRemoveQuad(benchmark::State& state)
{
    const RKIconLocation* letter = Toolkit::Get().font->GetIcon('e');
    RKIconBatchList batches;
    const auto add = [&] {
        RKIconBatch& batch = batches.GetBatch(*letter->texture, IconClamp::NONE);
        return batch.AddPoly({0, 0, 0.1f, 0.1f}, letter->corners, NiColorA::WHITE);
    };
    // This first quad is held through the loop, so the batch is never empty while it is timed.
    // What add returns inside the loop is a temporary that ends with its statement.
    const auto first = add();
    for (auto _ : state)
        Require(state, add() != nullptr, "the batch takes no quad");
}
BENCHMARK(AddAndRemoveQuad);

// From one button of a menu to the next. The menu lies six panes deep, and each pane has ten children.
void MoveMouseOverMenu(benchmark::State& state)
{
    Toolkit::Get();
    auto* outermost = new RKPane(1.0f, 1.0f);
    g_kRootWindow.AddChild(outermost);
    RKPane* menu = outermost;
    // Five rounds add five inner panes to the outermost one, which makes six. The nine small panes
    // at each level lie at 0.9, away from the mouse, but still have to be passed over in the
    // search.
    for (int depth = 1; depth < 6; ++depth) {
        auto* inner = new RKPane(1.0f, 1.0f);
        for (int i = 0; i < 9; ++i)
            menu->AddChild(new RKPane(0.05f, 0.05f), 0.9f, 0.9f);
        menu->AddChild(inner);
        menu = inner;
    }
    for (int i = 0; i < 10; ++i)
        menu->AddChild(new RKButtonBase(0.2f, 0.05f), 0.1f, 0.05f * static_cast<float>(i));

    int place = 0;
    for (auto _ : state) {
        // The place moves on before it is used, so each event enters another button than the last.
        // The point is the middle of the button's height: for place 3 it is y = 0.175, and that
        // button reaches from 0.15 to 0.20.
        const EventRef event = new RKMouseEvent(0.2f, 0.025f + 0.05f * static_cast<float>(place = (place + 1) % 10), 0);
        g_kRootWindow.ProcessEvent(event);
    }
    Require(state, g_kRootWindow.GrabMouse(menu->GetNthChild(place)), "the mouse is not over its button");
    delete outermost;
}
BENCHMARK(MoveMouseOverMenu)->Unit(benchmark::kMicrosecond);

// What is printed goes to the program's own output too, but not into the table of figures.
class SilentOutput {
public:
    // The descriptor is duplicated first, because freopen closes the one that stdout had.
    SilentOutput() : before(dup(STDOUT_FILENO)) { std::freopen("/dev/null", "w", stdout); }
    // The flush must come before dup2: text still in the buffer then goes to /dev/null and not
    // into the restored output. The duplicate is closed last, once it has been copied back.
    ~SilentOutput()
    {
        std::fflush(stdout);
        dup2(before, STDOUT_FILENO);
        close(before);
    }

private:
    int before;
};

void PrintLinesInConsole(benchmark::State& state)
{
    Toolkit::Get();
    StartInterpreter();
    // Made after the interpreter has started, so messages from that start can still be seen.
    // Output returns when the function ends.
    const SilentOutput silent;
    for (auto _ : state) {
        // Each round gets a new console, so lines do not pile up from one round to the next.
        // Building and deleting it are kept off the clock.
        state.PauseTiming();
        auto* pane = new RKPane(0.5f, 0.5f);
        g_kRootWindow.AddChild(pane);
        auto* console = new RKConsole;
        pane->AddChild(console);
        state.ResumeTiming();
        Require(state, console->EvalString("for i in range(2000): print('a line of some length', i)"),
                "the line failed");
        state.PauseTiming();
        delete pane;
        state.ResumeTiming();
    }
}
BENCHMARK(PrintLinesInConsole)->Unit(benchmark::kMillisecond);

} // namespace
