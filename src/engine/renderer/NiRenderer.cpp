/*
 * Sets up renderers and runs their frames, targets and scene drawing. `Create` goes through steps
 * that can each fail and adds the renderer to the shared list only when it is complete.
 * `DrawScene` fixes the camera and starts the accumulator; shapes then come in through `Show` and
 * `Submit`, and are either drawn at once or kept by the accumulator. Camera, target, property
 * state and lights are current values shared by these calls, so code that changes one for a while
 * puts it back. The result collects in an off-screen frame, which `Present` scales into the
 * window.
 */
#include "engine/renderer/NiRenderer_Local.h"

#include "engine/images/NiRawImageData.h"
#include "engine/meshes/NiGeometry.h"
#include "platform/Format.h"
#include "platform/ScreenSizes.h"
#include "platform/Window.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

struct RendererList {
    std::vector<NiRenderer*> renderers; // not held
    std::string lastError;
};

} // namespace

static RendererList& Renderers()
{
    static RendererList list;
    return list;
}

// -- Set-up -----------------------------------------------------------------------------------------------------------

const std::vector<NiDeviceDescription>& NiRenderer::GetDevices()
{
    static const std::vector<NiDeviceDescription> devices = [] {
        using Device = NiDeviceDescription;
        Device device{"OpenGL", Device::USABLE | Device::CAN_RUN_WINDOWED | Device::CAN_SWITCH_DEPTH, {}};
        for (const int bits : {16, 32})
            for (const auto& [width, height] : SCREEN_SIZES)
                device.modes.push_back({width, height, bits});
        return std::vector{device};
    }();
    return devices;
}

const std::string& NiRenderer::GetLastError() { return Renderers().lastError; }

static int refusedWidth = 0;

void NiRenderer::RefuseWidth(int width) { refusedWidth = width; }

// The window is resized last of the steps that can fail, so a missing driver feature, a failed
// shader or a lack of memory leaves it as it was. An early return drops the only pointer to the
// unfinished renderer; its destructor then calls `Remove`, which does nothing for one that is not
// in the list.
NiPointer<NiRenderer> NiRenderer::Create(bool fullScreen, int width, int height, int format,
                                         const NiDeviceDescription* device, bool keepWindow)
{
    std::string& error = Renderers().lastError;
    error.clear();
    Window* window = Window::Current();
    if (!window) {
        error = "There is no window to draw in.";
        return nullptr;
    }
    if (epoxy_gl_version() < 33) {
        error = "The display driver offers no OpenGL 3.3.";
        return nullptr;
    }
    const NiPointer<NiRenderer> renderer = new NiRenderer;
    renderer->local = std::make_unique<Local>(*window, renderer->statistics.uploads);
    renderer->local->frame = new NiRenderTarget(width, height, 8);
    if (!renderer->local->MakePrograms(error))
        return nullptr;
    // A null target selects the new frame and allocates its memory now, so that a lack of room
    // shows here and not at the first draw.
    if (width == refusedWidth || !renderer->SetRenderTarget(nullptr)) {
        error = Format("The display driver has no room for a picture of %d x %d.", width, height);
        return nullptr;
    }
    if (!keepWindow && !window->SetMode(width, height, fullScreen)) {
        error = Format("The window cannot be brought to %d x %d.", width, height);
        return nullptr;
    }
    renderer->SetVerticalSync(true);
    renderer->width = width, renderer->height = height;
    renderer->fullScreen = fullScreen;
    // The code is tested for a bit and not compared as a depth: 32 & 16 is 0, so 32 does not set
    // the flag.
    renderer->flags = format & 16 ? TRUE_COLOR : 0u;
    renderer->device = device ? *device : GetDevices().front();
    renderer->Add();
    return renderer;
}

void NiRenderer::SetVerticalSync(bool on) { local->window.SetVerticalSync(on && local->window.IsShown()); }

NiRenderer::NiRenderer() = default;
NiRenderer::~NiRenderer() { Remove(); }

NiRenderer* NiRenderer::GetCurrent() { return Renderers().renderers.empty() ? nullptr : Renderers().renderers.back(); }
// Removing first keeps a renderer from being listed twice and lets a repeated `Add` move it to the
// end, where `GetCurrent` looks.
void NiRenderer::Add() { Remove(), Renderers().renderers.push_back(this); }
void NiRenderer::Remove() { std::erase(Renderers().renderers, this); }

void NiRenderer::SetTextureSizeCap(int cap) { local->uploads.sizeCap = std::max(cap, 0); }

int NiRenderer::GetLargestTextureSize() const
{
    const NiUploads& uploads = local->uploads;
    return uploads.sizeCap ? std::min(uploads.sizeCap, uploads.largestTexture) : uploads.largestTexture;
}

