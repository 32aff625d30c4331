#pragma once

#include "engine/NiAccumulator.h"
#include "engine/NiColor.h"
#include "engine/NiFrustum.h"
#include "engine/NiPropertyState.h"

#include <memory>
#include <string>
#include <vector>

class NiAVObject;
class NiCamera;
class NiGeometry;
class NiImage;
class NiRawImageData;
class NiRenderTarget;

struct NiDisplayMode {
    int width, height, bits;

    friend bool operator==(const NiDisplayMode&, const NiDisplayMode&) = default;
};

// What can draw. There is one device; the list of its modes is the same on every machine.
struct NiDeviceDescription {
    std::string name;
    bool isUsable = true, canRunWindowed = true, canSwitchDepth = true;
    std::vector<NiDisplayMode> modes;

    friend bool operator==(const NiDeviceDescription&, const NiDeviceDescription&) = default;
};

// Draws scenes, interface and movies into a picture of exactly the asked size, which `Present` shows in the window.
//
// A frame: any number of draws, each between `BeginFrame` and `EndFrame`, then one `Present`. A camera draws its scene
// by itself (`NiCamera::Draw`); everything else is drawn in screen space.
//
// The renderer may be dropped and made anew at any time (display mode, movies): everything uploaded comes back by itself
// when it is next used.
class NiRenderer : public NiObject {
    NI_CLASS(NiRenderer, NiObject)

    // --- Set-up ---

    static const std::vector<NiDeviceDescription>& GetDevices();
    // A format code with the value 16 in it stands for 32 bits, any other for 16: what `GetFlags` answers; the picture is
    // the same. Opens the window or brings the open one to this size. Null on failure, `GetLastError` then says why; the
    // old window stays usable for the next try.
    static NiPointer<NiRenderer> Create(bool fullScreen, int width, int height, int format = 16,
                                        const NiDeviceDescription* device = nullptr);
    static const std::string& GetLastError();
    ~NiRenderer() override;

    // The living renderers; the one added last is the current one. `Create` adds.
    static NiRenderer* GetCurrent(); // may be null
    static void Add(NiRenderer& renderer);
    static void Remove(NiRenderer& renderer);

    int GetScreenWidth() const { return width; }
    int GetScreenHeight() const { return height; }
    bool IsFullScreen() const { return fullScreen; }
    const NiDeviceDescription& GetDeviceDescription() const { return device; }
    enum Flags : std::uint32_t { TRUE_COLOR = 0x100 };
    std::uint32_t GetFlags() const { return flags; }

    NiColor backgroundColor; // what clearing leaves

    // --- Frame ---

    void BeginFrame(NiCamera* camera = nullptr); // screen space then lies across the camera's viewport
    void EndFrame();
    void Present();
    void WaitForPreviousFrame(); // until the card has drawn it
    std::uint32_t GetFrameNumber() const { return frameNumber; } // raised by `Present`

    // --- Targets ---

    NiPointer<NiRenderTarget> CreateRenderTarget(int width, int height); // null when it is too large
    bool SetRenderTarget(NiRenderTarget* target);                        // null = the frame's own picture
    NiRenderTarget* GetRenderTarget() const;
    int GetTargetBits() const { return flags & TRUE_COLOR ? 32 : 16; } // a pixel, as asked for

    enum ClearFlags { CLEAR_COLOR = 1, CLEAR_DEPTH = 4, CLEAR_ALL = 5 };
    void Clear(int clearFlags, const NiViewport& viewport = {}); // that part of the target, in the background colour

    // --- Drawing ---

    // Draws a shape now, with the current properties and lights. Between `BeginScreenSpace` and `EndScreenSpace` its
    // vertices are places on the screen: x from 0 to 1 to the right, y from 0 to 1 upward, z = 1; no depth, no culling, no
    // lights.
    void DrawShape(NiGeometry& shape);
    void BeginScreenSpace();
    void EndScreenSpace();
    // The image pixel by pixel, its top left corner at this pixel of the target (0, 0 is the top left one).
    void DrawImage(NiImage& image, int left, int top);

    // --- Drawing a scene: the camera and what hangs on it call these ---

    void DrawScene(NiCamera& camera, NiAVObject& scene);
    // Offers a shape to the accumulator, and draws it when that leaves it alone or there is none.
    void Submit(NiGeometry& shape);

    // --- State: can be changed and put back between two shapes ---

    NiCamera* GetCamera() const { return camera; } // whose scene is being drawn; else null
    NiAccumulator* GetAccumulator() const { return accumulator; }
    void SetAccumulator(NiAccumulator* accumulator_) { accumulator = accumulator_; }
    NiPropertyState& GetPropertyState() { return propertyState; }
    void SetPropertyState(const NiPropertyState& state) { propertyState = state; }

    // A draw leaves out the nodes that carry this mark; the next number clears all marks.
    std::uint32_t GetCullMark() const { return cullMark; }
    void ClearCullMarks() { ++cullMark; }

    // --- Reading ---

    NiPointer<NiRawImageData> GetPresentedPicture();

    struct Statistics {
        int draws, triangles, uploads, culledNodes;
    };
    Statistics statistics{}; // counts on until the caller resets it

private:
    NiRenderer();

    struct Local;
    std::unique_ptr<Local> local; // all that touches OpenGL

    int width = 640, height = 480;
    bool fullScreen = false;
    std::uint32_t flags = 0, frameNumber = 0, cullMark = 1;
    NiDeviceDescription device;
    NiCamera* camera = nullptr;
    NiPointer<NiAccumulator> accumulator;
    NiPropertyState propertyState;
};
