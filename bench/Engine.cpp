/*
 * Measures the scene graph's work for each frame without the drawing: updating a tree at rest,
 * updating one whose ships move, and the latter with culling and sorting added. The three share
 * one kind of fleet, and the last passes it through a camera to an accumulator that only collects
 * and sorts the shapes. A check after each loop shows that positions were really computed or
 * shapes really queued.
 */
#include "engine/meshes/NiTriShape.h"
#include "engine/renderer/NiAccumulator.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiNode.h"
#include "platform/Window.h"

#include "bench/Require.h"

#include <algorithm>
#include <cstdlib>

namespace {

// Takes every shape and sorts them, so that all is done but the drawing.
class Queue : public NiAccumulator {
public:
    void StartAccumulating(NiRenderer& renderer_, NiCamera& camera_) override
    {
        NiAccumulator::StartAccumulating(renderer_, camera_);
        // Clearing keeps the vector's memory, so after the first frames the queue hardly allocates
        // any more.
        shapes.clear();
    }
    bool RegisterObject(NiGeometry& shape, float depth) override
    {
        shapes.push_back({depth, &shape});
        return true;
    }
    void FinishAccumulating() override
    {
        // Pairs compare by depth first, so the smallest depth leads; the address only settles
        // ties.
        std::sort(shapes.begin(), shapes.end());
        NiAccumulator::FinishAccumulating();
    }

    // The list stays until the next StartAccumulating, so the benchmark can still count it after
    // its last Draw. The pointers do not own the shapes, which belong to the scene.
    std::vector<std::pair<float, NiGeometry*>> shapes;
};

// 5,000 nodes: 50 ships of nine parts with ten shapes each. The camera sees about half of them.
class Fleet {
public:
    Fleet()
    {
        // A single triangle is shared by all 4,500 shapes. With 450 parts and 50 ships that makes
        // the 5,000 nodes, the scene's own root not counted.
        const NiPointer<NiTriShapeData> data =
            new NiTriShapeData({.vertices = {{0, 0, 0}, {0, 1, 0}, {0, 0, 1}}}, {{{0, 1, 2}}});
        for (int i = 0; i < 50; ++i) {
            const NiPointer<NiNode> ship = new NiNode;
            ship->AttachProperty(new NiMaterialProperty);
            for (int j = 0; j < 9; ++j) {
                const NiPointer<NiNode> part = new NiNode;
                part->SetTranslation({static_cast<float>(j), 0, 0});
                for (int k = 0; k < 10; ++k) {
                    const NiPointer<NiTriShape> shape = new NiTriShape(data);
                    shape->SetTranslation({0, static_cast<float>(k), 0});
                    part->AttachChild(shape);
                }
                ship->AttachChild(part);
            }
            scene->AttachChild(ship);
        }
        scene->UpdateProperties();
        Move(0);
    }

    void Move(float time)
    {
        // The step of 0.001 is large enough to change the float near 100, yet a thousand calls
        // shift a ship by only one unit, so the view stays much the same. Ship 23 stands at y = 3
        // * 30 - 150 = -60 and z = 60.
        for (int i = 0; i < 50; ++i)
            scene->GetChildAt(i)->SetTranslation(
                {100 + time * 0.001f, static_cast<float>(i % 10) * 30 - 150, static_cast<float>(i / 10) * 30});
    }

    bool IsUpToDate() const
    {
        // World and local position may be compared exactly because the scene's root is not moved
        // or turned. The first ship stands for the others.
        const NiAVObject* ship = scene->GetChildAt(0);
        return ship->GetWorld().translation == ship->GetTranslation();
    }

    const NiPointer<NiNode> scene = new NiNode;
};

void UpdateNodesAtRest(benchmark::State& state)
{
    Fleet fleet;
    float time = 0;
    // Only the time advances here. The positions set by the constructor are taken up in the first
    // round, and later rounds find nothing moved.
    for (auto _ : state)
        fleet.scene->Update(time += 1);
    Require(state, fleet.IsUpToDate(), "the nodes were not updated");
}
BENCHMARK(UpdateNodesAtRest);

void UpdateMovingNodes(benchmark::State& state)
{
    Fleet fleet;
    float time = 0;
    for (auto _ : state) {
        fleet.Move(time += 1);
        fleet.scene->Update(time);
    }
    Require(state, fleet.IsUpToDate(), "the nodes were not updated");
}
BENCHMARK(UpdateMovingNodes)->Unit(benchmark::kMicrosecond);

void UpdateCullAndQueueMovingNodes(benchmark::State& state)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    std::string error;
    // A small window will do, because the queue takes the shapes and nothing is rasterised from
    // it.
    const std::unique_ptr<Window> window = Window::Open("Speed", 64, 64, false, error);
    const NiPointer<NiRenderer> renderer = window ? NiRenderer::Create(false, 64, 64) : nullptr;
    if (!renderer) {
        state.SkipWithError("no picture to draw in");
        return;
    }
    Fleet fleet;
    const NiPointer<Queue> queue = new Queue;
    const NiPointer<NiCamera> camera = new NiCamera;
    renderer->SetAccumulator(queue);
    camera->SetRenderer(renderer);
    camera->SetScene(fleet.scene);
    float time = 0;
    for (auto _ : state) {
        // The order matters: world positions follow from the move, and Draw must find both scene
        // and camera up to date to cull rightly.
        fleet.Move(time += 1);
        fleet.scene->Update(time);
        camera->Update(time);
        camera->Draw();
    }
    Require(state, !queue->shapes.empty(), "nothing was queued");
    // The number from the last frame, since the queue is emptied at the start of each.
    state.counters["queued"] = static_cast<double>(queue->shapes.size());
}
BENCHMARK(UpdateCullAndQueueMovingNodes)->Unit(benchmark::kMicrosecond);

} // namespace
