/*
 * Keeps the geometry of a framed panel and leaves the decorations to a script style. A change of
 * size runs through `InteriorChangedSize`, which measures the visible items, compares the result
 * with the cached extent, has the style size the window and then cuts the view to the scroll view
 * height. Setters that alter the limits clear the cache first, so that an unchanged extent is
 * fitted again. A call to the style can delete the window, so methods that go on afterwards hold
 * an `ObjRef` to themselves and test it before they touch members.
 */
#include "widgets/HXStylizedWindow.h"

#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "script/PyEmbed_State.h"
#include "ui/RKUIModule.h"
#include "ui/text/RKParagraph.h"

#include <algorithm>

// Both periodic events lead to the same handler: the direction comes from `scrollDirection`, not
// from the event.
ClassHandlers HXStylizedWindow::Handlers()
{
    return {
        On<&HXStylizedWindow::HandleMinimizeEvent>(ET_HX_MINIMIZE, "HXStylizedWindow::HandleMinimizeEvent"),
        On<&HXStylizedWindow::HandleScrollEvent>(ET_HX_SCROLL, "HXStylizedWindow::HandleScrollEvent"),
        On<&HXStylizedWindow::PeriodicScroll>(ET_HX_PERIODIC_SCROLL_UP, "HXStylizedWindow::PeriodicScrollUp"),
        On<&HXStylizedWindow::PeriodicScroll>(ET_HX_PERIODIC_SCROLL_DOWN, "HXStylizedWindow::PeriodicScrollDown"),
    };
}

static RKWindow* NewView(RKPane* interior)
{
    auto* view = new RKWindow(0, 0, 0, 0, interior);
    view->SetSimpleResize();
    view->SetBatchChildPolys(false);
    return view;
}

// The order matters. The exterior goes in last because `GetExteriorPane` takes the last child, and
// `Setup` needs it to put the decorations in. The border must be known before a fixed size is set,
// as the interior's share is the maximum less the border.
HXStylizedWindow::HXStylizedWindow(const char* module, const char* function, const RKString* title, float indentX,
                                   float indentY, RKPane* interior, bool isFixed, float maxWidth, float maxHeight,
                                   const NiColorA& frameColor)
    : RKWindow(0, 0, indentX, indentY, NewView(interior)), styleModule(module), styleFunction(function),
      name(title ? *title : RKString()), color(frameColor), maximumSize{maxWidth, maxHeight}
{
    SetSimpleResize();
    if (module && function)
        style = PyEmbed_CallFunction<ScriptRef>(module, function);
    auto* exterior = new RKPane;
    exterior->SetBatchChildPolys(false);
    RKPane::InsertChild(LAST, exterior, 0, 0, false);
    if (!CallStyle("Setup"))
        style = {}; // its other methods would fail on the missing decorations, again and again
    UpdateBorderSize();
    if (isFixed)
        SetFixedSize(maxWidth, maxHeight);
}

HXStylizedWindow::~HXStylizedWindow() { StopScrolling(); }

// The search starts at the parent, so a window passed in does not find itself.
HXStylizedWindow* HXStylizedWindow::FindAround(const RKUIObject& object)
{
    for (RKPane* pane = object.GetParent(); pane; pane = pane->GetParent())
        if (auto* window = Cast<HXStylizedWindow>(pane))
            return window;
    return nullptr;
}

RKPane* HXStylizedWindow::GetInteriorPane() const
{
    const auto* view = Cast<RKWindow>(GetSubPane());
    return view ? view->GetSubPane() : nullptr;
}

// -- The style --------------------------------------------------------------------------------------------------------

ScriptRef HXStylizedWindow::CallStyleFunction(const char* method)
{
    if (!style || !method)
        return {};
    const ScriptRef callee = style; // outlives the window, should the style delete it
    return PyEmbed_CallMethod<ScriptRef>(callee.Get(), method, this, GetExteriorPane(), GetSubPane());
}

RKParagraph* HXStylizedWindow::GetNameParagraph()
{
    return ScriptCalls::Result<RKParagraph*>(CallStyleFunction("GetNameParagraph")).value_or(nullptr);
}

void HXStylizedWindow::UpdateBorderSize()
{
    // If the style deletes the window, or returns something other than a point, the border is left
    // alone.
    const ObjRef<HXStylizedWindow> self = this;
    const ScriptRef result = CallStyleFunction("GetBorderWidth");
    if (const NiPoint2* size = ScriptCalls::Result<NiPoint2*>(result).value_or(nullptr); size && self)
        border = *size;
}

