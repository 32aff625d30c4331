#include "engine/NiNode.h"
#include "engine/NiPick.h"
#include "engine/NiStream.h"
#include "engine/NiTriShape.h"
#include "platform/File.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace {

// A ball of 2 * SIDE * SIDE triangles.
constexpr int SIDE = 24;
NiTriShapeData* MakeBall()
{
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    for (int row = 0; row <= SIDE; ++row)
        for (int column = 0; column <= SIDE; ++column) {
            const float up = static_cast<float>(row) / SIDE * 3.1416f, round = static_cast<float>(column) / SIDE * 6.2832f;
            const NiPoint3 p(std::sin(up) * std::cos(round), std::sin(up) * std::sin(round), std::cos(up));
            arrays.vertices.push_back(p), arrays.normals.push_back(p);
            arrays.textures.push_back({round, up});
            if (row == SIDE || column == SIDE)
                continue;
            const auto corner = [&](int step) { return static_cast<std::uint16_t>(row * (SIDE + 1) + column + step); };
            triangles.push_back({{corner(0), corner(SIDE + 1), corner(1)}});
            triangles.push_back({{corner(1), corner(SIDE + 1), corner(SIDE + 2)}});
        }
    return new NiTriShapeData(std::move(arrays), std::move(triangles));
}

// Nodes in a row along x, each with a ball of its own.
NiPointer<NiNode> MakeBalls(int count)
{
    const NiPointer<NiNode> root = new NiNode;
    for (int i = 0; i < count; ++i) {
        auto* const node = new NiNode;
        node->SetTranslation({static_cast<float>(i) * 3, 0, 0});
        node->AttachChild(new NiTriShape(MakeBall()));
        root->AttachChild(node);
    }
    root->Update(0);
    return root;
}

void LoadModelOf100Shapes(benchmark::State& state)
{
    const std::string name = (std::filesystem::temp_directory_path() / "speed.nif").string();
    NiStream stream;
    stream.AddObject(MakeBalls(100));
    stream.Save(name);
    for (auto _ : state)
        if (!stream.Load(name))
            state.SkipWithError(stream.GetError().c_str());
    state.SetBytesProcessed(state.iterations() * static_cast<std::int64_t>(std::filesystem::file_size(name)));
    DeleteFile(name);
}
BENCHMARK(LoadModelOf100Shapes)->Unit(benchmark::kMillisecond);

// One shape of 1152 triangles hit, 199 passed by.
void PickOneOf200Shapes(benchmark::State& state)
{
    const NiPointer<NiNode> root = MakeBalls(200);
    for (auto _ : state) {
        NiPick pick(root);
        pick.pickType = NiPick::PICK_FIRST;
        benchmark::DoNotOptimize(pick.PickObjects({300.1f, 0.2f, 9}, {0, 0, -1}));
    }
}
BENCHMARK(PickOneOf200Shapes)->Unit(benchmark::kMicrosecond);

} // namespace
