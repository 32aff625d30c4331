/*
 * Runs the renderer in a real window and checks object counts, uploads, pixels and error messages.
 * Battle builds a scene that uses many features at once, and PlayFrame draws it first into a
 * target and then to the screen, followed by a panel in screen space. The scene outlives
 * renderers: UseRenderer swaps them, and frames without one only update it. The fixture opens the
 * window before each test, since a renderer is created only after that.
 */
#include "engine/animation/NiSkinController.h"
#include "engine/images/NiImage.h"
#include "engine/images/NiRawImageData.h"
#include "engine/meshes/NiLines.h"
#include "engine/meshes/NiParticles.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/meshes/NiTriShapeDynamicData.h"
#include "engine/renderer/NiAlphaAccumulator.h"
#include "engine/renderer/NiRenderTarget.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/renderer/NiShapeShader.h"
#include "engine/scene/NiBillboardNode.h"
#include "engine/scene/NiBone.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiLODNode.h"
#include "engine/scene/NiLight.h"
#include "platform/Window.h"
#include "tests/engine/Allocations.h"

#include <SDL.h>
#include <algorithm>
#include <gtest/gtest.h>
#include <utility>

namespace {

// The bits of i choose the corner: bit 0 for x, bit 1 for y, which is twice as long, and bit 2 for
// z. Corner 5 is thus (size, -2 * size, size).
NiVertexArrays BoxCorners(float size)
{
    NiVertexArrays arrays;
    for (int i = 0; i < 8; ++i) {
        arrays.vertices.push_back({i & 1 ? size : -size, i & 2 ? 2 * size : -2 * size, i & 4 ? size : -size});
        arrays.textures.push_back({i & 1 ? 1.0f : 0.0f, i & 2 ? 1.0f : 0.0f});
    }
    return arrays;
}
// Two triangles for each of the six sides, with corners numbered as in BoxCorners.
const std::vector<NiTriangle> BOX_SIDES = {{{0, 2, 1}}, {{1, 2, 3}}, {{4, 5, 6}}, {{5, 7, 6}},
                                           {{0, 1, 4}}, {{1, 5, 4}}, {{2, 6, 3}}, {{3, 6, 7}},
                                           {{0, 4, 2}}, {{2, 4, 6}}, {{1, 3, 5}}, {{3, 7, 5}}};

// Ships that turn, each with two levels of detail, a flare that faces the camera and a bent antenna; dust, an interface
// batch and a glow picture besides.
class Battle {
public:
    explicit Battle(int shipCount)
    {
        NiRawImageData picture(NiRawImageData::FORMAT_RGBA, 8, 8);
        // Fills alpha along with the colours, so the picture is partly transparent.
        std::fill_n(picture.GetRow(0), 8 * picture.GetRowStride(), std::uint8_t{200});
        const NiPointer<NiImage> image = NiImage::Create(std::move(picture));
        const NiPointer<NiNode> model = MakeShip(image);
        for (int i = 0; i < shipCount; ++i) {
            const NiPointer<NiObject> ship = model->Clone();
            // A plain pointer is enough in the list: the local one holds the clone until the scene
            // has taken it over below.
            ships.push_back(static_cast<NiNode*>(ship.Get()));
            // Five ships to a row, from x = -8 to 8, with the rows 8 apart. Ship 7 stands at (0,
            // 8).
            ships.back()->SetTranslation({static_cast<float>(i % 5) * 4 - 8, static_cast<float>(i / 5) * 8, 0});
            scene->AttachChild(ships.back());
        }
        NiVertexArrays points;
        points.vertices = {{0, 2, 1}, {3, 4, 1}, {-3, 9, -2}};
        scene->AttachChild(new NiParticles(std::move(points), 0.2f));
        const NiPointer<NiDirectionalLight> sun = new NiDirectionalLight;
        sun->SetRotation(NiMatrix3::ZRotation(-1));
        sun->AttachAffectedNode(scene);
        scene->AttachChild(sun);

        // Not attached to the scene, because PlayFrame draws it by itself. Its data is dynamic, as
        // one corner is rewritten in each frame.
        panel = new NiTriShape(
            new NiTriShapeDynamicData({.vertices = {{0, 0, 1}, {0.2f, 0, 1}, {0.2f, 0.2f, 1}}}, {{{0, 1, 2}}}));
        panel->AttachProperty(new NiTextureProperty(image));
        camera->SetScene(scene);
        camera->SetTranslation({0, -15, 6});
        camera->LookAt({}, NiPoint3::UNIT_Z);
    }

