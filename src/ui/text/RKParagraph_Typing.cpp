/*
 * Lets a paragraph be typed in and shows its blinking cursor. KeyboardHandler passes a key to
 * TypeKey or ReleaseKey, and the Change they return decides whether the text is measured again or
 * just the cursor redrawn. The timer and the lit state are static and serve whichever paragraph
 * has the true focus. ShowCursor alone makes the cursor quad, so whatever alters focus, position
 * or lit state has to call it.
 */
#include "ui/text/RKParagraph.h"

#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/input/RKIEvent.h"
#include "platform/input/Keyboard.h"
#include "ui/RKRootPane.h"
#include "ui/drawing/QuadPlacer.h"

#include <algorithm>

// What interface objects tell themselves and each other.
constexpr std::int32_t ET_CURSOR_BLINK = FIRST_RK_UI_MODULE_EVENT_TYPE;

ClassHandlers RKParagraph::Handlers()
{
    return {
        On<&RKParagraph::MouseHandler>(ET_MOUSE, "RKParagraph::MouseHandler"),
        On<&RKParagraph::KeyboardHandler>(ET_KEYBOARD, "RKParagraph::KeyboardHandler"),
        On<&RKParagraph::CursorBlinkHandler>(ET_CURSOR_BLINK, "RKParagraph::CursorBlinkHandler"),
    };
}

// -- The cursor -------------------------------------------------------------------------------------------------------

static float cursorBlinkInterval = 0.5f; // seconds
static ObjRef<RKTimer> cursorBlinkTimer; // for the paragraph with the true focus
static bool isCursorLit = false;

void RKParagraph::SetCursorBlinkInterval(float seconds) { cursorBlinkInterval = seconds; }

void RKParagraph::SetReadOnly(bool on)
{
    SetFlag(RKPF_READ_ONLY, on);
    // Takes the cursor away at once when typing ends, and starts the blinking if a focused
    // paragraph becomes editable while no timer runs.
    ShowCursor();
}

void RKParagraph::SetCursorPosition(std::int32_t position)
{
    cursor = position < 0 ? text.GetLength() : std::min(position, text.GetLength());
}

void RKParagraph::StartBlinking()
{
    // Deleting empties the reference too, which ShowCursor relies on when it tests for a timer.
    delete cursorBlinkTimer.Get();
    RKEvent* const blink = NewEvent(ET_CURSOR_BLINK, this, this);
    // Since the event is not saved, a loaded game has no timer, and ShowCursor starts a new one.
    blink->SetNotSaved(true);
    auto* const timer = new RKTimer;
    timer->SetEvent(blink);
    timer->SetTimerStart(g_kRealtimeTimerManager.GetCurrentTime() + cursorBlinkInterval);
    timer->SetDelay(cursorBlinkInterval);
    timer->SetDuration(-1);
    g_kRealtimeTimerManager.AddTimer(timer);
    cursorBlinkTimer = timer;
    // Begins lit, so the cursor shows as soon as the field gets the focus and not one interval
    // later.
    isCursorLit = true;
}

void RKParagraph::GotTrueFocus(bool)
{
    if (IsTypedIn())
        StartBlinking();
    ShowCursor();
}

void RKParagraph::LostTrueFocus(bool)
{
    delete cursorBlinkTimer.Get();
    cursorQuad.reset();
}

void RKParagraph::ShowCursor()
{
    // Dropped first in any case, so each early return below leaves no cursor on the screen.
    cursorQuad.reset();
    if (!font || !IsTypedIn())
        return;
    if (!cursorBlinkTimer) // a game was loaded
        StartBlinking();
    if (!isCursorLit || !IsCompletelyVisible())
        return;
    const QuadPlacer placer(*this, QuadPlacer::OF_OBJECT);
    cursorQuad = placer.Place(font->GetIcon(WC_CURSOR), layout.GetCursorRect(cursor), color);
}

void RKParagraph::CursorBlinkHandler(RKEvent* event)
{
    CallNextHandler(event);
    isCursorLit = !isCursorLit;
    ShowCursor();
}

// -- Keys and mouse ---------------------------------------------------------------------------------------------------

