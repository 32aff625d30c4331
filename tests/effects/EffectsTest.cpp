/*
 * Runs particle emitters, motion blur, overlays, lights, beams and bolts at chosen scene times and
 * compares the resulting particles, vertices, pixels or brightness with expected numbers. The
 * emitter tests share an order of calls: CreateTarget makes the particle shape, AttachEffect hangs
 * it in a scene graph, Start sets the time at which it begins, and updates of the root carry it
 * on. ParticlesOf then reads the result out of the target. Texture tracks, images and events go
 * through global managers, which the plume and light tests empty or process themselves.
 */
#include "effects/EffectClasses.h"
#include "effects/particles/AnimTSParticleController.h"
#include "effects/particles/PointParticleController.h"
#include "effects/passes/MotionBlurPass.h"
#include "effects/scene/BlinkingLight.h"
#include "effects/scene/PulsingLight.h"
#include "effects/scene/RKOverlayController.h"
#include "effects/weapons/DisruptorGraphic.h"
#include "effects/weapons/PhaserGraphic.h"
#include "engine/images/ImageFile.h"
#include "engine/images/NiRawImageData.h"
#include "engine/scene/NiCamera.h"
#include "models/ImageManagerClass.h"
#include "tests/platform/TestFolder.h"
#include "tests/world/WorldProgram.h"

#include <gtest/gtest.h>

namespace {

// The cast is unchecked, so CreateTarget must have run and its target must be a TriShapeParticles.
// The list is returned by reference and is good only while the target lives.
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
        // Integer arithmetic gives 21 frames at rate 15 and 84 at rate 60, and both end 1.4
        // seconds after the start. At rate 15 a spacing of 0.125 seconds is 1.875 frames, so
        // particles that could only be born on a frame would not be evenly spaced.
        for (int frame = 1; frame <= rate * 7 / 5; ++frame)
            root->Update(1 + static_cast<float>(frame) / static_cast<float>(rate));

        ASSERT_EQ(ParticlesOf(*emitter).size(), 6u) << rate;
        float expected = 0.9f;
        for (const auto& particle : ParticlesOf(*emitter)) {
            EXPECT_NEAR(particle.center.y, expected, 1e-4) << rate;
            expected -= 0.125f;
        }
        // A single long step must bring the emitter to its end as well.
        root->Update(3.2f);
        EXPECT_EQ(emitter->GetState(), EffectController::State::FINISHED);
    }
}

TEST(Emitters, FireOnAFlyingShipStartsAtItsPointOfTheHull)
{
    constexpr float speed = 10, step = 1 / 30.0f;
    for (const bool isPointFirst : {false, true}) { // in the order of updates
        const NiPointer<NiNode> ship = new NiNode, point = new NiNode;
        ship->SetVelocity({speed, 0, 0});
        ship->Update(0);
        const NiPointer<PointParticleController> emitter = new PointParticleController(2, 1, 0.12f);
        emitter->SetEmitPositionAndDirection({}, NiPoint3::UNIT_Y);
        emitter->SetEmitFromObject(point);
        emitter->CreateTarget(nullptr);
        // The point is updated before the emitter in one pass and after it in the other. The ship
        // moves 10 / 30, a third of a unit, per frame, so a position left over from the last frame
        // would miss by far more than the 0.001 allowed below.
        if (isPointFirst)
            ship->AttachChild(point);
        emitter->AttachEffect(ship);
        if (!isPointFirst)
            ship->AttachChild(point);
        emitter->Start(1);
        for (int frame = 1; frame <= 25; ++frame) {
            ship->SetTranslation({speed * step * static_cast<float>(frame), 0, 0});
            ship->Update(1 + step * static_cast<float>(frame));
        }
        // Without this an emitter that gave out nothing would pass, as the loop below would have
        // nothing to check.
        EXPECT_GT(ParticlesOf(*emitter).size(), 3u);
        for (const auto& particle : ParticlesOf(*emitter))
            EXPECT_NEAR(particle.center.x, 0, 1e-3) << isPointFirst;
    }
}

TEST(Emitters, APeriodOfZeroEndsAndNothingIsLeftAttachedOrNot)
{
    // Taken before the first node is made and compared after the loop, when the pointers of both
    // passes have let go. A cycle of references between emitter and target would leave the count
    // higher.
    const int before = NiObject::GetLivingCount();
    for (const bool attach : {false, true}) {
        const NiPointer<NiNode> root = new NiNode;
        const NiPointer<PointParticleController> emitter = new PointParticleController(1000, 100, 0);
        emitter->CreateTarget(nullptr);
        emitter->AttachEffect(attach ? root.Get() : nullptr);
        emitter->Start(1);
        // A period of zero asks for endless particles, so emission has to stop at a limit, here
        // 16383. Unattached, the effect is not reached by this update and its list stays empty.
        root->Update(50);
        EXPECT_EQ(ParticlesOf(*emitter).size(), attach ? 16383u : 0u);
    }
    EXPECT_EQ(NiObject::GetLivingCount(), before);
}