    // Lets go of the old renderer in every place that holds it: here, in the camera and through
    // the target made by it. With a null argument nothing is created anew, and the scene remains
    // as it is.
    void UseRenderer(NiRenderer* renderer_)
    {
        renderer = renderer_;
        camera->SetRenderer(renderer);
        glow = nullptr;
        // The comma joins both steps into one statement, so the condition covers the target as
        // well.
        if (renderer)
            renderer->SetAccumulator(new NiAlphaAccumulator), glow = renderer->CreateRenderTarget(64, 64);
    }

    // The scene is updated even without a renderer, so animation goes on while one is being
    // replaced.
    void PlayFrame(float time)
    {
        for (NiNode* ship : ships)
            ship->SetRotation(NiMatrix3::ZRotation(time));
        scene->Update(time), camera->Update(time);
        if (!renderer)
            return;
        // Draws the scene into the small target first, then goes back to the screen with a null
        // target and draws it again.
        renderer->SetRenderTarget(glow);
        camera->Clear(NiRenderer::CLEAR_ALL), camera->Draw();
        renderer->SetRenderTarget(nullptr);
        camera->Clear(NiRenderer::CLEAR_ALL), camera->Draw();
        // Revise marks the data as changed, so the panel counts as an upload in each frame even
        // though the value repeats.
        panel->GetData()->GetVertices()[1].x = 0.3f, panel->GetData()->Revise();
        // The camera draws frames of its own above, so the panel needs a separate one, with the
        // screen space section opened and closed inside it.
        renderer->BeginFrame(camera);
        renderer->BeginScreenSpace();
        renderer->Draw(*panel);
        renderer->EndScreenSpace();
        renderer->EndFrame();
        renderer->Present();
    }

private:
    static NiPointer<NiNode> MakeShip(NiImage* image)
    {
        const NiPointer<NiNode> ship = new NiNode;
        const NiPointer<NiLODNode> hull = new NiLODNode;
        // The ranges belong to the children in order: the full box up to 18, the one of size 0.9
        // beyond. Seen from (0, -15, 6), a ship at the origin is about 16.2 away and gets the
        // first, one at y = 8 is about 23.8 away and gets the second.
        hull->ranges = {{0, 18}, {18, 1000}};
        for (const float size : {1.0f, 0.9f}) {
            const NiPointer<NiTriShape> box = new NiTriShape(BoxCorners(size), BOX_SIDES);
            // BoxCorners supplies no normals, and the light needs them.
            box->GetData()->MakeSmoothNormals();
            hull->AttachChild(box);
        }
        hull->AttachProperty(new NiTextureProperty(image));
        ship->AttachChild(hull);

        const NiPointer<NiBillboardNode> flare = new NiBillboardNode(NiBillboardNode::RIGID_FACE_CAMERA);
        flare->AttachChild(new NiTriShape({.vertices = {{-1, -1, 0}, {1, -1, 0}, {0, 1, 0}}}, {{{0, 1, 2}}}));
        // Adds the flare's colour, weighted by its alpha, to what is already drawn.
        flare->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_ONE));
        flare->AttachProperty(
            new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE, NiVertexColorProperty::LIGHTING_E));
        flare->SetTranslation({0, -2.5f, 0});
        ship->AttachChild(flare);

        const NiPointer<NiTriShape> antenna =
            new NiTriShape({.vertices = {{-0.1f, 0, 1}, {0.1f, 0, 1}, {0, 0, 2}}}, {{{0, 1, 2}}});
        const NiPointer<NiBone> tip = new NiBone;
        // Only vertex 2, the top of the antenna, is tied to the bone, with full weight.
        const NiPointer<NiSkinController> skin = new NiSkinController({{{}, {{2, 1}}}});
        skin->SetTarget(antenna), skin->SetBone(0, tip);
        // As a child of the ship, the bone turns and moves along with it.
        ship->AttachChild(antenna), ship->AttachChild(tip);
        return ship;
    }

    // Members are released from last to first, so the target goes before this reference to the
    // renderer.
    NiPointer<NiRenderer> renderer;
    NiPointer<NiRenderTarget> glow;
    const NiPointer<NiNode> scene = new NiNode;
    const NiPointer<NiCamera> camera = new NiCamera;
    // Valid while the scene holds the ships; the list owns nothing.
    std::vector<NiNode*> ships;
    NiPointer<NiTriShape> panel;
};

