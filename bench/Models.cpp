/*
 * Times the work on models: loading a file, picking with a ray, cloning and copying through the
 * model manager, and animating a figure of bones. The scenes are built in code, and the ones to be
 * loaded are saved to the temporary directory first. Hull and Figure set up what their benchmarks
 * need and take it down again in their destructors, Figure also in the global animation manager.
 * Setup stays outside the timed loops.
 */
#include "bench/Ball.h"

#include "engine/animation/NiKeyframeController.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiNode.h"
#include "engine/scene/NiPick.h"
#include "models/RKModelManager.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "platform/Format.h"
#include "platform/files/File.h"

#include "bench/Require.h"

#include <chrono>
#include <filesystem>

namespace {

// Nodes in a row along x, each with a ball of its own.
NiPointer<NiNode> MakeBalls(int count)
{
    const NiPointer<NiNode> root = new NiNode;
    for (int i = 0; i < count; ++i) {
        auto* const node = new NiNode;
        // Ball i stands at x = 3 * i. PickOneOf200Shapes relies on this spacing when it aims at
        // one of them.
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
        Require(state, stream.Load(name), "the model cannot be read");
    // The size is asked from the file itself, so this must stay ahead of its deletion.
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
        // The ray starts at z = 9 and goes straight down at x = 300.1, so it meets the ball of
        // node 100, whose center is at x = 300. The small offsets keep it off the exact center.
        Require(state, pick.PickObjects({300.1f, 0.2f, 9}, {0, 0, -1}), "the ray misses");
    }
}
BENCHMARK(PickOneOf200Shapes)->Unit(benchmark::kMicrosecond);

// -- The model manager: a hull of 14,112 triangles with its texture's name and material -------------------------------

class Hull {
public:
    Hull() : file((std::filesystem::temp_directory_path() / "speed-hull.nif").string())
    {
        const NiPointer<NiNode> root = new NiNode;
        // 84 * 84 * 2 gives the 14,112 triangles.
        auto* const shape = new NiTriShape(MakeBall(84));
        shape->AttachProperty(new NiTextureProperty(new NiImage("hull.tga")));
        shape->AttachProperty(new NiTextureModeProperty);
        shape->AttachProperty(new NiMaterialProperty);
        root->AttachChild(shape);
        NiStream stream;
        stream.AddObject(root);
        stream.Save(file);
    }
    ~Hull()
    {
        // The models are released before their file is deleted.
        models.FreeAllModels();
        DeleteFile(file);
    }

    const std::string file;
    // A manager of its own for each Hull, so a benchmark never finds the model already loaded by
    // another.
    RKModelManager models;
};

void CloneHull(benchmark::State& state)
{
    Hull hull;
    // Loaded before the loop, so that only the cloning is timed and not the reading of the file.
    hull.models.LoadModel(hull.file.c_str());
    for (auto _ : state)
        Require(state, hull.models.CloneModel(hull.file.c_str()) != nullptr, "no clone");
}
BENCHMARK(CloneHull)->Unit(benchmark::kMicrosecond);

void CopyHull(benchmark::State& state)
{
    Hull hull;
    hull.models.LoadModel(hull.file.c_str());
    // Same setup as CloneHull, but through CopyModel, so the two figures show what a copy costs
    // beyond a clone. The goals allow it 50 times as much.
    for (auto _ : state)
        Require(state, hull.models.CopyModel(hull.file.c_str()) != nullptr, "no copy");
}
BENCHMARK(CopyHull)->Unit(benchmark::kMicrosecond);

// The longest of all steps counts: a frame must not stumble over it.
void LongestStepOfLoadingHull(benchmark::State& state)
{
    Hull hull;
    for (auto _ : state) {
        hull.models.LoadModelIncremental(hull.file.c_str());
        double longest = 0;
        // Runs until DoIncrementalLoad reports that nothing is left, and the last call is measured
        // too. Steps of 0.1, 0.4 and 0.2 ms make this round count as 0.4 ms.
        for (bool more = true; more;) {
            const auto before = std::chrono::steady_clock::now();
            more = hull.models.DoIncrementalLoad();
            longest =
                std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - before).count());
        }
        // Replaces the measured time of the round, which takes effect only because the benchmark
        // is registered with UseManualTime.
        state.SetIterationTime(longest);
        Require(state, hull.models.IsModelLoaded(hull.file.c_str()), "the model was not loaded");
        // Without this the next round would find the model loaded and have no steps to measure.
        hull.models.FreeAllModels();
    }
}
BENCHMARK(LongestStepOfLoadingHull)->UseManualTime()->Unit(benchmark::kMicrosecond);

// -- A figure of 20 bones ---------------------------------------------------------------------------------------------

NiPointer<NiNode> MakeBones(bool withKeys)
{
    NiPointer<NiNode> top = new NiNode;
    NiNode* parent = top;
    for (int i = 0; i < 20; ++i) {
        auto* const bone = new NiNode;
        bone->SetName(Format("Bip01 Bone %d", i));
        auto* const controller = new NiKeyframeController;
        controller->SetTarget(bone);
        if (withKeys) {
            const NiPointer<NiKeyframeData> keys = new NiKeyframeData;
            // Keys lie a tenth of a second apart, from 0 to 2.9, and turn the bone a little
            // further about z each time.
            for (int k = 0; k < 30; ++k)
                keys->rotations.push_back({static_cast<float>(k) / 10,
                                           NiQuaternion::FromAngleAxis(static_cast<float>(k) / 30, NiPoint3::UNIT_Z)});
            controller->SetData(keys);
        }
        parent->AttachChild(bone);
        // After every fifth bone the chain starts again at the top, which gives four chains of
        // five: bone 4 ends the first, and bone 5 hangs from the top node.
        parent = i % 5 == 4 ? top.Get() : bone;
    }
    return top;
}

class Figure {
public:
    Figure()
    {
        node->AttachChild(MakeBones(false));
        // The figure and its animation come from the same function, so their bones agree in name
        // and order. The animation must be mapped before the next line asks for it by name.
        g_kAnimationManager.MapDefaultAnimation(MakeBones(true), "Stand");
        node->SetExclusiveAnimation("Stand", 0, true, {});
    }
    ~Figure() { g_kAnimationManager.ClearAnimations(); }

    const NiPointer<RKAnimNode> node = new RKAnimNode;
};

void BlenderInsideSegment(benchmark::State& state)
{
    Figure figure;
    figure.node->Update(1);
    auto* const blender = figure.node->FindController<RKAnimBlender>();
    int step = 0;
    for (auto _ : state)
        blender->Update(1.5f + static_cast<float>(++step % 64) / 64);
    Require(state, blender->IsPlaying(), "the animation has ended");
}
BENCHMARK(BlenderInsideSegment);

void StartBlend(benchmark::State& state)
{
    Figure figure;
    // Starts the same animation over the running one each round. The figure is not updated in
    // between, so the cost of playing is left out.
    for (auto _ : state)
        figure.node->SetExclusiveAnimation("Stand", 0, true, {});
    Require(state, figure.node->IsAnimate(), "no animation runs");
}
BENCHMARK(StartBlend)->Unit(benchmark::kMicrosecond);

} // namespace
