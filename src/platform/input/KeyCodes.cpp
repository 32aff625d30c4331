/*
 * Translates SDL scan codes into key codes by position in two tables: one for the unbroken run
 * from A to the menu key, one for the eight modifiers, which SDL numbers apart from the rest.
 */
#include "platform/input/KeyCodes.h"

#include <SDL_scancode.h>
#include <iterator>

// The code for the digit 1 lies 26 after A, just behind the letters, so entry 26 gives KY_1, which
// is 2.
std::uint8_t KeyFromSystem(int scanCode)
{
    // In the system's order, which follows the USB tables. 219 to 221 are the system keys and the menu key.
    // clang-format off
    static constexpr std::uint8_t fromA[] = {
        KY_A, KY_B, KY_C, KY_D, KY_E, KY_F, KY_G, KY_H, KY_I, KY_J, KY_K, KY_L, KY_M,
        KY_N, KY_O, KY_P, KY_Q, KY_R, KY_S, KY_T, KY_U, KY_V, KY_W, KY_X, KY_Y, KY_Z,
        KY_1, KY_2, KY_3, KY_4, KY_5, KY_6, KY_7, KY_8, KY_9, KY_0,
        KY_RETURN, KY_ESCAPE, KY_BACKSPACE, KY_TAB, KY_SPACE,
        KY_MINUS, KY_EQUALS, KY_OPEN_BRACKET, KY_CLOSE_BRACKET, KY_SEPARATOR, KY_EU_RIGHT,
        KY_SEMICOLON, KY_QUOTE, KY_BACKQUOTE, KY_COMMA, KY_PERIOD, KY_SLASH, KY_CAPSLOCK,
        KY_F1, KY_F2, KY_F3, KY_F4, KY_F5, KY_F6, KY_F7, KY_F8, KY_F9, KY_F10, KY_F11, KY_F12,
        KY_PRINTSCREEN, KY_SCROLL, KY_PAUSE, KY_INSERT, KY_HOME, KY_PAGEUP, KY_DELETE, KY_END, KY_PAGEDOWN,
        KY_RIGHT, KY_LEFT, KY_DOWN, KY_UP,
        KY_NUMLOCK, KY_DIVIDE, KY_MULTIPLY, KY_SUBTRACT, KY_ADD, KY_NUMPADENTER,
        KY_NUMPAD1, KY_NUMPAD2, KY_NUMPAD3, KY_NUMPAD4, KY_NUMPAD5,
        KY_NUMPAD6, KY_NUMPAD7, KY_NUMPAD8, KY_NUMPAD9, KY_NUMPAD0, KY_DECIMAL,
        KY_EU_LEFT, 221};
    // clang-format on
    static constexpr std::uint8_t fromLeftCtrl[] = {KY_CTRL, KY_SHIFT, KY_ALT, 219, KY_RCTRL, KY_RSHIFT, KY_ALTGR, 220};
    // Catches a missing or surplus entry, which would shift all keys behind it, but not two that
    // are swapped.
    static_assert(SDL_SCANCODE_A + std::size(fromA) - 1 == SDL_SCANCODE_APPLICATION);

    if (scanCode >= SDL_SCANCODE_A && scanCode <= SDL_SCANCODE_APPLICATION)
        return fromA[scanCode - SDL_SCANCODE_A];
    if (scanCode >= SDL_SCANCODE_LCTRL && scanCode <= SDL_SCANCODE_RGUI)
        return fromLeftCtrl[scanCode - SDL_SCANCODE_LCTRL];
    // Codes outside both runs end here, such as F13 or a negative number.
    return 0;
}
