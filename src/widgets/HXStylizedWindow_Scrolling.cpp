/*
 * Moves the interior pane up and down behind the view, for held controls, the mouse wheel and the
 * focus. The interior's top is 0 at the start of the content and goes negative further down, so a
 * positive amount scrolls up. A held arrow key queues a scroll event, whose handler sets
 * `scrollDirection` and takes the first step; each step arms a timer whose event leads to the
 * next, until `StopScrolling` resets the direction and deletes the timer. Moving the interior also
 * updates the style's arrows, which runs script code, so the window may be gone afterwards.
 */
#include "widgets/HXStylizedWindow.h"
#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "ui/RKRootPane.h"
#include "ui/drawing/RKIconManager.h"
#include "widgets/HXMenu.h"
#include "widgets/InterfaceSounds.h"

#include <algorithm>
#include <cmath>

constexpr const char* SCROLL_SOUND = "UIScrolling";

void HXStylizedWindow::SetUseScrolling(bool on)
{
    useScrolling = on;
    // The switch does not change the items' extent, so the cache is cleared to have the style fit
    // the window again.
    ClearCachedInteriorSize();
    InteriorChangedSize();
}

bool HXStylizedWindow::Scroll(float amount)
{
    RKPane* interior = GetInteriorPane();
    if (!interior)
        return false;
    // For a view of 0.4 and an interior of 1.0, `lowest` is -0.6. From a top of -0.55, an amount
    // of -0.1 wants -0.65, which is past the bottom, so the interior stops at -0.6 and the scroll
    // cannot go on.
    const float wanted = interior->GetTop() + amount, lowest = GetSubPane()->GetHeight() - interior->GetHeight();
    const bool isPastTop = wanted > 0, isPastBottom = amount < 0 && wanted < lowest;
    // Worked out before the layout and the style's script run, because members may no longer exist
    // when the result is returned.
    const bool canGoOn = scrollDirection != NO_SCROLL && !isPastTop && !isPastBottom;
    const ObjRef<HXStylizedWindow> self = this;
    interior->SetPosition(0, isPastTop ? 0 : isPastBottom ? lowest : wanted, false);
    interior->Layout();
    if (self)
        UpdateScrollArrows();
    return canGoOn;
}

void HXStylizedWindow::ScrollToTop()
{
    if (RKPane* interior = GetInteriorPane())
        interior->SetPosition(0, 0, false);
    UpdateScrollArrows();
}

void HXStylizedWindow::ScrollToBottom()
{
    if (RKPane* interior = GetInteriorPane())
        interior->SetPosition(0, GetSubPane()->GetHeight() - interior->GetHeight(), false);
    UpdateScrollArrows();
}

// -- Keeping an item in view ------------------------------------------------------------------------------------------

static float GetTopWithin(const RKUIObject& interior, const RKUIObject& object)
{
    // Both offsets contain the scroll position, so it cancels out. The result is the place within
    // the interior, however deeply the object is nested.
    return object.GetScreenOffset().y - interior.GetScreenOffset().y;
}

// Scrolls only towards the bottom: an object above the view counts as shown and gives false.
bool HXStylizedWindow::ScrollToShow(const RKUIObject* object)
{
    RKPane* interior = GetInteriorPane();
    if (!useScrolling || !interior || !object)
        return false;
    const float top = GetTopWithin(*interior, *object);
    const float viewTop = std::abs(interior->GetTop()), viewHeight = GetSubPane()->GetHeight();
    // Tolerance for rounding, so that an item ending exactly at the view's edge does not cause a
    // scroll.
    const float halfPixel = g_kIconManager.ToScreenHeight(0.5f);
    if (top + object->GetHeight() <= viewTop + viewHeight + halfPixel)
        return false;
    constexpr float landing = 0.33f; // how far down the view the object's top ends up
    // With the view showing 0.2 to 0.8, an object at 0.9 to 1.0 gives 0.9 - (0.198 + 0.2) = 0.502,
    // which puts its top 0.198 down the view. An object that starts above the landing line but
    // reaches below the view gives 0, so it is not pushed down.
    const float distance = std::max(0.0f, top - (landing * viewHeight + viewTop));
    interior->SetPosition(interior->GetLeft(), interior->GetTop() - distance, false);
    InteriorChangedSize();
    return true;
}

