/*
 * Measures how long whole frames take to draw, once for a lit and textured scene of many small
 * shapes and once for a single large batch of flat quads. Each benchmark opens its own window and
 * renderer and builds its content before the timed loop, so that only updating, drawing,
 * presenting and waiting are timed. Afterwards the renderer's statistics must show triangles, or
 * the figure would stand for a picture that was not drawn.
 */
#include "bench/Ball.h"

#include "engine/images/NiImage.h"
#include "engine/images/NiRawImageData.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/meshes/NiTriShapeDynamicData.h"
#include "engine/renderer/NiAlphaAccumulator.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiLight.h"
#include "engine/scene/NiNode.h"
#include "platform/Window.h"

#include "bench/Require.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int SHIPS = 50;

// Off screen, where the processor draws too: compare the figures with each other only.
NiPointer<NiRenderer> MakeRenderer(std::unique_ptr<Window>& window)
{
    // The final 0 leaves a value that the environment already has, so another video driver can be
    // chosen from outside.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    std::string error;
    window = Window::Open("speed", 1280, 720, false, error);
    return window ? NiRenderer::Create(false, 1280, 720) : nullptr;
}

// Ships in rows before the camera, all of the same parts.
struct Fleet {
    explicit Fleet(NiRenderer& renderer)
    {
        // One mesh serves all 200 shapes, so the figure reflects many draws of the same data
        // rather than many meshes.
        const NiPointer<NiTriShapeData> hull = MakeBall(22);
        for (int i = 0; i < SHIPS; ++i) {
            const NiPointer<NiNode> ship = new NiNode;
            for (int part = 0; part < 4; ++part) {
                const NiPointer<NiTriShape> shape = new NiTriShape(hull);
                shape->SetTranslation({0, 0.3f * static_cast<float>(part), 0});
                ship->AttachChild(shape);
            }
            // Ten ships to a row, and the integer division picks the row: ship 23 gets x = 3 * 3 -
            // 13 = -4 and y = 2 * 5 = 10.
            ship->SetTranslation({static_cast<float>(i % 10) * 3 - 13, static_cast<float>(i / 10) * 5, 0});
            root->AttachChild(ship);
            // Plain pointers are enough here, because the ships stay children of root for as long
            // as the fleet lives.
            ships.push_back(ship);
        }
        camera->SetRenderer(&renderer), camera->SetScene(root);
        camera->SetTranslation({0, -20, 8}), camera->LookAt({}, NiPoint3::UNIT_Z);
    }
    void Move(float time)
    {
        // The angle differs on every call, so no frame can reuse the rotations of the one before.
        for (NiNode* ship : ships)
            ship->SetRotation(NiMatrix3::ZRotation(time));
        root->Update(time), camera->Update(time);
    }

    // Root and camera are made by these initialisers, before the constructor's body runs and hangs
    // the ships on them.
    const NiPointer<NiNode> root = new NiNode;
    const NiPointer<NiCamera> camera = new NiCamera;
    std::vector<NiNode*> ships;
};

// 50 ships of 4 shapes under 2 lights.
void DrawFleet(benchmark::State& state)
{
    // Declared before the renderer, because locals are destroyed in reverse order and the window
    // has to outlast the pointer to its renderer.
    std::unique_ptr<Window> window;
    const NiPointer<NiRenderer> renderer = MakeRenderer(window);
    renderer->SetAccumulator(new NiAlphaAccumulator);
    Fleet fleet(*renderer);
    for (int i = 0; i < 2; ++i) {
        const NiPointer<NiDirectionalLight> light = new NiDirectionalLight;
        light->SetRotation(NiMatrix3::ZRotation(static_cast<float>(i)));
        light->AttachAffectedNode(fleet.root);
        fleet.root->AttachChild(light);
    }
    NiRawImageData picture(NiRawImageData::FORMAT_RGB, 256, 256);
    // Counts by the row stride rather than by the width, so that padding at the end of a row is
    // filled too. This relies on the 256 rows lying one after another.
    std::fill_n(picture.GetRow(0), 256 * picture.GetRowStride(), std::uint8_t{200});
    fleet.root->AttachProperty(new NiTextureProperty(NiImage::Create(std::move(picture))));
    float time = 0;
    for (auto _ : state) {
        // Cleared in each round, so the counters reported below are those of the last frame and do
        // not grow with the number of iterations.
        renderer->statistics = {};
        fleet.Move(time += 0.1f);
        fleet.camera->Clear(NiRenderer::CLEAR_ALL);
        fleet.camera->Draw();
        renderer->Present();
        renderer->WaitForPreviousFrame();
    }
    Require(state, renderer->statistics.triangles > 0, "nothing was drawn");
    state.counters["draws"] = renderer->statistics.draws;
    state.counters["triangles"] = renderer->statistics.triangles;
}
// Real time decides here, since the processor time of this thread alone would leave out waiting
// and work done on other threads.
BENCHMARK(DrawFleet)->UseRealTime();

// 3,000 interface quads in one batch that changes every frame.
void DrawInterface(benchmark::State& state)
{
    std::unique_ptr<Window> window;
    const NiPointer<NiRenderer> renderer = MakeRenderer(window);
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    for (int i = 0; i < 3000; ++i) {
        // 60 columns and 50 rows: quad 125 lies in column 5 and row 2, at x = 5 / 60 and y = 0.04.
        // The pitch of 1/60 by 1/50 is larger than a quad, so neighbours do not overlap.
        const float x = static_cast<float>(i % 60) / 60, y = static_cast<float>(i / 60) / 50;
        constexpr float width = 0.012f, height = 0.015f;
        // Four vertices to a quad. The last index is 4 * 2999 + 3 = 11999, which fits into 16
        // bits; beyond 16,384 quads the cast would wrap round.
        const auto corner = [i](int n) { return static_cast<std::uint16_t>(4 * i + n); };
        for (const NiPoint3& p :
             {NiPoint3(x, y + height, 1), {x, y, 1}, {x + width, y, 1}, {x + width, y + height, 1}}) {
            arrays.vertices.push_back(p);
            arrays.colors.push_back({1, 1, 1, 0.8f});
            arrays.textures.push_back({p.x, p.y});
        }
        // Corners 0 to 3 run from (x, y + height) by way of (x, y) round the quad. Both triangles
        // share the diagonal from 1 to 3 and wind the same way, so they face the same side.
        triangles.push_back({{corner(0), corner(1), corner(3)}});
        triangles.push_back({{corner(1), corner(2), corner(3)}});
    }
    const NiPointer<NiTriShape> batch =
        new NiTriShape(new NiTriShapeDynamicData(std::move(arrays), std::move(triangles)));
    batch->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_INVSRCALPHA));
    batch->AttachProperty(
        new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE, NiVertexColorProperty::LIGHTING_E));
    for (auto _ : state) {
        // The arrays themselves stay as they are; this call alone stands for the change of the
        // batch in each frame.
        batch->GetData()->Revise();
        renderer->Clear(NiRenderer::CLEAR_ALL);
        renderer->BeginFrame();
        renderer->BeginScreenSpace();
        renderer->Draw(*batch);
        renderer->EndScreenSpace();
        renderer->EndFrame();
        renderer->Present();
        renderer->WaitForPreviousFrame();
    }
    Require(state, renderer->statistics.triangles > 0, "nothing was drawn");
}
BENCHMARK(DrawInterface)->UseRealTime();

} // namespace
