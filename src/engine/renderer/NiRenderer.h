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

// A graphics device. There is exactly one, and its list of modes is the same on every machine.
struct NiDeviceDescription {
    enum Flags : std::uint32_t { USABLE = 1, CAN_SWITCH_DEPTH = 2, CAN_RUN_WINDOWED = 4 };

    std::string name;
    std::uint32_t flags = 0;
    std::vector<NiDisplayMode> modes;

    friend bool operator==(const NiDeviceDescription&, const NiDeviceDescription&) = default;
};

// The OpenGL renderer. It draws scenes, interface and movies into a frame buffer of exactly the requested size, which
// `Present` shows in the window.
//
// A frame is any number of draws, each between `BeginFrame` and `EndFrame`, and then one `Present`. A camera draws its
// scene by itself (`NiCamera::Draw`); everything else is drawn in screen space.
//
// The renderer may be destroyed and recreated at any time (display mode, movies): GPU resources are uploaded again when
// they are next used. It must be destroyed before the window.
class NiRenderer : public NiObject {
    NI_CLASS(NiRenderer, NiObject)

    // -- Set-up -------------------------------------------------------------------------------------------------------

    static const std::vector<NiDeviceDescription>& GetDevices();
    // Resizes the open window to this size, unless told to keep it. A format code with bit 16 set asks for 32 bits per
    // pixel, any other for 16; that only changes what `GetFlags` returns. Null on failure; `GetLastError` then says
    // why, and the window stays usable for the next try.
    static NiPointer<NiRenderer> Create(bool fullScreen, int width, int height, int format = 16,
                                        const NiDeviceDescription* device = nullptr, bool keepWindow = false);
    static const std::string& GetLastError();
    static void RefuseWidth(int width); // For tests: `Create` fails for this width. 0 refuses none.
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

    void SetBackgroundColor(const NiColor& color) { backgroundColor = color; } // what `Clear` fills the target with

    // Textures wider or higher than the cap are halved until they fit; 0 removes the cap. The GPU's own limit always
    // applies, even to images that ignore the cap.
    void SetTextureSizeCap(int cap);
    int GetLargestTextureSize() const;
    // Uploads the next rows of an image before its first draw, at most about so many pixels. Returns how many these
    // were: 0 if all of it is there already, or if it has no pixels.
    int UploadPart(NiImage& image, int mostPixels);

    // -- Frame --------------------------------------------------------------------------------------------------------

    void BeginFrame(NiCamera* camera = nullptr); // screen space then lies across the camera's viewport
    void EndFrame();
    void Present();
    void SetVerticalSync(bool on); // whether `Present` waits for the screen; on at the start
    void WaitForPreviousFrame();   // until the GPU has finished the last presented frame
    std::uint32_t GetFrameNumber() const { return frameNumber; } // raised by `Present`

    // -- Targets ------------------------------------------------------------------------------------------------------

    NiPointer<NiRenderTarget> CreateRenderTarget(int width, int height); // null when the GPU is out of memory
    bool SetRenderTarget(NiRenderTarget* target); // null = the main frame buffer; on failure the old target stays
    int GetTargetBits() const { return flags & TRUE_COLOR ? 32 : 16; } // bits per pixel, as requested

    enum ClearFlags { CLEAR_COLOR = 1, CLEAR_DEPTH = 4, CLEAR_ALL = 5 };
    void Clear(int clearFlags, const NiViewport& area = {}); // the whole target unless an area of it is given

    // -- Drawing ------------------------------------------------------------------------------------------------------

    // Draws a shape now, with its own properties and lights.
    void Draw(NiGeometry& shape);
    // In between, vertices are screen positions: x from 0 to 1 to the right, y from 0 to 1 upward, z = 1. There is no
    // depth test, culling or lighting.
    void BeginScreenSpace();
    void EndScreenSpace();
    // Draws an image unscaled, its top left corner at this pixel of the target (0, 0 is the top left).
    void DrawImage(NiImage& image, int left, int top);

    // -- Drawing a scene: called by the camera and the objects in its scene -------------------------------------------

    void DrawScene(NiCamera& camera, NiAVObject& scene);
    // Makes the shape's properties and lights the current ones and submits it.
    void Show(NiGeometry& shape);
    // Offers the shape to the accumulator, and draws it when that leaves it alone or there is none.
    void Submit(NiGeometry& shape);
    // Draws the shape with the current properties and lights.
    void DrawShape(NiGeometry& shape);

    // -- Current state: an accumulator may change it for a shape and then puts it back --------------------------------

    NiCamera* GetCamera() const { return camera; } // whose scene is being drawn; else null
    NiAccumulator* GetAccumulator() const { return accumulator; }
    void SetAccumulator(NiAccumulator* accumulator_) { accumulator = accumulator_; }
    const NiPropertyState& GetPropertyState() const { return *propertyState; }
    NiPropertyState& ChangePropertyState(); // filled up with default ones, so that all can be swapped
    const NiEffectState* GetEffectState() const { return effectState; } // null = no light shines
    void SetEffectState(const NiEffectState* effects) { effectState = effects; }

    // A draw skips objects that carry this mark. Moving on to the next number clears all marks.
    std::uint32_t GetCullMark() const { return cullMark; }
    void ClearCullMarks() { ++cullMark; }

    // -- Reading ------------------------------------------------------------------------------------------------------

    // A screenshot of the frame buffer: what was presented last, until the next frame draws.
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
    std::uint32_t flags = 0, frameNumber = 0;
    static inline std::uint32_t cullMark = 1; // shared, or the marks of an earlier renderer would count again
    NiDeviceDescription device;
    NiColor backgroundColor;

    NiCamera* camera = nullptr;
    NiPointer<NiAccumulator> accumulator;
    const NiPropertyState* propertyState = &changedState; // that of the shape, or the changed one
    const NiEffectState* effectState = nullptr;
    NiPropertyState changedState;
};