// The end of the focus chain. For the first item of a menu it is the menu, so that the title comes into view too.
static RKUIObject* FindObjectToReveal(RKPane& focused)
{
    RKUIObject* leaf = &focused;
    // Follows the focus from pane to pane until something has no focus of its own or is not a
    // pane. It stops at a numeric bar, so that the whole bar is revealed and not one of its parts.
    for (RKPane* pane = &focused; pane && pane->GetFocus() && !pane->IsTypeOf(CT_HX_NUMERIC_BAR);
         pane = Cast<RKPane>(leaf))
        leaf = pane->GetFocus();
    auto* menu = Cast<HXMenu>(leaf->GetConceptualParent());
    return menu && menu->GetFirstChild() == leaf ? menu : leaf;
}

void HXStylizedWindow::EnsureFocusIsVisible()
{
    const RKPane* interior = GetInteriorPane();
    // During a held scroll the view has to be free to leave the focus behind, otherwise each step
    // would be pulled back.
    if (scrollViewHeight < 0 || scrollDirection != NO_SCROLL || !interior)
        return;
    if (!interior->GetFocus()) {
        if (interior->GetHeight() - g_kIconManager.ToScreenHeight(2) <= scrollViewHeight)
            scrollViewHeight = std::max(0.0f, scrollViewHeight - GetMaximumInteriorHeight() / 2);
        return;
    }
    auto* focused = Cast<RKPane>(interior->GetFocus());
    if (!focused)
        return;
    RKUIObject* object = FindObjectToReveal(*focused);
    const auto* menu = Cast<HXMenu>(object);
    const float top = GetTopWithin(*interior, *object), bottom = top + object->GetHeight();
    const float viewTop = std::abs(interior->GetTop()), viewBottom = viewTop + GetSubPane()->GetHeight();
    // If the view shows 0.2 to 0.7, an item ending at 0.75 scrolls by -0.05 and one starting at
    // 0.1 by +0.1. An opened menu is not followed to its bottom, since that could push its title
    // out of view; only its top is brought back.
    if (bottom > viewBottom && !(menu && menu->IsOpened()))
        Scroll(viewBottom - bottom);
    else if (top < viewTop)
        Scroll(viewTop - top);
}

void HXStylizedWindow::RevealFocusAround(const RKUIObject& object)
{
    // Each step can run script code that deletes the window, so the reference is tested before
    // every one.
    const ObjRef<HXStylizedWindow> window = FindAround(object);
    for (const auto step :
         {&HXStylizedWindow::EnsureFocusIsVisible, &HXStylizedWindow::UpdateScrollArrows, &HXStylizedWindow::Layout})
        if (window)
            (window.Get()->*step)();
}

// -- Scrolling while a control is held --------------------------------------------------------------------------------

static bool IsWheel(const RKKeyboardEvent& key)
{
    return key.GetUnicode() == WC_SCROLL_WHEEL_UP || key.GetUnicode() == WC_SCROLL_WHEEL_DOWN;
}

// It comes as a key that is pressed, typed and released.
bool HXStylizedWindow::ScrollByWheelStep(const RKKeyboardEvent& key)
{
    constexpr float step = 0.1f; // of the screen: three rows or so
    const RKPane* interior = GetInteriorPane();
    // False leaves the event to the caller when there is nothing to scroll.
    if (!useScrolling || !interior || interior->GetHeight() <= GetSubPane()->GetHeight())
        return false;
    // One turn sends three events. Only the press moves the interior, but all three are reported
    // as used.
    if (key.GetKeyState() == RKKeyboardEvent::KS_KEYDOWN)
        Scroll(key.GetUnicode() == WC_SCROLL_WHEEL_UP ? step : -step);
    return true;
}