void RKParagraph::KeyboardHandler(RKEvent* event)
{
    auto* const key = Cast<RKKeyboardEvent>(event);
    if (!key || IsReadOnly() || key->GetKeyState() == RKKeyboardEvent::KS_KEYDOWN)
        return;
    const bool isTyped = key->GetKeyState() == RKKeyboardEvent::KS_NORMAL;
    const Change change = isTyped ? TypeKey(key->GetUnicode()) : ReleaseKey(key->GetUnicode());
    // A typed key counts as handled even if it changed nothing, such as Backspace at the start,
    // and ET_KEY_TYPED is still sent. A released key without a use here is left for others.
    if (change == Change::NONE && !isTyped)
        return;
    key->SetHandled();
    // RecalcBounds lays out and so reaches ShowCursor by itself; a mere move of the cursor needs
    // no new measuring.
    if (change == Change::TEXT)
        RecalcBounds();
    else if (change == Change::CURSOR)
        ShowCursor();
    g_kEventManager.AddEvent(NewEvent(ET_KEY_TYPED, this, this));
}

static char16_t FromKeypad(std::int32_t key)
{
    if (key >= WC_NUMPAD0 && key <= WC_NUMPAD9)
        return static_cast<char16_t>('0' + key - WC_NUMPAD0);
    switch (key) {
    case WC_DECIMAL: return '.';
    case WC_ADD: return '+';
    case WC_SUBTRACT: return '-';
    case WC_MULTIPLY: return '*';
    case WC_DIVIDE: return '/';
    default: return static_cast<char16_t>(key);
    }
}

RKParagraph::Change RKParagraph::TypeKey(std::int32_t key)
{
    if (key == WC_BACKSPACE) {
        if (cursor == 0)
            return Change::NONE;
        // The cursor steps back first: at 3 in "abcd" this erases index 2, giving "abd" with the
        // cursor at 2.
        Erase(--cursor, 1);
        return Change::TEXT;
    }
    constexpr char16_t firstPrivate = 0xE000; // keys that type nothing
    char16_t character = FromKeypad(key);
    const bool isLetter = (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
    // Flips the one bit in which the two cases differ, so "a" becomes "A", and a letter that
    // arrives as a capital becomes small.
    if (isLetter && Keyboard::Get().IsCapsLockOn())
        character ^= 'a' ^ 'A';
    // Also stops the special keys that FromKeypad passed through unchanged, as far as their codes
    // lie at or above firstPrivate.
    if (character == 0 || character >= firstPrivate || text.GetLength() >= maxChars ||
        ignored.GetText().find(character) != std::u16string::npos)
        return Change::NONE;
    // Not laid out here, because the Change returned makes KeyboardHandler do it.
    InsertChar(character, false);
    return Change::TEXT;
}

RKParagraph::Change RKParagraph::ReleaseKey(std::int32_t key)
{
    switch (key) {
    // Stops at 0 here, since SetCursorPosition would take -1 for the end of the text. The step to
    // the right needs no check, as that method cuts it to the length.
    case WC_LEFT: SetCursorPosition(std::max(0, cursor - 1)); return Change::CURSOR;
    case WC_RIGHT: SetCursorPosition(cursor + 1); return Change::CURSOR;
    case WC_HOME:
    // Goes through the virtual SetCursorPosition, so in a prompt it stops behind the prefix.
    case WC_CTRL_A: MoveCursorToStart(); return Change::CURSOR;
    case WC_END:
    case WC_CTRL_E: MoveCursorToEnd(); return Change::CURSOR;
    case WC_INSERT: SetFlag(RKPF_INSERT_MODE, !(GetFlags() & RKPF_INSERT_MODE)); return Change::CURSOR;
    case WC_DELETE: Erase(cursor, 1); return Change::TEXT;
    // Asks for more than is left and relies on Erase to cut it: at 4 of 10 letters, 6 go.
    case WC_CTRL_K: Erase(cursor, text.GetLength()); return Change::TEXT;
    default: return Change::NONE;
    }
}

void RKParagraph::MouseHandler(RKEvent* event)
{
    if (!IsVisible())
        return;
    CallNextHandler(event);
    auto* const mouse = Cast<RKMouseEvent>(event);
    constexpr std::int32_t leftDown = RKMouseEvent::MEF_BUTTON_DOWN | RKMouseEvent::MEF_BUTTON_LEFT;
    // Both bits must be set, so a release or another button does not move the cursor.
    if (!mouse || (mouse->GetFlags() & leftDown) != leftDown)
        return;
    SetCursorPosition(layout.FindPosition({mouse->GetX(), mouse->GetY()}));
    ShowCursor();
    mouse->SetHandled();
}
