#include "platform/Window.h"

#include "platform/Format.h"
#include "platform/ScreenSizes.h"
#include "platform/input/Keyboard.h"
#include "platform/input/Mouse.h"

#include <SDL.h>
#include <algorithm>
#include <climits>
#include <string_view>

// The display on which the window stands; the primary one while there is no window.
static int GetDisplay(SDL_Window* window) { return window ? std::max(SDL_GetWindowDisplayIndex(window), 0) : 0; }

namespace {

// What the window manager puts around the window, in pixels.
struct Frame {
    int top = 0, left = 0, bottom = 0, right = 0;

    explicit Frame(SDL_Window* window)
    {
        SDL_PumpEvents(); // the window manager tells the size by an event
        if (!window || SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right) != 0)
            top = left = bottom = right = 0;
    }
};

} // namespace

// False when SDL takes the window's display for another one, or the area is empty. Under X11, version 2.26 does not
// notice that a monitor gets another position when one beside it is plugged in or out.
static bool IsInside(SDL_Window* window, const SDL_Rect& area)
{
    SDL_Rect place;
    SDL_GetWindowPosition(window, &place.x, &place.y);
    SDL_GetWindowSize(window, &place.w, &place.h);
    return SDL_HasIntersection(&place, &area);
}

// In the upper left corner of its display, with the whole frame in view.
void Window::MoveToCorner()
{
    SDL_Rect area{};
    SDL_GetDisplayUsableBounds(GetDisplay(window), &area);
    const Frame frame(window);
    if (SDL_RectEmpty(&area) || IsInside(window, area))
        SDL_SetWindowPosition(window, area.x + frame.left, area.y + frame.top);
}

std::unique_ptr<Window> Window::Open(const std::string& title, int width, int height, bool fullScreen,
                                     std::string& error)
{
    if (current) {
        error = "There is a window already.";
        return nullptr;
    }
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
    const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    const std::string_view driver = started ? SDL_GetCurrentVideoDriver() : "";
    const bool isShown = driver != "offscreen" && driver != "dummy";
    // Without a display SDL would silently fall back to its off-screen driver.
    if (!started || (!isShown && !SDL_getenv("SDL_VIDEODRIVER"))) {
        if (started)
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
        error = "There is no display to open a window on.";
        return nullptr;
    }
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0"); // the user is asked first
    SDL_ShowCursor(SDL_DISABLE);                          // the game draws its own
    // Input methods would keep letters for themselves.
    SDL_StopTextInput();

    std::unique_ptr<Window> window(new Window);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_Rect area{};
    SDL_GetDisplayBounds(GetDisplay(nullptr), &area);
    if (!fullScreen)
        area.w = width, area.h = height;
    const Uint32 flags = SDL_WINDOW_OPENGL | (fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    window->window = SDL_CreateWindow(title.c_str(), area.x, area.y, area.w, area.h, flags);
    window->context = window->window ? SDL_GL_CreateContext(window->window) : nullptr;
    if (!window->context) {
        error = Format("The display offers no window with OpenGL 3.3 (%s).\n"
                       "The game can be drawn in software, slowly: start it with LIBGL_ALWAYS_SOFTWARE=1 ./play",
                       SDL_GetError());
        return nullptr;
    }
    window->shown = isShown;
    window->fullScreen = fullScreen;
    current = window.get();
    if (!fullScreen)
        window->MoveToCorner();
    // The system's message about the focus is on its way; nobody sends one for a window that is not shown.
    Keyboard::Get().SetFocus(!window->shown);
    Mouse::Get().SetFocus(!window->shown);
    return window;
}

Window::~Window()
{
    if (current == this)
        current = nullptr;
    if (context)
        SDL_GL_DeleteContext(context);
    if (window)
        SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::SetMode(int width, int height, bool fullScreen_)
{
    if (fullScreen_ && fullScreen)
        return true;
    SDL_Rect area{};
    if (fullScreen_ && Frame(window).top) {
        // SDL may expect the size of another display, see `IsInside`. It learns the right one only if that changes the
        // window's size, which may be as large as its display already.
        SDL_GetWindowSize(window, &area.w, &area.h);
        SDL_SetWindowSize(window, area.w, area.h - 1);
    } else if (fullScreen_) {
        // Without a window manager nobody else makes the window as large as its display.
        SDL_GetDisplayBounds(GetDisplay(window), &area);
        SDL_SetWindowSize(window, area.w, area.h);
        SDL_SetWindowPosition(window, area.x, area.y);
    }
    // The window manager takes the frame away and gives it back. If the program did, a Wayland compositor might answer
    // with the old size, in which the picture would then stay.
    if (SDL_SetWindowFullscreen(window, fullScreen_ ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) != 0)
        return false;
    if (!fullScreen_) {
        SDL_SetWindowSize(window, width, height);
        MoveToCorner();
    }
    fullScreen = fullScreen_;
    return true;
}

int Window::Width() const
{
    int width;
    SDL_GL_GetDrawableSize(window, &width, nullptr);
    return width;
}

int Window::Height() const
{
    int height;
    SDL_GL_GetDrawableSize(window, nullptr, &height);
    return height;
}

bool Window::IsForeground() const { return !shown || SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS; }

void Window::Minimize() { SDL_MinimizeWindow(window); }
void Window::Restore() { SDL_RestoreWindow(window); }

void Window::SetVerticalSync(bool on) { SDL_GL_SetSwapInterval(on); }
void Window::SwapBuffers() { SDL_GL_SwapWindow(window); }

WorkArea GetWorkArea()
{
    if (Window::Current() && !Window::Current()->IsShown())
        return {0, 0, INT_MAX, INT_MAX};
    SDL_Rect area;
    SDL_Window* const window = Window::Current() ? Window::Current()->Handle() : nullptr;
    if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_GetDisplayUsableBounds(GetDisplay(window), &area) != 0)
        return {0, 0, 1024, 768};
    if (window && !IsInside(window, area))
        SDL_GetDisplayBounds(GetDisplay(window), &area); // their size is still right
    const Frame frame(window);
    return {area.x, area.y, area.w - frame.left - frame.right, area.h - frame.top - frame.bottom};
}

void FitToDesktop(int& width, int& height)
{
    const WorkArea desktop = GetWorkArea();
    const ScreenSize* size = std::ranges::find(SCREEN_SIZES, width, &ScreenSize::width);
    if (size == std::end(SCREEN_SIZES))
        return;
    while (size != SCREEN_SIZES && (width > desktop.width || height > desktop.height)) {
        --size;
        width = size->width, height = size->height;
    }
}
