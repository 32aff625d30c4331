/*
 * Measures the widgets in two groups: a scrolling list of ship menus, where a menu is opened,
 * closed or added, and a gauge whose value does not change. StartWidgets has to run before any
 * widget is made, as it supplies the icons and the default font. ListWindow builds the list for
 * the first group. The gauge benchmarks differ in where the values come from, the getters of a
 * ship's hull or Python functions, and share UpdateHalfFullGauge for the loop and the check.
 */
#include "bench/Interpreter.h"
#include "bench/Require.h"
#include "tests/ships/TestShips.h"
#include "tests/ui/StartToolkit.h"
#include "ui/RKRootPane.h"
#include "ui/drawing/RKFontManager.h"
#include "widgets/HXButton.h"
#include "widgets/HXFillGauge.h"
#include "widgets/HXMenu.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"

#include <benchmark/benchmark.h>

namespace widget_bench {

// The toolkit with the widgets' icons and a default font whose letters are all alike.
static void StartWidgets()
{
    StartToolkit();
    // The managers are global and keep their groups from one benchmark to the next. The font is
    // added in the same first call, so the icon group stands for both.
    if (g_kIconManager.GetIconGroup(WidgetIcons::GetGroupName()))
        return;
    auto* icons = new RKIconGroup(WidgetIcons::GetGroupName());
    icons->LoadIconTexture("data/Textures/Icons/Vexil_1024.png", false);
    for (const std::int32_t number :
         {WidgetIcons::PLATE, WidgetIcons::FOCUS_MARKER, WidgetIcons::LEFT_CAP, WidgetIcons::RIGHT_CAP,
          WidgetIcons::CHECK_MARK, WidgetIcons::CLOSE_ARROW, WidgetIcons::OPEN_ARROW})
        icons->SetIconLocation(number, 0, 0, 0, 16, 23);
    g_kIconManager.RegisterIconGroup(icons->GetName(), "none", "none");
    g_kIconManager.AddIconGroup(icons);

    auto* font = new RKFontGroup("Widgets", 14);
    font->LoadIconTexture("data/Textures/Icons/Wheelhouse14.png", false);
    // These are the 94 visible ASCII characters. The space is not among them and gets its width
    // below.
    for (std::int32_t letter = '!'; letter <= '~'; ++letter)
        font->SetIconLocation(letter, 0, 0, 0, 8, 18);
    font->SetSpaceWidth(4);
    g_kFontManager.RegisterFont("Widgets", 14, "none", "none");
    g_kFontManager.AddFontGroup(font);
    g_kFontManager.SetDefaultFont("Widgets", 14);
}

// Returns a closed-off branch of one menu and eight buttons that has no parent yet; the caller has
// to add it to a list. OpenMenuInList relies on the number eight in its check.
static HXMenu* NewShipMenu()
{
    auto* menu = new HXMenu("Candlewether");
    for (int i = 0; i < 8; ++i)
        menu->AddChild(new HXButton("Subsystem"), 0, 0, false);
    return menu;
}

// A scrolling window without a style, which shows 12 of its list's 30 rows.
struct ListWindow {
    ListWindow()
    {
        StartWidgets();
        window = std::make_unique<HXStylizedWindow>(nullptr, nullptr, nullptr, 0.0f, 0.0f, nullptr, true, 0.3f, 0.4f);
        g_kRootWindow.AddChild(window.get());
        window->AddChild(list = new HXSubPane(DEFAULT_HX_INDENT_VERT, true));
        for (int i = 0; i < 30; ++i)
            list->AddChild(NewShipMenu());
    }

    std::unique_ptr<HXStylizedWindow> window;
    // A plain pointer into the window's tree, valid only as long as the window is.
    HXSubPane* list;
};

// One iteration is one opening or one closing.
static void OpenMenuInList(benchmark::State& state)
{
    const ListWindow fixture;
    // The second of 30 menus, so 28 rows lie below it.
    auto* menu = fixture.list->GetOwnChild<HXMenu>(1);
    const float closedHeight = fixture.list->GetHeight();
    for (auto _ : state)
        menu->IsOpened() ? menu->Close() : menu->Open();
    // The loop can end with the menu open or closed, depending on the number of passes. The check
    // needs it open.
    menu->Open();
    // The eight buttons must add at least eight title bars to the height.
    Require(state, fixture.window->GetInteriorPane()->GetHeight() >= closedHeight + 8 * menu->GetTitleBarHeight(),
            "The list has not grown.");
}
BENCHMARK(OpenMenuInList)->Unit(benchmark::kMicrosecond);

static void AddShipToList(benchmark::State& state)
{
    const ListWindow fixture;
    const float before = fixture.list->GetHeight();
    for (auto _ : state) {
        // Making the menu is part of the timed work, as well as adding it.
        HXMenu* menu = NewShipMenu();
        fixture.list->AddChild(menu);
        state.PauseTiming();
        Require(state, fixture.list->GetHeight() > before, "The list has not grown.");
        // Takes the menu out again untimed, so that every pass adds to a list of 30 and the cost
        // does not grow with the number of passes.
        fixture.list->DeleteChild(menu);
        state.ResumeTiming();
    }
}
BENCHMARK(AddShipToList)->Unit(benchmark::kMicrosecond);

// Expects a gauge whose source already reports half of its maximum. The loop changes nothing in
// that source, so the figure is for an update that finds the same value again.
static void UpdateHalfFullGauge(benchmark::State& state, HXFillGauge& gauge)
{
    gauge.Resize(0.25f, 0.02f, false);
    g_kRootWindow.AddChild(&gauge);
    for (auto _ : state)
        gauge.UpdateGauge();
    // Half of 0.25 is 0.125. A float holds both exactly, so they can be compared for equality.
    Require(state, gauge.GetFirstChild()->GetWidth() == 0.125f, "The gauge is not half full.");
}

static void UnchangedGaugeByGetters(benchmark::State& state)
{
    StartWidgets();
    const auto ship = TestShips::Make();
    ship->GetHull()->SetConditionPercentage(0.5f);
    HXFillGauge gauge(WidgetIcons::PLATE, nullptr);
    gauge.SetObject(ship->GetHull());
    gauge.SetGetters(HXFillGauge::CONDITION, HXFillGauge::MAX_CONDITION, HXFillGauge::IS_DISABLED);
    UpdateHalfFullGauge(state, gauge);
}
BENCHMARK(UnchangedGaugeByGetters);

static void UnchangedGaugeByScripts(benchmark::State& state)
{
    StartWidgets();
    StartInterpreter();
    // 1.0 of 2.0 gives the same half as the hull's condition in the other benchmark. The functions
    // land in `__main__`, where SetPythonMethods is told to find them.
    PyEmbed_RunString("GetValue, GetMaximum, IsLow = lambda x: 1.0, lambda x: 2.0, lambda x: 0");
    HXFillGauge gauge(WidgetIcons::PLATE, nullptr);
    gauge.SetPythonMethods("__main__", "GetValue", "GetMaximum", "IsLow");
    UpdateHalfFullGauge(state, gauge);
}
BENCHMARK(UnchangedGaugeByScripts);

} // namespace widget_bench