void HXStylizedWindow::SetTitleBarThickness(float thickness, bool update)
{
    const ObjRef<HXStylizedWindow> self = this;
    titleBarThickness = RKUIModule::PixelAlignValue(thickness, false);
    // The title bar can change the border, so the style is asked again. The refit is forced
    // because the items, and with them the cached extent, may be just as before.
    UpdateBorderSize();
    if (self && update)
        InteriorChangedSize(true);
}

void HXStylizedWindow::SetUseFocusGlass(bool on)
{
    useFocusGlass = on;
    CallStyle("UpdateGlass");
}

// -- Size -------------------------------------------------------------------------------------------------------------

NiPoint2 HXStylizedWindow::MeasureInterior(const RKPane& interior) const
{
    // A fixed window starts from its maximum, so items can only enlarge it. With items ending at
    // 0.3 and 0.5 across and 0.2 and 0.6 down, the result is 0.5 x 0.6; a fixed interior of 0.8 x
    // 0.4 would make it 0.8 x 0.6. A minimized window keeps its width and gets height 0.
    NiPoint2 size = isFixedSize ? NiPoint2{GetMaximumInteriorWidth(), GetMaximumInteriorHeight()} : NiPoint2::ZERO;
    for (std::int32_t i = 0; i < interior.GetNumChildren(); ++i)
        if (const RKUIObject* item = interior.GetNthChild(i); item->IsVisible())
            size = {std::max(size.x, item->GetRight()), std::max(size.y, item->GetBottom())};
    return {std::max(size.x, 0.0f), IsMinimized() ? 0 : std::max(size.y, 0.0f)};
}

// What a style would do, without the decorations.
void HXStylizedWindow::FitWithoutStyle(const RKPane& view)
{
    // The view's top counts against the limit. With a maximum of 0.5, a view from 0.1 to 0.7 gets
    // a scroll view height of 0.4, and the window becomes 0.5 high.
    if (view.GetBottom() > GetMaximumHeight())
        scrollViewHeight = std::max(0.0f, GetMaximumHeight() - view.GetTop());
    Resize(std::min(view.GetRight(), GetMaximumWidth()), std::min(view.GetBottom(), GetMaximumHeight()), false);
}

void HXStylizedWindow::InteriorChangedSize(bool force)
{
    const ObjRef<HXStylizedWindow> self = this;
    const ObjRef<RKPane> view = GetSubPane(), interior = GetInteriorPane();
    if (!interior)
        return;
    // Measured sizes are never negative, so the cleared cache of -1, -1 always differs and leads
    // to a full refit.
    if (const NiPoint2 size = MeasureInterior(*interior.Get()); force || size != cachedInteriorSize) {
        // Stored before the style runs: if the style calls back in here without force, the same
        // extent does not start another refit.
        cachedInteriorSize = size;
        interior->Resize(size.x, size.y, false);
        // The view gets the full height first, so that the style sees how much there is to show;
        // it is cut down below, once the scroll view height is settled.
        view->Resize(size.x, size.y, false);
        if (style)
            CallStyle("Resize");
        else
            FitWithoutStyle(*view.Get());
        if (!self || !view || !interior)
            return;
        const bool hasScrollView = scrollViewHeight >= 0;
        // Everything is in view now, so an earlier scroll offset must not remain.
        if (!hasScrollView)
            interior->SetPosition(0, 0, false);
        view->Resize(size.x, hasScrollView ? scrollViewHeight : size.y, false);
    }
    // Also done when the extent is unchanged, since the interior may have moved.
    UpdateScrollArrows();
}

void HXStylizedWindow::RefitAndLayout()
{
    const ObjRef<HXStylizedWindow> self = this;
    InteriorChangedSize();
    if (self)
        Layout();
}

void HXStylizedWindow::SetMaximumSize(float width, float height)
{
    ClearCachedInteriorSize();
    hasMaximumSize = width >= 0 && height >= 0;
    // The old size stays stored, but the getters ignore it while the flag is off and return 1, the
    // whole screen.
    if (!hasMaximumSize)
        return;
    maximumSize = RKUIModule::PixelAlignPoint({width, height});
    // The window is only ever shrunk here. One that already fits is left as it is, and the cleared
    // cache makes the next `InteriorChangedSize` do the full work.
    if (GetWidth() <= maximumSize.x && GetHeight() <= maximumSize.y)
        return;
    Resize(std::min(GetWidth(), maximumSize.x), std::min(GetHeight(), maximumSize.y), false);
    InteriorChangedSize();
}

