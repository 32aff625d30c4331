#pragma once

#include "app/RKApplication.h"
#include "app/settings/StartOptions.h"
#include "engine/objects/NiPointer.h"
#include "framework/objects/ClassTable.h"

#include <memory>

class NiRenderer;
struct NiDeviceDescription;
class Window;

// The application object: the window, the renderer, the modules and the main loop.
//
//   VeldanApp app(options);
//   if (!app.Initialize()) return 1;
//   while (app.RunPass()) {}
//   app.Terminate();
//
// `Run` does all of this, and keeps the pace.
class VeldanApp : public RKApplication {
public:
    static constexpr ClassRecord ms_RTTI{{"VeldanApp", nullptr}};

    static VeldanApp* GetApp() { return current; } // null while there is none

    explicit VeldanApp(StartOptions options);
    ~VeldanApp() override;

    int Run(); // returns the exit code

    // False after a message that says why the program cannot start; nothing is left running then.
    bool Initialize();
    void Terminate();
    // The messages that wait, then one frame. False when the program shall end.
    bool RunPass();
    void Quit() { isQuitting = true; } // at the next pass

    void SetPause(bool pause) override;

    // -- Screen -------------------------------------------------------------------------------------------------------

    bool IsFullscreen() const { return options.fullScreen; }
    int GetWidth() const { return options.width; } // of the frame buffer, whatever the window's size
    int GetHeight() const { return options.height; }
    int GetBitDepth() const { return options.depth; }
    const char* GetDeviceDesc() const; // null without a renderer
    NiRenderer* GetRenderer() const { return renderer; }
    void SetRenderer(NiRenderer* newRenderer);
    // Makes a renderer and brings the window to its size. On failure there is none, and `NiRenderer::GetLastError` says
    // why.
    bool CreateRenderer(bool fullScreen, int width, int height, int colorDepth, const NiDeviceDescription& device);
    // The frame rate limit; 0 or less: none. Before the first call, vertical sync sets the pace, or 60 off screen.
    void SetFrameRate(float framesPerSecond);

    // -- Start --------------------------------------------------------------------------------------------------------

    bool IsChecksumSkipped() const { return options.skipChecksum; }
    bool IsDirectStart() const { return options.kind != StartOptions::TO_MENU; }
    int GetTestMenuState() const { return options.testMenuState; }
    void SetTestMenuState(int state) { options.testMenuState = state; }

protected:
    void OnResume() override;

private:
    bool OpenWindow();
    bool CreateFirstRenderer();
    void StandStill();
    void TakeMessages();
    void AskToQuit();
    void OnSize();
    void WaitForNextFrame();
    void StoreDirectStart() const;
    void StartDirectly() const;

    static inline VeldanApp* current = nullptr;

    StartOptions options;
    std::unique_ptr<Window> window;
    NiPointer<NiRenderer> renderer;
    double frameInterval = 0; // seconds; 0: none was set
    double nextFrame = 0;
    bool isQuitting = false;
};