class Renderer : public testing::Test {
protected:
    // ASSERT_TRUE leaves the function by returning, which a constructor does not allow, so the
    // window is opened here.
    void SetUp() override
    {
        std::string error;
        window = Window::Open("renderer", 160, 120, false, error);
        ASSERT_TRUE(window) << error;
    }
    std::unique_ptr<Window> window;
};

TEST_F(Renderer, SurvivesBeingRecreatedWithoutLeaks)
{
    const int before = NiObject::GetLivingCount();
    {
        Battle battle(6);
        for (int second = 0; second < 60; ++second) {
            // Replaces the renderer at seconds 0, 20 and 40; the middle one has 120 x 80 pixels
            // instead of 160 x 120. In between, 20 * 32 = 640 frames are played.
            if (second % 20 == 0) {
                battle.UseRenderer(nullptr); // callers live without one for a moment
                EXPECT_FALSE(NiRenderer::GetCurrent());
                battle.PlayFrame(static_cast<float>(second));
                battle.UseRenderer(NiRenderer::Create(false, second == 20 ? 120 : 160, second == 20 ? 80 : 120));
                ASSERT_TRUE(NiRenderer::GetCurrent()) << NiRenderer::GetLastError();
            }
            for (int tick = 0; tick < 32; ++tick)
                battle.PlayFrame(static_cast<float>(second) + static_cast<float>(tick) / 32);
        }
    }
    EXPECT_EQ(NiObject::GetLivingCount(), before);
}

TEST_F(Renderer, UploadsWhatHasChangedAndAllocatesNothingOnceWarm)
{
    const NiPointer<NiRenderer> renderer = NiRenderer::Create(false, 160, 120);
    Battle battle(50);
    battle.UseRenderer(renderer);
    // The first frames may allocate memory and upload meshes and pictures. Only what comes after
    // them is measured.
    for (int i = 0; i < 3; ++i)
        battle.PlayFrame(0.5f * static_cast<float>(i));
    renderer->statistics = {};
    const std::uint32_t frame = renderer->GetFrameNumber();
    // Created last, so that nothing but the next frame is counted.
    const Allocations allocations;
    battle.PlayFrame(2);
    EXPECT_EQ(allocations.Count(), 0);
    // One PlayFrame draws the scene twice and the panel once, yet the number goes up by one.
    EXPECT_EQ(renderer->GetFrameNumber(), frame + 1);
    EXPECT_LE(renderer->statistics.uploads, 51); // the panel and the antennas
}

// Textures go to the GPU in parts. What a draw needs sooner is completed, also after the image has changed.
TEST_F(Renderer, DrawsImagesOfWhichAPartIsUploaded)
{
    constexpr int size = 4;
    const NiPointer<NiRenderer> renderer = NiRenderer::Create(false, 160, 120);
    const NiPointer<NiImage> image = NiImage::Create(NiRawImageData(NiRawImageData::FORMAT_RGB, size, size));
    // The second round gives every row a colour different from before, 10 to 40 after 20 to 80, so
    // a row left over from the first would show.
    for (const int darkest : {20, 10}) {
        const auto getColor = [darkest](int row) { return static_cast<std::uint8_t>(darkest * (row + 1)); };
        for (int row = 0; row < size; ++row)
            std::ranges::fill(image->GetPixels().subspan(static_cast<std::size_t>(row * size * 4), size * 4),
                              getColor(row));
        image->Changed();
        // Uploads work in whole rows: of the 5 pixels allowed, only the 4 of one row are sent. The
        // next call sends two rows, which leaves the last one to DrawImage.
        EXPECT_EQ(renderer->UploadPart(*image, size + 1), size);
        EXPECT_EQ(renderer->UploadPart(*image, 2 * size), 2 * size);
        renderer->BeginFrame();
        renderer->DrawImage(*image, 0, 0);
        renderer->EndFrame();
        renderer->Present();
        // Nothing is left, because drawing has completed the upload.
        EXPECT_EQ(renderer->UploadPart(*image, size), 0);
        const NiPointer<NiRawImageData> picture = renderer->TakePicture();
        for (int row = 0; row < size; ++row)
            EXPECT_EQ(picture->GetRow(row)[0], getColor(row)) << row;
    }
}

