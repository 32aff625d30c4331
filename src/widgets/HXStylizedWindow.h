#pragma once

#include "framework/events/RKTimer.h"
#include "framework/math/RKColorA.h"
#include "framework/texts/OptionalText.h"
#include "framework/texts/RKString.h"
#include "script/ScriptRef.h"
#include "ui/windows/RKWindow.h"
#include "widgets/Palette.h"

class RKKeyboardEvent;
class RKParagraph;

// A framed, scrollable panel. The program keeps the geometry; a script object, the window's style, draws the frame,
// title and scroll arrows into the exterior pane, and sets the window's size and scroll view height.
//
//   window
//     view        the visible part; it clips the interior
//       interior  holds the items, and moves up and down to scroll
//     exterior    the style's decorations
//
// The style's methods receive (window, exterior, view). Without a working style the window has no decorations. Any call
// that reaches the style runs script code, which may delete the window.
class HXStylizedWindow : public RKWindow {
    RK_CLASS(HXStylizedWindow, RKWindow, CT_HX_STYLIZED_WINDOW, Creatable{}, OwnHandlers{})

    enum ScrollDirection : std::int32_t { SCROLL_DOWN = -1, NO_SCROLL = 0, SCROLL_UP = 1 };

    explicit HXStylizedWindow(std::int32_t id = 0) : RKWindow(id) {}
    // `module.function()` returns the style. The view lies at the indent; without an interior a plain pane is made.
    HXStylizedWindow(const char* module, const char* function, const RKString* title = nullptr, float indentX = 0,
                     float indentY = 0, RKPane* interior = nullptr, bool isFixed = false, float maxWidth = 0,
                     float maxHeight = 0, const NiColorA& frameColor = g_kInterfaceBorderColor);
    ~HXStylizedWindow() override;

    static HXStylizedWindow* FindAround(const RKUIObject& object); // the nearest ancestor that is one

    RKPane* GetInteriorPane() const;
    RKPane* GetExteriorPane() const { return GetOwnChild<RKPane>(-1); }

    // -- What the style shows -----------------------------------------------------------------------------------------
    const RKString& GetName() const { return name; }
    void SetName(const RKString& title) { name = title; } // only stores it
    RKParagraph* GetNameParagraph();
    const RKColorA& GetColor() const { return color; }
    float GetTitleBarThickness() const { return titleBarThickness; }
    void SetTitleBarThickness(float thickness, bool update = true);
    bool IsUseFocusGlass() const { return useFocusGlass; } // the style is told when the focus comes and goes
    void SetUseFocusGlass(bool on);

    const ScriptRef& GetStyle() const { return style; }
    ScriptRef CallStyleFunction(const char* method); // empty when there is no style or the call failed
    bool CallStyle(const char* method) { return static_cast<bool>(CallStyleFunction(method)); }

    // -- Size ---------------------------------------------------------------------------------------------------------
    // Sizes interior and view to the items. The style is called only if their extent changed, or when forced.
    void InteriorChangedSize(bool force = false);
    void ClearCachedInteriorSize() { cachedInteriorSize = {-1, -1}; }
    void RefitAndLayout(); // `InteriorChangedSize`, then `Layout`
    // While it exists, the window does not lay out its items: a change of many steps needs only one layout at its end.
    class LayoutPause {
    public:
        explicit LayoutPause(HXStylizedWindow* pausedWindow); // null for none
        ~LayoutPause();
        LayoutPause(const LayoutPause&) = delete;
        LayoutPause& operator=(const LayoutPause&) = delete;

    private:
        ObjRef<HXStylizedWindow> window;
    };

    void SetMaximumSize(float width, float height); // a negative value removes the limit
    float GetMaximumWidth() const { return hasMaximumSize ? maximumSize.x : 1; }
    float GetMaximumHeight() const { return hasMaximumSize ? maximumSize.y : 1; }
    float GetMaximumInteriorWidth() const { return GetMaximumWidth() - border.x; }
    float GetMaximumInteriorHeight() const { return GetMaximumHeight() - border.y; }
    bool IsFixedSize() const { return isFixedSize; }                  // the interior is never smaller than its maximum
    void SetFixedSize(float width, float height, bool update = true); // 0, 0: no longer fixed
    float GetBorderWidth() const { return border.x; }                 // both sides together
    float GetBorderHeight() const { return border.y; }
    void UpdateBorderSize(); // asks the style