void HXStylizedWindow::SetFixedSize(float width, float height, bool update)
{
    const ObjRef<HXStylizedWindow> self = this;
    ClearCachedInteriorSize();
    // Set before `SetMaximumSize`, which may measure the interior and then has to know about the
    // fixed size. Going back to 0, 0 ends only the fixing; the maximum stays.
    isFixedSize = width != 0 || height != 0;
    if (isFixedSize)
        SetMaximumSize(width, height);
    if (self && update)
        InteriorChangedSize(true);
}

void HXStylizedWindow::SetMinimizable(bool on)
{
    minimizable = on;
    CallStyle("UpdateMinimize");
}

void HXStylizedWindow::ChangeMinimized(bool on, bool layout)
{
    RKPane* view = GetSubPane();
    // While `minimizable` is off, requests to restore the window are ignored as well.
    if (!minimizable || IsMinimized() == on || !view)
        return;
    // The flag comes before the refit because `MeasureInterior` reads it to return height 0.
    SetFlag(MINIMIZED, on);
    StopScrolling();
    on ? view->SetNotVisible(false) : view->SetVisible(false);
    layout ? RefitAndLayout() : InteriorChangedSize();
}

void HXStylizedWindow::HandleMinimizeEvent(RKEvent* event)
{
    const ObjRef<HXStylizedWindow> self = this;
    if (const auto* request = Cast<RKBoolEvent>(event))
        ChangeMinimized(request->GetValue(), true);
    if (self)
        CallNextHandler(event);
}

// -- Focus and layout -------------------------------------------------------------------------------------------------

void HXStylizedWindow::SetFocus(RKUIObject* child, bool update)
{
    // The items live in the interior, so the focus is set there and not among the window's own
    // children.
    if (RKPane* interior = GetInteriorPane())
        interior->SetFocus(child, update);
}

void HXStylizedWindow::FocusPathChanged(bool isOnPath, bool update)
{
    const ObjRef<HXStylizedWindow> self = this;
    // The highlight changes first, so that the style finds the new state when it updates the
    // glass.
    isOnPath ? SetHighlighted(false) : SetNotHighlighted(false);
    if (useFocusGlass)
        CallStyle("UpdateGlass");
    if (self && update)
        Layout();
}

void HXStylizedWindow::OnScreenResize()
{
    const ObjRef<HXStylizedWindow> self = this;
    CallStyle("UIResize");
    if (self)
        UpdateBorderSize();
}

void HXStylizedWindow::ScreenResized()
{
    const ObjRef<HXStylizedWindow> self = this;
    OnScreenResize();
    if (self)
        Layout();
}

void HXStylizedWindow::LayoutChanged()
{
    const ObjRef<HXStylizedWindow> self = this;
    OnReposition();
    if (!self)
        return;
    // The extent of the items may be the same after the change, and without this the style would
    // not be asked to resize.
    ClearCachedInteriorSize();
    RefitAndLayout();
}

void HXStylizedWindow::Layout()
{
    // A request during a pause is dropped, not remembered; whoever holds the pause has to lay out
    // afterwards if needed.
    if (HasFlag(LAYOUT_PAUSED))
        return;
    const LayoutPause pause(this); // items and styles ask for a layout while they are being laid out
    RKPane::Layout();
}

HXStylizedWindow::LayoutPause::LayoutPause(HXStylizedWindow* pausedWindow)
{
    // A nested pause keeps `window` null, so only the outermost one clears the flag.
    if (!pausedWindow || pausedWindow->HasFlag(LAYOUT_PAUSED))
        return;
    window = pausedWindow;
    window->SetFlag(LAYOUT_PAUSED, true);
}

HXStylizedWindow::LayoutPause::~LayoutPause()
{
    // The reference is empty if the window was deleted during the pause.
    if (window)
        window->SetFlag(LAYOUT_PAUSED, false);
}

void HXStylizedWindow::Fields(Record& record)
{
    RKWindow::Fields(record);
    record.TextOrNull(styleModule);
    record.TextOrNull(styleFunction);
    record.WideText(name);
    // The flag tells loading whether a style follows in the record.
    if (record.Flag(static_cast<bool>(style)))
        PyEmbed_Field(record, style);
    record.Values(hasMaximumSize, scrollDirection, isFixedSize, maximumSize.x, maximumSize.y, border.x, border.y);
    record.Values(scrollViewHeight, scrollSpeed, titleBarThickness, cachedInteriorSize.x, cachedInteriorSize.y, color);
    record.Values(useScrolling, minimizable, useFocusGlass);
    if (record.IsLoading())
        scrollDirection = NO_SCROLL; // nobody holds the scroll control any more
}
