#include "engine/NiCamera.h"
#include "engine/NiNode.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace {

// 5,000 nodes: 50 ships of 100, three deep, with something to see at every leaf.
struct BusyScene {
    BusyScene()
    {
        for (int i = 0; i < 50; ++i) {
            const NiPointer<NiNode> ship = new NiNode;
            for (int j = 0; j < 9; ++j) {
                const NiPointer<NiNode> part = new NiNode;
                for (int k = 0; k < 10; ++k) {
                    const NiPointer<NiNode> leaf = new NiNode;
                    leaf->SetFixedBound({{}, 1});
                    leaf->SetTranslation({static_cast<float>(k), 0, 0});
                    part->AttachChild(leaf);
                }
                part->SetTranslation({0, static_cast<float>(j), 0});
                ship->AttachChild(part);
            }
            root->AttachChild(ship);
            ships.push_back(ship);
        }
    }

    const NiPointer<NiNode> root = new NiNode;
    std::vector<NiNode*> ships;
};

void UpdateMovingNodes(benchmark::State& state)
{
    BusyScene scene;
    float time = 0;
    for (auto _ : state) {
        time += 1;
        for (NiNode* ship : scene.ships)
            ship->SetTranslation({time, 0, 0});
        scene.root->Update(time);
        benchmark::DoNotOptimize(scene.root->GetWorldBound());
    }
}
BENCHMARK(UpdateMovingNodes)->Unit(benchmark::kMicrosecond);

void UpdateNodesAtRest(benchmark::State& state)
{
    BusyScene scene;
    float time = 0;
    for (auto _ : state)
        scene.root->Update(time += 1);
}
BENCHMARK(UpdateNodesAtRest);

} // namespace
