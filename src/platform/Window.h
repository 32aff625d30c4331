#pragma once

#include <memory>
#include <string>

struct SDL_Window;

// The program's window with its OpenGL 3.3 core context.
//
// There is at most one window. It opens on the primary display, and stays on the one to which the user moves it. In
// windowed mode it stands in the display's upper left corner, in the frame that the window manager gives it; in full
// screen it covers the display in the desktop's own mode. Sizes are in pixels. The renderer's frame buffer may differ
// in size from the window.
//
// Without a display no window opens, unless SDL_VIDEODRIVER=offscreen is set: then everything works and nothing is
// shown.
class Window {
public:
    // The open window or null.
    static Window* Current() { return current; }
    // Null when there is no display, no OpenGL 3.3 or a window already; `error` then says why.
    static std::unique_ptr<Window> Open(const std::string& title, int width, int height, bool fullScreen,
                                        std::string& error);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Changes size and mode of the open window; the context and all that was uploaded stay.
    bool SetMode(int width, int height, bool fullScreen);

    int Width() const;
    int Height() const;
    bool IsFullScreen() const { return fullScreen; }
    // Whether the window has the input focus.
    bool IsForeground() const;
    // False for the off-screen driver: nobody sees the window, so nothing needs to wait for the screen.
    bool IsShown() const { return shown; }
    void Minimize();
    void Restore();
    SDL_Window* Handle() const { return window; }

    // For the renderer.
    void SetVerticalSync(bool on);
    void SwapBuffers();

private:
    Window() = default;
    void MoveToCorner();

    static inline Window* current = nullptr;
    SDL_Window* window = nullptr;
    void* context = nullptr;
    bool fullScreen = false;
    bool shown = true;
};

// The room for a window: its display without panels and the window's frame; 0, 0, 1024, 768 when there is no display,
// and without limit for an off-screen window.
struct WorkArea {
    int x, y, width, height;
};
WorkArea GetWorkArea();
// Steps a window down through the standard sizes until it fits the desktop. Other sizes stay as they are.
void FitToDesktop(int& width, int& height);
