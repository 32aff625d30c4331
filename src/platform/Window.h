#pragma once

#include <memory>
#include <string>

struct SDL_Window;

// The program's window with its OpenGL 3.3 core context.
//
// There is one window at a time, or none. In windowed mode it stands at (0, 0) without a border; in full screen it
// covers the desktop in the desktop's own mode. Sizes are pixels. The picture's size is the renderer's business: it may
// differ from the window's.
//
// Without a display nothing opens, unless whoever starts the program sets SDL_VIDEODRIVER=offscreen: then all of this
// works and nothing is shown.
class Window {
public:
    // The open window or null.
    static Window* Current() { return current; }
    // Null when there is no display, no OpenGL 3.3 or a window already; `error` then says why, in one sentence.
    static std::unique_ptr<Window> Open(const std::string& title, int width, int height, bool fullScreen,
                                        std::string& error);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Changes size and mode of the open window; the context and all that was uploaded stay.
    bool SetMode(int width, int height, bool fullScreen);

    int Width() const;
    int Height() const;
    float AspectRatio() const; // width / height
    bool IsFullScreen() const { return fullScreen; }
    // Does the input go here?
    bool IsForeground() const;
    // False for the off-screen driver: nobody sees the window, so nothing needs to wait for the screen.
    bool IsShown() const { return shown; }
    void Minimize();
    void Restore();
    SDL_Window* Handle() const { return window; }

    // For the renderer. The context is current from the start; only who made another one current needs this.
    void MakeCurrent();
    void SetVerticalSync(bool on);
    void SwapBuffers();

private:
    Window() = default;

    static inline Window* current = nullptr;
    SDL_Window* window = nullptr;
    void* context = nullptr;
    bool fullScreen = false;
    bool shown = true;
};

// The desktop without panels; 0, 0, 1024, 768 when there is no display.
struct WorkArea {
    int x, y, width, height;
};
WorkArea GetWorkArea();