    bool IsMinimized() const { return HasFlag(MINIMIZED); }
    void SetMinimized(bool layout = true) { ChangeMinimized(true, layout); }
    void SetNotMinimized(bool layout = true) { ChangeMinimized(false, layout); }
    bool IsMinimizable() const { return minimizable; }
    void SetMinimizable(bool on);

    // -- Scrolling. ET_HX_SCROLL holds a scroll control: -1 up, 1 down, 0 released. -----------------------------------
    // Moves the interior down by this fraction of the screen. True while a held scroll can go on.
    bool Scroll(float amount);
    // Scrolls while the up or down arrow key is held, and a little at each step of the mouse wheel. Returns whether the
    // event was for that.
    bool ScrollByKey(const RKKeyboardEvent& key);
    // Turns of the wheel are for the list under the mouse, wherever the focus is. False when it fits into its window.
    static bool ScrollByWheel(const RKKeyboardEvent& key);
    void ScrollToTop();
    void ScrollToBottom();
    bool ScrollToShow(const RKUIObject* object); // true when it scrolled; the caller lays out
    void EnsureFocusIsVisible();
    static void RevealFocusAround(const RKUIObject& object); // after a key has moved the focus there
    void UpdateScrollArrows() { CallStyle("UpdateScrollArrows"); }
    std::int32_t IsScrolling() const { return scrollDirection; }
    bool IsUseScrolling() const { return useScrolling; }
    void SetUseScrolling(bool on);
    float GetScrollViewHeight() const { return scrollViewHeight; }
    // With a negative height, the view is as tall as the interior.
    void SetScrollViewHeight(float height) { scrollViewHeight = height; }
    void SetScrollSpeed(float screensPerSecond) { scrollSpeed = screensPerSecond; }

    void SetFocus(RKUIObject* child, bool update = true) override;
    void GotTrueFocusPath(bool update) override { FocusPathChanged(true, update); }
    void LostTrueFocusPath(bool update) override { FocusPathChanged(false, update); }

    void OnSwitchIconGroups() { CallStyle("UISwitchIconGroups"); }
    void OnScreenResize();
    void OnReposition() { CallStyle("UIReposition"); }
    void IconGroupsSwitched() override { OnSwitchIconGroups(); }
    void ScreenResized() override;
    void LayoutChanged() override;

    void Layout() override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    static constexpr std::uint32_t MINIMIZED = 0x10000, LAYOUT_PAUSED = 0x20000;

    NiPoint2 MeasureInterior(const RKPane& interior) const;
    void FitWithoutStyle(const RKPane& view);
    void ChangeMinimized(bool on, bool layout);
    void FocusPathChanged(bool isOnPath, bool update);
    void ScrollStep();
    bool ScrollByWheelStep(const RKKeyboardEvent& key);
    void StopScrolling();

    void HandleMinimizeEvent(RKEvent* event);
    void HandleScrollEvent(RKEvent* event);
    void PeriodicScroll(RKEvent* event);

    OptionalText styleModule, styleFunction;
    ScriptRef style;
    RKString name;
    RKColorA color;
    float titleBarThickness = 0;
    bool useFocusGlass = false;

    bool hasMaximumSize = false, isFixedSize = false, minimizable = true;
    NiPoint2 maximumSize{0, 0}, border{0, 0};
    NiPoint2 cachedInteriorSize{-1, -1};

    bool useScrolling = true;
    std::int32_t scrollDirection = NO_SCROLL;
    float scrollViewHeight = -1;
    float scrollSpeed = 0.5f;
    ObjRef<RKTimer> scrollTimer; // for the next step of a held scroll
};