// Some drivers know the functions of GLSL for doubles, too. They refuse a call that could mean either.
TEST_F(Renderer, HasShadersThatAreUnambiguousWithDoubles)
{
    const NiPointer<NiRenderer> renderer = NiRenderer::Create(false, 160, 120);
    // Static, because a lambda that turns into a plain function pointer cannot capture anything.
    static decltype(epoxy_glShaderSource) driver;
    driver = std::exchange(epoxy_glShaderSource, [](GLuint shader, GLsizei, const GLchar* const* texts, const GLint*) {
        const std::string declarations = texts[0];
        // GLSL wants the version line first, so the text is split after it and the extension goes
        // in between. The later pieces follow unchanged.
        const std::string version = declarations.substr(0, declarations.find('\n') + 1);
        const char* strict[] = {version.c_str(), "#extension GL_ARB_gpu_shader_fp64 : enable\n",
                                declarations.c_str() + version.size(), texts[1]};
        // Without lengths, each of the four texts ends at its zero byte.
        driver(shader, 4, strict, nullptr);
    });
    for (const bool isLit : {false, true})
        for (const bool hasHighlights : {false, true})
            for (int maps = 0; maps < NiShapeShader::EXTRA_MAP_KINDS; ++maps) {
                std::string error;
                const NiShapeShader shader(*NiGLState::Share(),
                                           {isLit, hasHighlights, static_cast<NiShapeShader::ExtraMaps>(maps)}, error);
                // EXPECT lets the loop go on after an error; ASSERT would return before the
                // driver's function is put back.
                EXPECT_EQ(error, "") << isLit << hasHighlights << maps;
            }
    // Otherwise later tests would compile their shaders through the replacement.
    epoxy_glShaderSource = driver;
}

// The driver's settings can force antialiasing on every window.
TEST_F(Renderer, ShowsItsPictureInAnAntialiasedWindowOfAnotherSize)
{
    SDL_InitSubSystem(SDL_INIT_VIDEO); // it forgets the attributes when it ends
    // The attributes apply only to windows created after they are set, so the fixture's window is
    // closed and SetUp opens another.
    window = nullptr;
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, 1);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, 4);
    SetUp();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    GLint samples = 0;
    glGetIntegerv(GL_SAMPLES, &samples);
    // Makes sure that the window really is antialiased; otherwise the rest would prove nothing.
    EXPECT_EQ(samples, 4);
    // The picture of 100 x 50 differs from the window of 160 x 120, so Present has to scale it.
    const NiPointer<NiRenderer> renderer = NiRenderer::Create(false, 100, 50, 16, nullptr, true);
    renderer->Present();
    EXPECT_EQ(glGetError(), static_cast<GLenum>(GL_NO_ERROR));
}

TEST_F(Renderer, SaysWhyItCannotBeMadeAndLeavesTheWindowUsable)
{
    EXPECT_FALSE(NiRenderer::Create(false, 1000000, 10));
    // The message has to name the size that was asked for.
    EXPECT_NE(NiRenderer::GetLastError().find("1000000 x 10"), std::string::npos) << NiRenderer::GetLastError();
    // Succeeds in the same window after the failure. A request for 15 bits is met with a target of
    // 16.
    const NiPointer<NiRenderer> renderer = NiRenderer::Create(false, 100, 50, 15);
    ASSERT_TRUE(renderer);
    EXPECT_EQ(renderer->GetFlags() & NiRenderer::TRUE_COLOR, 0u);
    EXPECT_EQ(renderer->GetTargetBits(), 16);
    // A target that cannot be made yields null, and the renderer must still clear and present
    // afterwards.
    EXPECT_FALSE(renderer->CreateRenderTarget(1000000, 10));
    renderer->SetBackgroundColor({1, 0, 0.2f});
    renderer->Clear(NiRenderer::CLEAR_ALL);
    renderer->Present();
    const NiPointer<NiRawImageData> picture = renderer->TakePicture();
    EXPECT_EQ(picture->GetWidth(), 100);
    // The blue byte of the last pixel in the last row: 0.2 * 255 = 51. This corner shows that the
    // whole picture was cleared.
    EXPECT_EQ(picture->GetRow(49)[4 * 99 + 2], 51);
}

} // namespace
