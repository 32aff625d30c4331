/*
 * Builds small scene trees in memory, plays animations on them through an RKAnimNode and checks
 * where the parts stand, how the root travels and when the end callbacks run. The fixture
 * registers two animations from memory and one by way of a saved file with the global manager, and
 * its destructor clears them again. Tests start an animation at an explicit time, then mostly move
 * gameClock and the figure together through RunTo. Callbacks leave their argument in the shared
 * list calls, which the tests compare with what they expect.
 */
#include "engine/objects/NiStream.h"
#include "framework/GameClock.h"
#include "framework/streams/RKBufferStream.h"
#include "models/animation/RKAnimNode.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

#include <map>

namespace {

using End = AnimatedNode::End;
using Keys = std::map<std::string, std::vector<NiPosKey>>; // the places of some parts

// Scene > Bip01 > Arm, Leg: each moved by a controller of its own.
NiPointer<NiNode> MakeTree(const Keys& keys, const std::vector<std::string>& parts)
{
    // With no keys at all each part gets a controller without data, as the figure itself needs;
    // otherwise only the parts named in keys get one, so that Wave drives the arm and nothing
    // else.
    const auto make = [&](const std::string& name) {
        const NiPointer<NiNode> part = new NiNode;
        part->SetName(name);
        const auto found = keys.find(name);
        if (keys.empty() || found != keys.end()) {
            auto* const controller = new NiKeyframeController;
            controller->SetTarget(part);
            if (found != keys.end()) {
                controller->SetData(new NiKeyframeData);
                controller->GetData()->positions = found->second;
                // Handed over again because the first call saw the data while it had no positions
                // yet.
                controller->SetData(controller->GetData());
            }
        }
        return part;
    };
    const NiPointer<NiNode> scene = new NiNode, root = make("Bip01");
    scene->AttachChild(root);
    for (const std::string& part : parts)
        root->AttachChild(make(part));
    return scene;
}

class AnimationTest : public testing::Test {
protected:
    AnimationTest()
    {
        // The list is static and the clock global, so both still hold what an earlier test left
        // there.
        calls.clear();
        gameClock = {};
        figure->AttachChild(MakeTree({}, {"Arm", "Leg"}));
        figure->SetRootNode("Bip01");
        // The same place in all three coordinates makes it one number to look at.
        Map("Stand", {{"Arm", {{0, At(0)}, {3, At(0)}}}, {"Leg", {{0, At(0)}, {3, At(0)}}}});
        Map("Wave", {{"Arm", {{0, At(0)}, {1, At(100)}, {2, At(0)}}}});
        // The root covers 60 in 2 seconds, which is 30 a second, while the limbs swing out and
        // back around second 1.
        Save("_Walk.NIF", {{"Bip01", {{0, At(0)}, {2, At(60)}}},
                           {"Arm", {{0, At(0)}, {1, At(-10)}, {2, At(0)}}},
                           {"Leg", {{0, At(0)}, {1, At(20)}, {2, At(0)}}}});
        EXPECT_TRUE(g_kAnimationManager.LoadAnimation("_Walk.NIF", "Walk"));
    }
    ~AnimationTest() override { g_kAnimationManager.ClearAnimations(); }

    static NiPoint3 At(float x) { return {x, x, x}; }
    static void Map(const char* name, const Keys& keys)
    {
        g_kAnimationManager.MapDefaultAnimation(MakeTree(keys, {"Arm", "Leg"}), name);
    }
    // ASSERT_TRUE needs a function that returns void, so it cannot stand in the constructor. When
    // it fails it leaves only this function; the constructor goes on to its own check of
    // LoadAnimation.
    static void Save(const char* file, const Keys& keys)
    {
        NiStream stream;
        stream.AddObject(MakeTree(keys, {"Arm", "Leg"}));
        ASSERT_TRUE(stream.Save(file)) << stream.GetError();
    }

