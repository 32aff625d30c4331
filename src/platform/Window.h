#pragma once

#include <memory>
#include <string>

struct SDL_Window;

// The program's window with its OpenGL 3.3 core context, and the messages that the system sends to the program.
//
// There is one window at a time, or none: a dedicated host has messages (how else would it end?) but no window. In
// windowed mode it stands at (0, 0) without a border; in full screen it covers the desktop in the desktop's own mode.
// Sizes are pixels. The picture's size is the renderer's business: it may differ from the window's.
//
// Without a display the program asks nothing of SDL by itself; started with SDL_VIDEODRIVER=offscreen all of this works
// and nothing is shown.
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

struct WindowMessage {
    enum Kind {
        QUIT,       // the window was closed, or SIGTERM or SIGINT came
        SIZE,       // the new client size
        ACTIVATION, // the focus came or went
        OTHER
    };
    Kind kind = OTHER;
    int width = 0, height = 0;
    bool active = false;
};

// Each pass of the main loop takes messages until this answers false, then runs one frame. On the way keys, mouse and
// joysticks reach their devices. Works without a window too.
bool NextMessage(WindowMessage& message);
// As if the system had sent it. An ACTIVATION takes or gives the focus of keyboard and mouse like a real one.
void PushMessage(const WindowMessage& message);
