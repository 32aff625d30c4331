/*
 * Keeps button records in pairs of press and release, and ties SDL's relative mode to both the
 * caller's wish and the focus.
 */
#include "platform/input/Mouse.h"

#include "platform/Window.h"

#include <SDL.h>

Mouse& Mouse::Get()
{
    static Mouse mouse;
    return mouse;
}

void Mouse::Push(const MouseRecord& record)
{
    if (!focus)
        return;
    if (record.kind == MouseRecord::BUTTON) {
        if (record.button >= BUTTONS || (record.down && down[record.button]))
            return;
        // This inner call marks the button as down and records the press, so the release below
        // follows it in order.
        if (!record.down && !down[record.button])
            PushButton(record.button, true);
        down[record.button] = record.down;
    }
    Keep(record);
}

void Mouse::SetCapture(bool wanted)
{
    captureWanted = wanted;
    UpdateCapture();
}

void Mouse::SetFocus(bool focused)
{
    // The releases go through Push(), so they must come while focus is still set.
    for (int button = 0; button < BUTTONS && !focused; ++button)
        if (down[button])
            PushButton(button, false);
    lost = lost || !focused;
    focus = focused;
    UpdateCapture();
}

void Mouse::UpdateCapture()
{
    if (const Window* window = Window::Current(); window && window->IsShown())
        SDL_SetRelativeMouseMode(captureWanted && focus ? SDL_TRUE : SDL_FALSE);
}

void Mouse::MovePointer(std::int32_t x, std::int32_t y)
{
    const Window* window = Window::Current();
    if (!window || !window->IsShown() || !Get().focus || SDL_GetRelativeMouseMode())
        return;
    int width, height;
    SDL_GetWindowSize(window->Handle(), &width, &height);
    // Half of the range, 8192 of 16384, lands on pixel 960 in a window 1920 wide.
    SDL_WarpMouseInWindow(window->Handle(), x * width / MouseRecord::WINDOW, y * height / MouseRecord::WINDOW);
}