    // The last step is cut so that it ends exactly at time, and a time already reached causes no
    // update. The default step is a power of two, so sums such as 2.125 are exact.
    void RunTo(float time, float step = 0.125f)
    {
        while (gameClock.gameTime < time) {
            gameClock.gameTime = std::min(time, gameClock.gameTime + step);
            figure->Update(gameClock.gameTime);
        }
    }
    // This is the local place, without the movement of the root. Place reads the world translation
    // instead, which includes what the nodes above add.
    float Of(const char* part) const { return figure->GetObjectByName(part)->GetTranslation().x; }
    float Place() const { return figure->GetObjectByName("Bip01")->GetWorld().translation.x; }
    // The lambda captures nothing and reaches the list only because calls is static.
    static End CallWith(int argument)
    {
        return {[](std::int32_t called) { calls.push_back(called); }, argument};
    }

    TestFolder folder;
    const NiPointer<RKAnimNode> figure = new RKAnimNode;
    static inline std::vector<std::int32_t> calls;
};

TEST_F(AnimationTest, AGestureKeepsItsLimbWhileTheBodyBlendsIn)
{
    ASSERT_TRUE(figure->SetExclusiveAnimation("Walk", 0, false, CallWith(1)));
    ASSERT_TRUE(figure->SetNonExclusiveAnimation("Wave", 0, false, CallWith(2)));
    // At 0.5, 1 and 1.5 Wave has the arm at 50, 100 and 50, where Walk alone would have -5, -10
    // and -5. The leg follows Walk with 10, 20 and 10, and the root is at 15, 30 and 45.
    for (const float time : {0.5f, 1.0f, 1.5f}) {
        RunTo(time);
        EXPECT_NEAR(Of("Arm"), 100 - std::abs(time - 1) * 100, 0.01f) << time;
        EXPECT_NEAR(Of("Leg"), 20 - std::abs(time - 1) * 20, 0.01f) << time;
        EXPECT_NEAR(Place(), time * 30, 0.01f);
    }
    RunTo(2);
    EXPECT_TRUE(calls.empty()); // both are at their last key
    // The end is reported by the first update beyond the last key, the body's before the
    // gesture's.
    RunTo(2.125f);
    EXPECT_EQ(calls, (std::vector<std::int32_t>{1, 2}));
    EXPECT_FALSE(figure->IsAnimate());
    // Wave has the limb back at rest; a blink afterwards, on the same blender, leaves it to the body.
    ASSERT_TRUE(figure->SetExclusiveAnimation("Walk", 2.125f, false, {}));
    Map("Blink", {{"Leg", {{0, At(0)}, {0.5f, At(1)}}}});
    ASSERT_TRUE(figure->SetNonExclusiveAnimation("Blink", 2.125f, false, CallWith(3)));
    // Blink lasts from 2.125 to 2.625, so the step to 2.75 is the first one beyond its end.
    RunTo(2.75f);
    EXPECT_EQ(calls.back(), 3);
    // This is one second into the second Walk, where the arm has its key of -10.
    RunTo(3.125f);
    EXPECT_NEAR(Of("Arm"), -10, 0.01f);
}

TEST_F(AnimationTest, BlendsFromThePresentPoseAndGoesOnFromThere)
{
    figure->GetObjectByName("Leg")->SetTranslation(At(50));
    ASSERT_TRUE(figure->SetExclusiveAnimation("Walk", 0, false, {}));
    figure->Update(0.0001f);
    EXPECT_NEAR(Of("Leg"), 50, 0.1f);
    float before = Of("Leg");
    // The leg goes from 50 to about 10 in some fifty steps, 0.8 each on average. The limit of 3
    // allows an uneven blend but no jump.
    for (float time = 0.01f; time < 0.5f; time += 0.01f) {
        figure->Update(time);
        EXPECT_LT(std::abs(Of("Leg") - before), 3) << time;
        before = Of("Leg");
    }
    EXPECT_NEAR(before, 10, 0.3f);
}

TEST_F(AnimationTest, ABlendOfManyHoursTakesLittleMemory)
{
    // These are 3,600,000 seconds, a whole number that a float holds exactly, so the last key can
    // be compared with EXPECT_EQ. Even one key a second would make millions of them.
    constexpr float hours = 3600 * 1000;
    figure->SetBlendTime(hours);
    ASSERT_TRUE(figure->SetExclusiveAnimation("Stand", 0, false, {}));
    const auto* const keyframes = figure->GetObjectByName("Leg")->FindController<NiKeyframeController>();
    EXPECT_LT(keyframes->GetData()->positions.size(), 1000u);
    EXPECT_EQ(keyframes->GetData()->positions.back().time, hours);
}

TEST_F(AnimationTest, RootMotionCarriesOverToTheNextAnimation)
{
    figure->UseAnimationPosition("Stand");
    figure->SetExclusiveAnimation("Walk", 0, false, {});
    RunTo(2.5f);
    // Stand has no keys for Bip01, so the root has to stay at the 60 that Walk brought it to.
    figure->SetExclusiveAnimation("Stand", 2.5f, true, {});
    RunTo(4);
    EXPECT_NEAR(Place(), 60, 0.01f);
    figure->SetExclusiveAnimation("Walk", 4, false, {});
    RunTo(5);
    // The half walk from 4 to 5 adds 30 and must not be lost by the restart; the full one after it
    // adds 60, which makes 150.
    figure->SetExclusiveAnimation("Walk", 5, false, {}); // in the middle of the last one
    EXPECT_NEAR(Place(), 90, 0.01f);
    RunTo(7.5f);
    EXPECT_NEAR(Place(), 150, 0.01f);
    figure->UseAnimationPosition("Stand");
    EXPECT_EQ(Place(), 0);

    // A root that had been turned when it was chosen turns on from where it is.
    NiAVObject* const root = figure->GetRootNode();
    root->SetRotation(NiMatrix3::XRotation(0.5f));
    figure->SetRootNode("Bip01");
    root->SetRotation(NiMatrix3::ZRotation(1));
    figure->Update(0);
    const NiMatrix3 turned = root->GetWorld().rotation;
    figure->SetExclusiveAnimation("Walk", 8, false, {});
    figure->Update(0);
    for (int i = 0; i < 3; ++i)
        EXPECT_LT((root->GetWorld().rotation.GetCol(i) - turned.GetCol(i)).Length(), 1e-5f);
}

// Each start of an animation sends its done event once, however the animation ends.
TEST_F(AnimationTest, EveryStartHasOneEnd)
{
    struct {
        const char* what;
        std::function<void()> action;
        std::vector<std::int32_t> heard;
    } const cases[] = {
        {"it ends", [&] { RunTo(2.5f); }, {1}},
        {"another takes over, after it has started",
         [&] {
             figure->SetExclusiveAnimation("Stand", 1, true, {[](std::int32_t) {}, 5});
             EXPECT_TRUE(figure->IsAnimate());
         },
         {1}},
        {"another takes over for the same listener",
         [&] { figure->SetExclusiveAnimation("Stand", 1, false, CallWith(1)), RunTo(5); },
         {1}},
        {"it is only stopped", [&] { figure->Stop(), RunTo(5); }, {}},
        {"it is stopped, and the figure posed", [&] { figure->Stop(), figure->UseAnimationPosition("Stand"); }, {1}},
        {"an animation that is not there", [&] { figure->SetExclusiveAnimation("Fly", 1, true, CallWith(6)); }, {}},
        {"a long gap", [&] { RunTo(100, 100); }, {1}},
    };
    // One figure serves all cases. The first Walk, with an empty callback, takes over from
    // whatever the last case left running, so that a late call lands in the list before it is
    // cleared.
    for (const auto& test : cases) {
        figure->SetExclusiveAnimation("Walk", 0, false, {});
        calls.clear();
        gameClock.gameTime = 0;
        figure->SetExclusiveAnimation("Walk", 0, false, CallWith(1));
        figure->Update(0.5f);
        test.action();
        EXPECT_EQ(calls, test.heard) << test.what;
    }
    calls.clear();
    {
        const NiPointer<RKAnimNode> other = new RKAnimNode;
        other->AttachChild(MakeTree({}, {"Arm"}));
        // No update ever reaches this node, so its destruction at the end of the block has to
        // deliver the 7.
        other->UseAnimation("Wave", false, 0, CallWith(7));
    }
    EXPECT_EQ(calls, std::vector<std::int32_t>{7});
}

TEST_F(AnimationTest, TheEndCallbackMayStartTheNextAnimation)
{
    static RKAnimNode* walker;
    walker = figure;
    const auto walkOn = [](std::int32_t called) {
        calls.push_back(called);
        walker->SetExclusiveAnimation("Walk", gameClock.gameTime, false, {});
    };
    // The first Walk is reported at 2.125 and the callback starts the second from within that
    // update. It ends at 4.125, so by 5 the root has gone twice 60. Its callback is empty, which
    // ends the chain.
    figure->SetExclusiveAnimation("Walk", 0, false, {walkOn, 1});
    RunTo(5);
    EXPECT_EQ(calls.size(), 1u);
    EXPECT_NEAR(Place(), 120, 0.01f);
}

TEST_F(AnimationTest, LoopsTakeAllMissedRoundsAtOnce)
{
    figure->SetExclusiveAnimation("Walk", 0, true, {});
    RunTo(1);
    // A round takes 2 seconds, so 101.5 is 50 rounds and 1.5 seconds, where the leg is halfway
    // back from 20.
    RunTo(101.5f, 100.5f);
    EXPECT_NEAR(Of("Leg"), 10, 0.1f);
    figure->UseAnimation("Walk", true, 101.5f, CallWith(1)); // no longer a loop
    RunTo(104);
    EXPECT_EQ(calls.size(), 1u);
}

TEST_F(AnimationTest, PartsAndCopiesComeAndGo)
{
    figure->SetNonExclusiveAnimation("Wave", 0, false, {});
    RunTo(0.25f); // in the middle of the blend
    const NiPointer<NiObject> clone = figure->Clone();
    auto& copy = static_cast<RKAnimNode&>(*clone);
    EXPECT_EQ(copy.GetRootNode(), copy.GetObjectByName("Bip01"));
    // Stand has keys for the arm and must cope with its absence, while the copy goes on with an
    // arm of its own and reaches Wave's 100 at second 1.
    static_cast<NiNode*>(figure->GetRootNode())->DetachChild(figure->GetObjectByName("Arm"));
    figure->SetExclusiveAnimation("Stand", 0.25f, false, {});
    for (float time = 0.3f; time < 1; time += 0.1f)
        copy.Update(time);
    copy.Update(1);
    EXPECT_NEAR(copy.GetObjectByName("Arm")->GetTranslation().x, 100, 0.01f);

    figure->GetRootNode()->AttachChild(MakeTree({}, {"Arm"})); // one that no blender has seen
    figure->SetNonExclusiveAnimation("Wave", 1, false, {});
    RunTo(2);
    EXPECT_NEAR(Of("Arm"), 100, 0.01f);
}

TEST_F(AnimationTest, ASaveKeepsWhatCameFromFiles)
{
    EXPECT_EQ(g_kAnimationManager.GetRootMotionKind("Walk"), SAT_SPECIAL);
    EXPECT_EQ(g_kAnimationManager.GetRootMotionKind("Stand"), SAT_NORMAL);
    EXPECT_FLOAT_EQ(g_kAnimationManager.GetAnimationLength("Stand"), 3);
    EXPECT_FALSE(g_kAnimationManager.LoadAnimation("_Walk.NIF", "Stand"));

    RKBufferStream saved;
    saved.OpenBuffer(1000);
    EXPECT_TRUE(g_kAnimationManager.SaveToStream(saved));
    g_kAnimationManager.ClearAnimations();
    // The same stream is written and then read, so it has to go back to its start. Stand was
    // mapped from memory and is therefore not in the save.
    saved.Seek(0, RKFileStream::FROM_START);
    EXPECT_TRUE(g_kAnimationManager.LoadFromStream(saved));
    EXPECT_TRUE(g_kAnimationManager.IsLoaded("Walk"));
    EXPECT_FALSE(g_kAnimationManager.IsLoaded("Stand"));
}

} // namespace