// Its left column has this brightness, and the rest is black.
void WriteImage(const char* file, int size, std::uint8_t level)
{
    NiRawImageData image(NiRawImageData::FORMAT_RGBA, size, size);
    for (int y = 0; y < size; ++y) {
        std::fill_n(image.GetRow(y), 4 * size, 0);
        // Four bytes are one RGBA pixel; the rest of the row keeps zero in all four, alpha
        // included.
        std::fill_n(image.GetRow(y), 4, level);
    }
    // On failure ASSERT_TRUE leaves only this function, which must return void for it; the calling
    // test runs on.
    ASSERT_TRUE(WriteTargaFile(file, &image));
}

TEST(Emitters, APlumeFliesAlongItsSourceAndPlaysEveryTrack)
{
    const TestFolder folder;
    WriteImage("Sheet.tga", 4, 255);
    TextureAnimContainer* const sheet = g_kTextureAnimManager.AddContainer("Sheet.tga");
    // Two tracks of one frame share the sheet: the first begins at 0, the second at 0.5. A puff
    // whose lowerLeft.x is above 0 therefore plays the second.
    for (const float left : {0.0f, 0.5f})
        sheet->AddTextureTrack(1)->SetFrame(0, left, 1, left + 0.5f, 0);

    const NiPointer<NiNode> root = new NiNode, source = new NiNode;
    // This quarter turn about z points the plume along +y; without it the puffs would not gain the
    // height tested below.
    source->SetRotation({NiPoint3::UNIT_Y, -NiPoint3::UNIT_X, NiPoint3::UNIT_Z});
    source->Update(0);
    const NiPointer<ExplosionPlumeController> plume = new ExplosionPlumeController;
    plume->SetEffectLifeTime(3);
    plume->SetEmitFrequency(0.02f);
    plume->SetEmitFromObject(source);
    plume->SetUpRandomVelocity(0, 10, 0);
    plume->CreateTarget("Sheet.tga");
    plume->AttachEffect(root);
    plume->Start(1);
    root->Update(1.5f);

    const auto& puffs = ParticlesOf(*plume);
    EXPECT_GT(puffs.back().center.y, 1.9f); // 5, unless it has swerved
    const auto onLastTrack = std::ranges::count_if(puffs, [](const auto& puff) { return puff.frame.lowerLeft.x > 0; });
    EXPECT_GT(onLastTrack, 0);
    EXPECT_LT(onLastTrack, std::ssize(puffs));
    g_kTextureAnimManager.DeleteAll();
    g_kImageManager.FreeAll();
}

TEST(MotionBlur, BeginsAbove12AndFollowsDamage)
{
    // The same triangle is repeated, so the count can change while the vertices stay. Normals 0
    // and 2 point along -x and +x, with and against the flight.
    const auto makeMesh = [](std::size_t triangles) {
        return new NiTriShapeData({.vertices = {{0, 0, 0}, {0, 1, 0}, {0, 0, 1}},
                                   .normals = {-NiPoint3::UNIT_X, {-0.96f, 0.28f, 0}, NiPoint3::UNIT_X}},
                                  std::vector<NiTriangle>(triangles, {{0, 1, 2}}));
    };
    const NiPointer<NiNode> root = new NiNode;
    const NiPointer<NiTriShape> hull = new NiTriShape(makeMesh(1));
    const NiPointer<MotionBlurPass> blur = new MotionBlurPass(hull);
    root->AttachChild(hull), root->AttachChild(blur);
    // Exactly 12 is not enough for a blur, 20 is. The faster speed comes last because the checks
    // below rely on it.
    for (const float speed : {12.0f, 20.0f}) {
        root->SetVelocity({-speed, 0, 0});
        root->Update(0);
        ASSERT_EQ(blur->Prepare(), speed > 12);
    }
    const auto getSmear = [&blur]() -> NiTriShapeData& { return *blur->GetEntries()[0].copy->GetData(); };
    // The vertex that faces forward stays in place, and the one that faces back is drawn out
    // against the motion.
    EXPECT_EQ(getSmear().GetVertices()[0].x, 0);
    EXPECT_NEAR(getSmear().GetVertices()[2].x, 0.98f, 0.1f);

    // Prepare has to notice the new mesh and renew its copy. getSmear looks that copy up anew at
    // each call, so it may have been replaced.
    hull->SetData(makeMesh(50));
    ASSERT_TRUE(blur->Prepare());
    EXPECT_EQ(getSmear().GetActiveTriangleCount(), 50);
}

