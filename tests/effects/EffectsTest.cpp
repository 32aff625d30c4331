#include "effects/particles/PointParticleController.h"
#include "effects/weapons/DisruptorGraphic.h"
#include "effects/weapons/PhaserGraphic.h"
#include "engine/scene/NiCamera.h"

#include <gtest/gtest.h>

namespace {

std::vector<TriShapeParticles::Particle>& ParticlesOf(const EffectController& emitter)
{
    return static_cast<TriShapeParticles*>(emitter.GetTargetCast())->GetParticles();
}

TEST(Emitters, SpacingAndDirectionDoNotDependOnTheFrameRate)
{
    for (const int rate : {15, 60}) {
        const NiPointer<NiNode> root = new NiNode;
        const NiPointer<PointParticleController> emitter = new PointParticleController(2, 1, 0.125f);
        emitter->SetEmitPositionAndDirection({}, NiPoint3::UNIT_Y);
        emitter->CreateTarget(nullptr);
        emitter->AttachEffect(root);
        emitter->Start(1);
        for (int frame = 1; frame <= rate * 7 / 5; ++frame)
            root->Update(1 + static_cast<float>(frame) / static_cast<float>(rate));

        ASSERT_EQ(ParticlesOf(*emitter).size(), 6u) << rate;
        float expected = 0.9f;
        for (const auto& particle : ParticlesOf(*emitter)) {
            EXPECT_NEAR(particle.center.y, expected, 1e-4) << rate;
            expected -= 0.125f;
        }
        root->Update(3.2f);
        EXPECT_EQ(emitter->GetState(), EffectController::State::FINISHED);
    }
}

TEST(Emitters, APeriodOfZeroEndsAndNothingIsLeftAttachedOrNot)
{
    const int before = NiObject::GetLivingCount();
    for (const bool attach : {false, true}) {
        const NiPointer<NiNode> root = new NiNode;
        const NiPointer<PointParticleController> emitter = new PointParticleController(1000, 100, 0);
        emitter->CreateTarget(nullptr);
        emitter->AttachEffect(attach ? root.Get() : nullptr);
        emitter->Start(1);
        root->Update(50);
        EXPECT_EQ(ParticlesOf(*emitter).size(), attach ? 16383u : 0u);
    }
    EXPECT_EQ(NiObject::GetLivingCount(), before);
}

TEST(Beams, OneThatPassesTheCameraKeepsItsTargetAndLeavesAtTheEdgeInEveryDepthPass)
{
    const NiPointer<PhaserBeamShape> beam = new PhaserBeamShape({.outerShellColor = {},
                                                                 .innerShellColor = {},
                                                                 .outerCoreColor = {},
                                                                 .innerCoreColor = {},
                                                                 .mainRadius = 0.05f});
    beam->SetTranslation({-5, -0.1f, 0});
    beam->SetDirectionAndLength(NiPoint3::UNIT_X, 50, true);
    beam->Update(0);
    for (const float nearPlane : {0.1f, 20.0f}) {
        const NiPointer<NiCamera> camera = new NiCamera; // at the origin, looking along +x
        camera->SetFrustum({.m_fNear = nearPlane});
        camera->Update(0);
        const NiTransform fitted = beam->FitToCamera(*camera);
        EXPECT_LT((fitted.Apply({0, 50, 0}) - NiPoint3(45, -0.1f, 0)).Length(), 1e-3);
        EXPECT_NEAR(fitted.Apply({0, 6, 0}).y, -1.13f, 0.02f);
        EXPECT_GT(fitted.ApplyInverse({}).z, 0.9f); // the half-tube faces the eye
    }
}

TEST(Bolts, AreOpaqueWhereTheyFaceTheViewerAndClearBehind)
{
    const NiPointer<DisruptorGraphic> bolt = new DisruptorGraphic({}, {}, 12, 0.8f, 0.11f, 0.5f, 0.8f);
    const NiPointer<NiCamera> camera = new NiCamera;
    bolt->UpdateVertexAlpha(*camera);
    constexpr std::size_t widestRing = 1 + 2 * 12;
    EXPECT_GT(bolt->GetData()->GetColors()[widestRing + 6].a, 0.5f);
    EXPECT_EQ(bolt->GetData()->GetColors()[widestRing].a, 0);
}

} // namespace
