/*
 * Measures the processor's share of three effects: copying a hull for motion blur, stepping and
 * building smoke particles, and fitting a phaser beam to the camera. No renderer is involved. Each
 * benchmark prepares its objects first, repeats one call or step, and then checks the result, so
 * that a shortcut which does no work cannot pass as a fast time.
 */
#include "bench/Ball.h"
#include "bench/Require.h"
#include "effects/particles/PointParticleController.h"
#include "effects/passes/MotionBlurPass.h"
#include "effects/weapons/PhaserGraphic.h"
#include "engine/scene/NiCamera.h"

namespace {

void EffectsBlurCopy14000Triangles(benchmark::State& state)
{
    const NiPointer<NiNode> root = new NiNode;
    auto* const hull = new NiTriShape(MakeBall(84));
    auto* const blur = new MotionBlurPass(hull);
    root->AttachChild(hull), root->AttachChild(blur);
    root->SetVelocity({0, 75, 0}); // fast enough for a smear
    // Prepare comes after one update, and the scene then stays still, so each round does the same
    // work.
    root->Update(0);
    for (auto _ : state)
        blur->Prepare();
    const int kept = blur->GetEntries()[0].copy->GetData()->GetActiveTriangleCount();
    Require(state, kept > 6500 && kept < 7500, "the smear should have half of the triangles");
}
BENCHMARK(EffectsBlurCopy14000Triangles)->Unit(benchmark::kMicrosecond);

// 500 puffs that change colour, alpha and size, and are replaced as they die.
struct SmokeTrail {
    SmokeTrail() { Restart(); }
    void Restart()
    {
        // A new root and a new emitter drop the old puffs altogether, so the trail begins again
        // from nothing.
        root = new NiNode;
        emitter = new PointParticleController(1000, 1, 0.002f, 1, 360);
        emitter->AddColorKey(0, 1, 0.8f, 0.6f), emitter->AddColorKey(0.4f, 0.6f, 0.6f, 0.6f);
        emitter->AddAlphaKey(0, 0.3f), emitter->AddAlphaKey(1, 0);
        emitter->AddSizeKey(0, 0.07f), emitter->AddSizeKey(1, 0.33f);
        emitter->CreateTarget(nullptr);
        emitter->AttachEffect(root);
        emitter->Start(time = 1);
        // Runs (3 - 1) * 64 = 128 steps ahead, so that measuring starts with a full trail in which
        // puffs already die and are replaced.
        while (time < 3)
            Step();
    }
    // A step of 1/64 is exact in binary, so adding it up brings no rounding error over the range
    // used here.
    void Step() { root->Update(time += 1.0f / 64); }
    // The cast is not checked: it holds only while the emitter's target is a TriShapeParticles.
    TriShapeParticles& GetShape() const { return static_cast<TriShapeParticles&>(*emitter->GetTargetCast()); }

    NiPointer<NiNode> root;
    NiPointer<PointParticleController> emitter;
    float time = 0;
};

void EffectsStep500Particles(benchmark::State& state)
{
    SmokeTrail smoke;
    for (auto _ : state) {
        smoke.Step();
        // From 3 to 900 there are about 57,400 steps, so the 128 steps of a restart hardly weigh
        // in the mean.
        if (smoke.time > 900)
            smoke.Restart();
    }
    Require(state, smoke.GetShape().GetParticles().size() > 490, "too few particles live");
}
BENCHMARK(EffectsStep500Particles)->Unit(benchmark::kMicrosecond);

void EffectsQuadsOf500Particles(benchmark::State& state)
{
    // The smoke does not move on in the loop, so the same particles are turned into quads each
    // time.
    const SmokeTrail smoke;
    const NiPointer<NiCamera> camera = new NiCamera;
    for (auto _ : state)
        smoke.GetShape().UpdateQuads(*camera);
    // Two triangles to a quad: 980 of them match the 490 particles asked for above.
    Require(state, smoke.GetShape().GetData()->GetActiveTriangleCount() > 980, "too few quads were built");
}
BENCHMARK(EffectsQuadsOf500Particles)->Unit(benchmark::kMicrosecond);

// It passes the camera, so it is bent as well.
void EffectsBeamFittedToCamera(benchmark::State& state)
{
    BeamLook look;
    look.mainRadius = 0.05f;
    const NiPointer<PhaserBeamShape> beam = new PhaserBeamShape(look);
    // The beam starts at x = -5 and runs 50 along x, to 45, so it passes the camera at the origin
    // only 0.1 to the side.
    beam->SetTranslation({-5, -0.1f, 0});
    beam->SetDirectionAndLength(NiPoint3::UNIT_X, 50, true);
    beam->Update(0);
    const NiPointer<NiCamera> camera = new NiCamera;
    camera->Update(0);
    NiTransform fitted;
    for (auto _ : state)
        benchmark::DoNotOptimize(fitted = beam->FitToCamera(*camera));
    // The beam itself lies at y = -0.1, so a fitted y below -1 shows that the fitting has moved
    // it.
    Require(state, fitted.translation.y < -1 && beam->GetData()->GetVertices().back().y == 50, "the beam is not bent");
}
BENCHMARK(EffectsBeamFittedToCamera);

} // namespace