bool HXStylizedWindow::ScrollByWheel(const RKKeyboardEvent& key)
{
    RKUIObject* object = IsWheel(key) ? g_kRootWindow.GetObjectUnderMouse() : nullptr;
    // The object under the mouse can be the window itself, which `FindAround` would skip.
    auto* window = Cast<HXStylizedWindow>(object);
    if (object && !window)
        window = FindAround(*object);
    return window && window->ScrollByWheelStep(key);
}

bool HXStylizedWindow::ScrollByKey(const RKKeyboardEvent& key)
{
    if (IsWheel(key))
        return ScrollByWheelStep(key);
    const std::int32_t code = key.GetUnicode();
    // The typed state is left out: the press starts the scroll and the release ends it.
    if ((code != WC_UP && code != WC_DOWN) || key.GetKeyState() == RKKeyboardEvent::KS_NORMAL)
        return false;
    const std::int32_t heldValue = code == WC_UP ? -1 : 1;
    const bool isHeld = key.GetKeyState() == RKKeyboardEvent::KS_KEYDOWN;
    g_kEventManager.AddEvent(NewEvent<RKIntEvent>(ET_HX_SCROLL, this, this, isHeld ? heldValue : 0));
    return true;
}

void HXStylizedWindow::HandleScrollEvent(RKEvent* event)
{
    const ObjRef<HXStylizedWindow> self = this;
    const auto* request = Cast<RKIntEvent>(event);
    if (request && request->GetValue() == 0) {
        StopScrolling();
    } else if (request && (request->GetValue() == -1 || request->GetValue() == 1)) {
        // The control's sign is the opposite of the direction's. The up key sends -1, which
        // becomes `SCROLL_UP`, 1, and moves the interior down.
        scrollDirection = -request->GetValue();
        ScrollStep();
    }
    if (self)
        CallNextHandler(event);
}

void HXStylizedWindow::PeriodicScroll(RKEvent* event)
{
    const ObjRef<HXStylizedWindow> self = this;
    ScrollStep();
    if (self)
        CallNextHandler(event);
}

// Scrolls for one frame and arms the timer for the next. A window that was hidden never gets the control's release, so
// it stops by itself.
void HXStylizedWindow::ScrollStep()
{
    if (scrollDirection == NO_SCROLL || !IsCompletelyVisible() || IsMinimized())
        return StopScrolling();
    const ObjRef<HXStylizedWindow> self = this;
    // At a speed of 0.5 a frame of 0.02 seconds moves 0.01 of the screen. The minimum of one pixel
    // keeps very short frames from moving by less than can be seen.
    const float distance =
        std::max(g_kSystemWrapper.GetTimeElapsedInSeconds() * scrollSpeed, g_kIconManager.ToScreenHeight(1));
    // At either end only the sound stops. The timer goes on while the control is held, so
    // scrolling resumes if the content grows.
    if (Scroll(static_cast<float>(scrollDirection) * distance))
        InterfaceSounds::Loop(SCROLL_SOUND);
    else
        InterfaceSounds::Stop(SCROLL_SOUND);
    // The style's script may have deleted the window or stopped the scroll during the step.
    if (!self || scrollDirection == NO_SCROLL)
        return;

    RKEvent* nextStep =
        NewEvent(scrollDirection == SCROLL_UP ? ET_HX_PERIODIC_SCROLL_UP : ET_HX_PERIODIC_SCROLL_DOWN, this, this);
    // A pending step is kept out of saves, in line with `Fields`, which resets the direction on
    // loading.
    nextStep->SetNotSaved(true);
    // Keeps one timer per window; a second would double the speed. The reference may already be
    // empty, and deleting null does nothing.
    delete scrollTimer.Get();
    auto* timer = new RKTimer;
    timer->SetEvent(nextStep);
    timer->SetTimerStart(g_kRealtimeTimerManager.GetCurrentTime() + 0.001f);
    g_kRealtimeTimerManager.AddTimer(timer);
    scrollTimer = timer;
}

void HXStylizedWindow::StopScrolling()
{
    // The sound is stopped only if a scroll was going on, so this can be called at any time, as
    // the destructor does.
    if (std::exchange(scrollDirection, NO_SCROLL) != NO_SCROLL)
        InterfaceSounds::Stop(SCROLL_SOUND);
    delete scrollTimer.Get();
}
