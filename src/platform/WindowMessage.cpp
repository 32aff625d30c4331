#include "platform/WindowMessage.h"

#include "platform/EndSignals.h"
#include "platform/input/Joystick.h"
#include "platform/input/Keyboard.h"
#include "platform/input/Mouse.h"

#include <SDL.h>
#include <deque>

namespace system_events {

static std::deque<WindowMessage> waiting;

// Buttons that SDL believes to be in another state than they are, as bits of SDL_GetMouseState. It happens when one is
// let go over another window; SDL then keeps the next press for itself. Such a button is followed by asking the system,
// until both agree again.
static Uint32 doubtedButtons = 0;

static int ButtonNumber(int sdlButton)
{
    switch (sdlButton) {
    case SDL_BUTTON_LEFT: return 0;
    case SDL_BUTTON_RIGHT: return 1;
    case SDL_BUTTON_MIDDLE: return 2;
    default: return Mouse::BUTTONS; // no such button for the program
    }
}

static void FollowDoubtedButtons()
{
    if (!doubtedButtons)
        return;
    const Uint32 real = SDL_GetGlobalMouseState(nullptr, nullptr);
    for (int button = SDL_BUTTON_LEFT; button <= SDL_BUTTON_RIGHT; ++button) {
        const bool down = real & SDL_BUTTON(button);
        if (doubtedButtons & SDL_BUTTON(button) && down != Mouse::Get().IsDown(ButtonNumber(button)))
            Mouse::Get().PushButton(ButtonNumber(button), down);
    }
    doubtedButtons &= real ^ SDL_GetMouseState(nullptr, nullptr);
}

// Returns false while the pointer is captured.
static bool PushFreePointer(Uint32 windowID, int x, int y)
{
    int width = 0, height = 0;
    if (SDL_Window* window = SDL_GetRelativeMouseMode() ? nullptr : SDL_GetWindowFromID(windowID))
        SDL_GetWindowSize(window, &width, &height);
    if (width <= 0 || height <= 0)
        return false;
    Mouse::Get().PushPoint(MouseRecord::WINDOW * x / width, MouseRecord::WINDOW * y / height);
    return true;
}

// The pointer may have moved since the user chose the window, for the system tells of the focus a moment later.
static void TakeFocus(Uint32 windowID)
{
    PushMessage({.kind = WindowMessage::ACTIVATION, .active = true});
    int x, y, left = 0, top = 0;
    SDL_GetGlobalMouseState(&x, &y);
    if (SDL_Window* window = SDL_GetWindowFromID(windowID))
        SDL_GetWindowPosition(window, &left, &top);
    PushFreePointer(windowID, x - left, y - top);
}

static void TakeWindowEvent(const SDL_WindowEvent& event)
{
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        return PushMessage({.kind = WindowMessage::SIZE, .width = event.data1, .height = event.data2});
    case SDL_WINDOWEVENT_FOCUS_GAINED: return TakeFocus(event.windowID);
    case SDL_WINDOWEVENT_FOCUS_LOST: return PushMessage({.kind = WindowMessage::ACTIVATION, .active = false});
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_RESTORED:
        return PushMessage({.kind = WindowMessage::VISIBILITY, .active = event.event == SDL_WINDOWEVENT_RESTORED});
    case SDL_WINDOWEVENT_CLOSE: return PushMessage({.kind = WindowMessage::CLOSE});
    default: return PushMessage({});
    }
}

static void TakeMotion(const SDL_MouseMotionEvent& motion)
{
    if (!PushFreePointer(motion.windowID, motion.x, motion.y))
        Mouse::Get().PushMove(motion.xrel, motion.yrel);
}

static void Take(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_QUIT: return PushMessage({.kind = WindowMessage::QUIT});
    case SDL_WINDOWEVENT: return TakeWindowEvent(event.window);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        Keyboard::Get().SetCapsLock(event.key.keysym.mod & KMOD_CAPS);
        if (const std::uint8_t key = KeyFromSystem(event.key.keysym.scancode))
            Keyboard::Get().Push({key, event.key.state == SDL_PRESSED});
        return;
    case SDL_MOUSEMOTION: return TakeMotion(event.motion);
    case SDL_MOUSEWHEEL:
        if (event.wheel.y)
            Mouse::Get().PushWheel(event.wheel.y);
        return;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        return Mouse::Get().PushButton(ButtonNumber(event.button.button), event.button.state == SDL_PRESSED);
    case SDL_JOYDEVICEADDED:
    case SDL_JOYDEVICEREMOVED: return Joystick::FindDevices();
    default: return;
    }
}

} // namespace system_events

bool NextMessage(WindowMessage& message)
{
    using namespace system_events;
    if (waiting.empty()) {
        if (EndSignals::Take())
            PushMessage({.kind = WindowMessage::QUIT});
        // Without `EndSignals`, SDL turns SIGTERM and SIGINT into an event.
        if (!SDL_WasInit(SDL_INIT_EVENTS))
            SDL_InitSubSystem(SDL_INIT_EVENTS);
        SDL_Event event;
        while (SDL_PollEvent(&event))
            Take(event);
        FollowDoubtedButtons();
    }
    if (waiting.empty())
        return false;
    message = waiting.front();
    waiting.pop_front();
    return true;
}

void PushMessage(const WindowMessage& message)
{
    system_events::waiting.push_back(message);
    if (message.kind != WindowMessage::ACTIVATION)
        return;
    Keyboard::Get().SetFocus(message.active);
    Mouse::Get().SetFocus(message.active);
    Joystick::SetFocus(message.active);
    if (message.active) {
        Keyboard::Get().SetCapsLock(SDL_GetModState() & KMOD_CAPS);
        system_events::doubtedButtons = ~0u;
    }
}