NiRenderer::Local::Local(Window& window_, int& uploadCount)
    : window(window_), state(NiGLState::Share()), uploads(*state, uploadCount)
{
    glGenVertexArrays(1, &noVertices);
    // `Local::Get` dereferences the default unchecked, so a type it is asked for must be in this
    // list. `NiHighlightProperty` is not, which is why `SetHighlights` looks it up directly and
    // expects null.
    for (NiProperty* property : std::initializer_list<NiProperty*>{
             new NiAlphaProperty, new NiDitherProperty, new NiFogProperty, new NiMaterialProperty,
             new NiSpecularProperty, new NiTextureModeProperty, new NiTextureProperty, new NiWireframeProperty,
             new NiZBufferProperty, new NiVertexColorProperty, new NiMultiTextureProperty})
        defaults.Set(property);
}

NiRenderer::Local::~Local()
{
    // The state is shared and can outlive this object, while OpenGL may give a deleted name to a
    // new vertex array. A remembered name would then make that array seem bound already.
    state->ForgetVertexArray(noVertices);
    glDeleteVertexArrays(1, &noVertices);
    glDeleteSync(presented);
}

bool NiRenderer::Local::MakePrograms(std::string& error)
{
    // After a failure the other variant is skipped, so the caller gets the first message.
    for (const bool isLit : {false, true})
        if (error.empty())
            MakeProgram({.isLit = isLit}, error);
    return error.empty();
}

// The program is stored even when `error` was filled, so from then on `GetProgram` returns it and
// not null.
NiShapeShader& NiRenderer::Local::MakeProgram(const NiShapeShader::Variant& ofVariant, std::string& error)
{
    std::unique_ptr<NiShapeShader>& program = GetProgram(ofVariant);
    program = std::make_unique<NiShapeShader>(*state, ofVariant, error);
    return *program;
}

// Rounds the edges and not the size, so that areas with a common edge neither overlap nor leave a
// gap: on a target 101 wide, 0 to 0.5 takes columns 0 to 50 and 0.5 to 1 takes 51 to 100. Heights
// count upward but rows downward, so a top of 1 becomes row 0. Edges in the wrong order give an
// empty area.
NiPixelArea NiRenderer::Local::GetArea(const NiViewport& area) const
{
    const auto pixel = [](float fraction, int pixels) {
        return static_cast<int>(std::lround(std::clamp(fraction, 0.0f, 1.0f) * static_cast<float>(pixels)));
    };
    const int left = pixel(area.left, target->GetWidth()), right = pixel(area.right, target->GetWidth());
    const int top = pixel(1 - area.top, target->GetHeight()), bottom = pixel(1 - area.bottom, target->GetHeight());
    return {left, top, std::max(right - left, 0), std::max(bottom - top, 0)};
}

int NiRenderer::UploadPart(NiImage& image, int mostPixels) { return local->uploads.UploadPart(image, mostPixels); }

// -- Frame ------------------------------------------------------------------------------------------------------------

void NiRenderer::BeginFrame(NiCamera* camera_) { local->viewport = camera_ ? camera_->GetViewport() : NiViewport(); }
void NiRenderer::EndFrame() { local->viewport = {}; }

void NiRenderer::Present()
{
    const int windowWidth = local->window.Width(), windowHeight = local->window.Height();
    // The smaller ratio keeps the whole picture visible. For 640 x 480 in a window of 1920 x 1080
    // the ratios are 3 and 2.25, so it is shown at 1440 x 1080, starting at column 240.
    const float scale = std::min(static_cast<float>(windowWidth) / static_cast<float>(width),
                                 static_cast<float>(windowHeight) / static_cast<float>(height));
    const int shownWidth = static_cast<int>(std::lround(static_cast<float>(width) * scale));
    const int shownHeight = static_cast<int>(std::lround(static_cast<float>(height) * scale));
    // Not a blit: OpenGL refuses to scale one into an antialiased window, and a driver's settings can force that on any
    // program. The quad is flipped, since the window's rows begin at the bottom.
    local->state->UseFrameBuffer(0);
    // The quad does not reach the bars beside the picture, so what they show comes from this
    // clear.
    local->state->ClearWithAlpha();
    local->state->SetViewport(
        {(windowWidth - shownWidth) / 2, (windowHeight - shownHeight) / 2, shownWidth, shownHeight});
    const bool isScaled = shownWidth != width || shownHeight != height;
    local->DrawQuad(*local->frame->GetTexture(), {0, 0}, {1, -1},
                    isScaled ? NiTextureModeProperty::FILTER_BILERP : NiTextureModeProperty::FILTER_NEAREST);
    glDeleteSync(local->presented);
    // Placed behind the frame's last draw, so its signal means that the GPU has finished all of
    // them.
    local->presented = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    local->window.SwapBuffers();
    ++frameNumber;
}