TEST(Overlays, ChangeAPrivateCopyAndRefuseImagesOfAnotherSize)
{
    const TestFolder folder;
    WriteImage("Face.tga", 4, 10), WriteImage("Smile.tga", 4, 200), WriteImage("Large.tga", 8, 200);
    const NiPointer<NiImage> shared = NiImage::Create("Face.tga");
    const NiPointer<RKOverlayController> face = new RKOverlayController;
    // Refused while the controller has no base picture to compare sizes with; the same call
    // succeeds after GetPixelData.
    EXPECT_FALSE(face->AddImage("Smile", "Smile.tga"));
    const NiImage* const shown = face->GetPixelData(shared, nullptr);
    EXPECT_TRUE(face->AddImage("Smile", "Smile.tga"));
    // 8 by 8 does not fit the 4 by 4 base. The refusal must also leave the earlier image under
    // this name, whose pixels SetImage then has to show.
    EXPECT_FALSE(face->AddImage("Smile", "Large.tga"));

    face->SetImage("Smile");
    EXPECT_TRUE(std::ranges::equal(shown->GetPixels(), NiImage::Create("Smile.tga")->GetPixels()));
    EXPECT_EQ(shared->GetPixels()[0], 10);
    face->Apply();
    EXPECT_TRUE(std::ranges::equal(shown->GetPixels(), shared->GetPixels()));
}

TEST(RunningLights, FadeInAndOutInEachCycle)
{
    // With period and duration 1 the light is half faded in at 0.05, full at 0.5 and half faded
    // out at 0.95. At 1.05 it equals 0.05 again, as the next cycle has begun.
    const struct {
        float period, duration, time, alpha;
    } cases[] = {{1, 1, 0.05f, 0.5f}, {1, 1, 0.5f, 1},   {1, 1, 0.95f, 0.5f},  {1, 1, 1.05f, 0.5f},
                 {1, 2, 1, 1},        {2, 1, 0.125f, 1}, {2, 1, 0.2625f, 0.5f}};
    for (const auto& [period, duration, time, alpha] : cases) {
        const NiPointer<NiBillboardNode> light = CreateBlinkingLight({}, NiColor::WHITE, 1, period, duration, nullptr);
        light->Update(time);
        EXPECT_NEAR(light->GetChildAt(0)->GetProperty<NiMaterialProperty>()->alpha, alpha, 0.001f) << time;
    }
}

class PulsingLights : public WorldProgram {
protected:
    PulsingLights() : WorldProgram(EffectClasses()) {}
};

TEST_F(PulsingLights, OnlyThePairOfTheMomentLightsTheSet)
{
    const NiPointer<NiLight> lamps[] = {new NiPointLight, new NiPointLight, new NiPointLight};
    lamps[2]->SetDimmer(2);
    const auto set = std::make_unique<SetClass>();
    PulsingLight* const row = PulsingLight::Create(lamps, 1, "Row");
    set->AddObjectToSet(row, "Row");
    row->IlluminateEntireSet();
    const auto getBrightness = [&] {
        std::vector<float> levels;
        // A lamp that does not light the root of the set counts as 0, whatever its dimmer holds.
        for (const NiLight* lamp : lamps)
            levels.push_back(std::ranges::count(lamp->GetAffectedNodes(), set->GetSceneRoot()) ? lamp->GetDimmer() : 0);
        return levels;
    };
    // Time 1.25 is a quarter of the way from lamp 1 to lamp 2: lamp 1 keeps 0.75 of its 1, and
    // lamp 2 has 0.25 of its 2, or 0.5. At 2.5 the row wraps from lamp 2 to lamp 0, with half of
    // each. These values are exact in binary, so plain equality works.
    row->Update(1.25f);
    EXPECT_EQ(getBrightness(), (std::vector{0.0f, 0.75f, 0.5f}));
    row->Update(2.5f);
    EXPECT_EQ(getBrightness(), (std::vector{0.5f, 0.0f, 1.0f}));
    set->DeleteObjectFromSet("Row");
    // The lamps are checked only once pending events have run. The test's own pointers keep them
    // alive after the row is gone.
    g_kEventManager.ProcessEvents();
    EXPECT_EQ(getBrightness(), (std::vector{0.0f, 0.0f, 0.0f}));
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
    // The fit must come out alike for both near distances.
    for (const float nearPlane : {0.1f, 20.0f}) {
        const NiPointer<NiCamera> camera = new NiCamera; // at the origin, looking along +x
        camera->SetFrustum({.m_fNear = nearPlane});
        camera->Update(0);
        const NiTransform fitted = beam->FitToCamera(*camera);
        // Local y runs along the beam, so 50 is the target end, which has to stay put. The point
        // at 6 would lie at y = -0.1 on the unfitted beam; the fit lowers it to about -1.13.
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
    // One vertex and two rings of 12 come first, so this ring starts at index 25, and index 31 is
    // half way round from there. The 12 must match the count given to the constructor.
    constexpr std::size_t widestRing = 1 + 2 * 12;
    EXPECT_GT(bolt->GetData()->GetColors()[widestRing + 6].a, 0.5f);
    EXPECT_EQ(bolt->GetData()->GetColors()[widestRing].a, 0);
}

} // namespace
