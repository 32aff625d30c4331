#pragma once

#include <cstdint>

// Key codes by physical position on the keyboard, whatever the layout, and the mouse buttons and wheel, so that they
// can be bound like keys. Key maps and scripts store these numbers. 219 and 220 are the Windows keys, 221 is the menu
// key.

// clang-format off
#define KEY_CODES(X) \
    X(KY_ESCAPE, 1) \
    X(KY_1, 2) \
    X(KY_2, 3) \
    X(KY_3, 4) \
    X(KY_4, 5) \
    X(KY_5, 6) \
    X(KY_6, 7) \
    X(KY_7, 8) \
    X(KY_8, 9) \
    X(KY_9, 10) \
    X(KY_0, 11) \
    X(KY_MINUS, 12) \
    X(KY_EQUALS, 13) \
    X(KY_BACKSPACE, 14) \
    X(KY_TAB, 15) \
    X(KY_Q, 16) \
    X(KY_W, 17) \
    X(KY_E, 18) \
    X(KY_R, 19) \
    X(KY_T, 20) \
    X(KY_Y, 21) \
    X(KY_U, 22) \
    X(KY_I, 23) \
    X(KY_O, 24) \
    X(KY_P, 25) \
    X(KY_OPEN_BRACKET, 26) \
    X(KY_CLOSE_BRACKET, 27) \
    X(KY_RETURN, 28) \
    X(KY_CTRL, 29) \
    X(KY_A, 30) \
    X(KY_S, 31) \
    X(KY_D, 32) \
    X(KY_F, 33) \
    X(KY_G, 34) \
    X(KY_H, 35) \
    X(KY_J, 36) \
    X(KY_K, 37) \
    X(KY_L, 38) \
    X(KY_SEMICOLON, 39) \
    X(KY_QUOTE, 40) \
    X(KY_BACKQUOTE, 41) \
    X(KY_SHIFT, 42) \
    X(KY_SEPARATOR, 43) \
    X(KY_EU_RIGHT, 43) \
    X(KY_Z, 44) \
    X(KY_X, 45) \
    X(KY_C, 46) \
    X(KY_V, 47) \
    X(KY_B, 48) \
    X(KY_N, 49) \
    X(KY_M, 50) \
    X(KY_COMMA, 51) \
    X(KY_PERIOD, 52) \
    X(KY_SLASH, 53) \
    X(KY_RSHIFT, 54) \
    X(KY_MULTIPLY, 55) \
    X(KY_ALT, 56) \
    X(KY_SPACE, 57) \
    X(KY_CAPSLOCK, 58) \
    X(KY_F1, 59) \
    X(KY_F2, 60) \
    X(KY_F3, 61) \
    X(KY_F4, 62) \
    X(KY_F5, 63) \
    X(KY_F6, 64) \
    X(KY_F7, 65) \
    X(KY_F8, 66) \
    X(KY_F9, 67) \
    X(KY_F10, 68) \
    X(KY_NUMLOCK, 69) \
    X(KY_SCROLL, 70) \
    X(KY_NUMPAD7, 71) \
    X(KY_NUMPAD8, 72) \
    X(KY_NUMPAD9, 73) \
    X(KY_SUBTRACT, 74) \
    X(KY_NUMPAD4, 75) \
    X(KY_NUMPAD5, 76) \
    X(KY_NUMPAD6, 77) \
    X(KY_ADD, 78) \
    X(KY_NUMPAD1, 79) \
    X(KY_NUMPAD2, 80) \
    X(KY_NUMPAD3, 81) \
    X(KY_NUMPAD0, 82) \
    X(KY_DECIMAL, 83) \
    X(KY_EU_LEFT, 86) \
    X(KY_F11, 87) \
    X(KY_F12, 88) \
    X(KY_NUMPADENTER, 156) \
    X(KY_RCTRL, 157) \
    X(KY_DIVIDE, 181) \
    X(KY_PRINTSCREEN, 183) \
    X(KY_ALTGR, 184) \
    X(KY_PAUSE, 197) \
    X(KY_HOME, 199) \
    X(KY_UP, 200) \
    X(KY_PAGEUP, 201) \
    X(KY_LEFT, 203) \
    X(KY_RIGHT, 205) \
    X(KY_END, 207) \
    X(KY_DOWN, 208) \
    X(KY_PAGEDOWN, 209) \
    X(KY_INSERT, 210) \
    X(KY_DELETE, 211) \
    X(KY_SCROLL_WHEEL_UP, 239) \
    X(KY_SCROLL_WHEEL_DOWN, 240) \
    X(KY_LBUTTON, 241) \
    X(KY_RBUTTON, 242) \
    X(KY_MBUTTON, 243)
// clang-format on

enum KeyCode : std::uint8_t {
#define NAMED_KEY(name, number) name = number,
    KEY_CODES(NAMED_KEY)
#undef NAMED_KEY
};

// The key for the system's own code of it; 0 for a key that has none.
std::uint8_t KeyFromSystem(int scanCode);