void NiRenderer::WaitForPreviousFrame()
{
    constexpr GLuint64 second = 1'000'000'000;
    // There is no fence before the first `Present`. The flush bit sends off a fence that still
    // waits in the command queue, and the limit of one second keeps a stalled GPU from blocking
    // the program for good.
    if (local->presented)
        glClientWaitSync(local->presented, GL_SYNC_FLUSH_COMMANDS_BIT, second);
}

NiPointer<NiRawImageData> NiRenderer::TakePicture()
{
    const NiPointer<NiRawImageData> picture = new NiRawImageData(NiRawImageData::FORMAT_RGB, width, height);
    local->uploads.Use(*local->frame);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture->GetRow(0));
    return picture;
}

// -- Targets ----------------------------------------------------------------------------------------------------------

NiPointer<NiRenderTarget> NiRenderer::CreateRenderTarget(int width_, int height_)
{
    const NiPointer<NiRenderTarget> target = new NiRenderTarget(width_, height_);
    return local->uploads.Use(*target) ? target : nullptr;
}

bool NiRenderer::SetRenderTarget(NiRenderTarget* target)
{
    if (!target)
        target = local->frame;
    if (!local->uploads.Use(*target))
        return false;
    local->target = target;
    return true;
}

void NiRenderer::Clear(int clearFlags, const NiViewport& area)
{
    // `Present` leaves the window's frame buffer bound, so the target has to be bound again before
    // it is cleared.
    local->uploads.Use(*local->target);
    local->state->Clear(local->GetArea(area), clearFlags & CLEAR_COLOR ? &backgroundColor : nullptr,
                        clearFlags & CLEAR_DEPTH);
}

// -- Drawing ----------------------------------------------------------------------------------------------------------

void NiRenderer::BeginScreenSpace() { local->SetScreenSpace(local->viewport); }

void NiRenderer::EndScreenSpace()
{
    local->screenSpace = false;
    if (camera)
        local->SetView(*camera);
}

// Goes past the accumulator. It may be called while another shape is current, so both states are
// saved and put back.
void NiRenderer::Draw(NiGeometry& shape)
{
    const NiPropertyState* const properties = std::exchange(propertyState, &shape.GetPropertyState());
    const NiEffectState* const effects = std::exchange(effectState, shape.GetEffectState());
    shape.Draw(*this);
    propertyState = properties, effectState = effects;
}

void NiRenderer::DrawScene(NiCamera& camera_, NiAVObject& scene)
{
    NiCamera* const outer = std::exchange(camera, &camera_);
    // Held here so that the accumulator that was started is also the one that is finished, even if
    // another is set during the traversal.
    const NiPointer<NiAccumulator> started = accumulator;
    local->SetView(camera_);
    if (started)
        started->StartAccumulating(*this, camera_);
    scene.Display(*this, camera_, NiCamera::ALL_PLANES);
    if (started)
        started->FinishAccumulating();
    // Put back only after the accumulator has finished, since the shapes it kept belong to this
    // camera's scene.
    camera = outer;
    if (outer)
        local->SetView(*outer);
}

void NiRenderer::Show(NiGeometry& shape)
{
    propertyState = &shape.GetPropertyState();
    effectState = shape.GetEffectState();
    Submit(shape);
    // `ChangePropertyState` was called during the draw. Emptying the copy drops its references and
    // restores the rule that no shape's properties stay in force between shapes.
    if (propertyState == &changedState)
        changedState = {};
    propertyState = &changedState, effectState = nullptr;
}

void NiRenderer::Submit(NiGeometry& shape)
{
    if (accumulator && camera) {
        // The depth is measured along the view direction: a centre 3 ahead and 4 to the side
        // counts as 3, not as its distance of 5.
        const NiPoint3 way = shape.GetWorldBound().center - camera->GetWorldLocation();
        if (accumulator->RegisterObject(shape, way.Dot(camera->GetWorldDirection())))
            return;
    }
    shape.Draw(*this);
}

// The current state may belong to the shape itself, so changes go to a copy. Further calls for the
// same shape return that copy with the changes made so far.
NiPropertyState& NiRenderer::ChangePropertyState()
{
    if (propertyState == &changedState)
        return changedState;
    for (int type = 0; type < NiProperty::TYPES; ++type) {
        const NiPointer<NiProperty>& current = (*propertyState)[type];
        changedState[type] = current ? current : local->defaults[type];
    }
    propertyState = &changedState;
    return changedState;
}
