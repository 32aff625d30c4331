#pragma once

#include "engine/math/NiColor.h"
#include "engine/math/NiFrustum.h"
#include "engine/renderer/NiAccumulator.h"
#include "engine/scene/NiEffectState.h"
#include "engine/scene/NiPropertyState.h"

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

// What can draw. There is one device, and the list of its modes is the same on every machine.
struct NiDeviceDescription {
    enum Flags : std::uint32_t { USABLE = 1, CAN_SWITCH_DEPTH = 2, CAN_RUN_WINDOWED = 4 };

    std::string name;
    std::uint32_t flags = 0;
    std::vector<NiDisplayMode> modes;

    friend bool operator==(const NiDeviceDescription&, const NiDeviceDescription&) = default;
};

// Draws scenes, interface and movies into a picture of exactly the asked size, which `Present` shows in the window.
//
// A frame is any number of draws, each between `BeginFrame` and `EndFrame`, and then one `Present`. A camera draws its
// scene by itself (`NiCamera::Draw`); everything else is drawn in screen space.
//
// The renderer may be dropped and made anew at any time (display mode, movies): what was uploaded comes back by itself
// when it is next used. It must go before the window does.
class NiRenderer : public NiObject {
    NI_CLASS(NiRenderer, NiObject)

    // --- Set-up ---

    static const std::vector<NiDeviceDescription>& GetDevices();
    // Brings the open window to this size, unless it shall keep its own. A format code with the value 16 in it asks for
    // 32 bits a pixel, any other for 16: that is what `GetFlags` answers, the picture is the same. Null on failure;
    // `GetLastError` then says why in one sentence, and the window stays usable for the next try.
    static NiPointer<NiRenderer> Create(bool fullScreen, int width, int height, int format = 16,
                                        const NiDeviceDescription* device = nullptr, bool keepWindow = false);
    static const std::string& GetLastError();
    ~NiRenderer() override;

    // The renderers there are; the one added last is the current one. `Create` adds.
    static NiRenderer* GetCurrent(); // may be null
    void Add();
    void Remove();
    // The current one's size; 640 x 480 while there is none.
    static int GetCurrentWidth() { return GetCurrent() ? GetCurrent()->width : 640; }
    static int GetCurrentHeight() { return GetCurrent() ? GetCurrent()->height : 480; }

    int GetScreenWidth() const { return width; }
    int GetScreenHeight() const { return height; }
    bool IsFullScreen() const { return fullScreen; }
    const NiDeviceDescription& GetDeviceDescription() const { return device; }
    enum Flags : std::uint32_t { TRUE_COLOR = 0x100 };
    std::uint32_t GetFlags() const { return flags; }

    const NiColor& GetBackgroundColor() const { return backgroundColor; } // what clearing leaves
    void SetBackgroundColor(const NiColor& color) { backgroundColor = color; }

    // Images wider or higher than the cap are halved for the card until they fit; 0 takes the cap away. Images that
    // ignore it and the card's own limit stand apart.
    void SetTextureSizeCap(int cap);
    int GetLargestTextureSize() const;

    // --- Frame ---

    void BeginFrame(NiCamera* camera = nullptr); // screen space then lies across the camera's viewport
    void EndFrame();
    void Present();
    void SetVerticalSync(bool on); // whether `Present` waits for the screen; on at the start
    void WaitForPreviousFrame();   // until the card has drawn what was presented last
    std::uint32_t GetFrameNumber() const { return frameNumber; } // raised by `Present`

    // --- Targets ---

    NiPointer<NiRenderTarget> CreateRenderTarget(int width, int height); // null when the card has no room for it
    bool SetRenderTarget(NiRenderTarget* target); // null = the frame's own picture; on failure the old target stays
    NiRenderTarget* GetRenderTarget() const;
    int GetTargetBits() const { return flags & TRUE_COLOR ? 32 : 16; } // a pixel, as asked for

    enum ClearFlags { CLEAR_COLOR = 1, CLEAR_DEPTH = 4, CLEAR_ALL = 5 };
    void Clear(int clearFlags, const NiViewport& area = {}); // the whole target unless an area of it is given

    // --- Drawing ---

    // Draws a shape now, with its own properties and lights.
    void Draw(NiGeometry& shape);
    // In between, the vertices of shapes are places on the screen: x from 0 to 1 to the right, y from 0 to 1 upward,
    // z = 1. There is no depth, no culling and no light.
    void BeginScreenSpace();
    void EndScreenSpace();
    // An image pixel by pixel, its top left corner at this pixel of the target (0, 0 is the top left one).
    void DrawImage(NiImage& image, int left, int top);

    // --- Drawing a scene: the camera and what hangs in its scene call these ---

    void DrawScene(NiCamera& camera, NiAVObject& scene);
    // Makes the shape's properties and lights the current ones and submits it.
    void Show(NiGeometry& shape);
    // Offers the shape to the accumulator, and draws it when that leaves it alone or there is none.
    void Submit(NiGeometry& shape);
    // Draws the shape with the current properties and lights.
    void DrawShape(NiGeometry& shape);

    // --- Current state: an accumulator may change it for a shape and then puts it back ---

    NiCamera* GetCamera() const { return camera; } // whose scene is being drawn; else null
    NiAccumulator* GetAccumulator() const { return accumulator; }
    void SetAccumulator(NiAccumulator* accumulator_) { accumulator = accumulator_; }
    const NiPropertyState& GetPropertyState() const { return *propertyState; }
    NiPropertyState& ChangePropertyState(); // filled up with default ones, so that all can be swapped
    const NiEffectState* GetEffectState() const { return effectState; } // null = no light shines
    void SetEffectState(const NiEffectState* effects) { effectState = effects; }

    // A draw leaves out what carries this mark; the next number clears all marks.
    std::uint32_t GetCullMark() const { return cullMark; }
    void ClearCullMarks() { ++cullMark; }

    // --- Reading ---

    // The frame's picture as it stands: what was presented last, until the next frame draws.
    NiPointer<NiRawImageData> TakePicture();

    struct Statistics {
        int draws, triangles, uploads, culledNodes;
    };
    Statistics statistics{}; // counts on until the caller resets it

private:
    struct Local;

    NiRenderer();

    std::unique_ptr<Local> local; // all that touches OpenGL

    int width = 0, height = 0;
    bool fullScreen = false;
    std::uint32_t flags = 0, frameNumber = 0, cullMark = 1;
    NiDeviceDescription device;
    NiColor backgroundColor;

    NiCamera* camera = nullptr;
    NiPointer<NiAccumulator> accumulator;
    const NiPropertyState* propertyState = &changedState; // that of the shape, or the changed one
    const NiEffectState* effectState = nullptr;
    NiPropertyState changedState;
};
