/*
 * Checks when controllers run, which key time they get and what they do to their targets. Recorder
 * stands in for a real controller: updates of a node reach it through the node's chain, and it
 * stores its key time and can alter chains in the middle of a run. The other tests give keyframe,
 * visibility, alpha and flip controllers a target and data, start them, and read the target after
 * an update.
 */
#include "engine/animation/NiFlipController.h"
#include "engine/animation/NiFloatController.h"
#include "engine/animation/NiKeyframeController.h"
#include "engine/animation/NiVisController.h"
#include "engine/scene/NiNode.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

constexpr float NEVER = NiTimeController::LOWEST_TIME;

// Notes the key times at which it runs, and may do more.
class Recorder : public NiTimeController {
    NI_CLASS(Recorder, NiTimeController)

    void Update(float time) override
    {
        // Worked out before act runs, so nothing act changes can affect it.
        keyTimes.push_back(GetKeyTime(time));
        // Calling an empty std::function would throw.
        if (act)
            act();
    }

    std::vector<float> keyTimes;
    std::function<void()> act;
};

TEST(Controller, MapsSceneTimeToKeyTime)
{
    // Scene time is multiplied by the frequency, the phase is added, and the result is brought
    // into the range from low to high. Clamped: 6 * 2 - 10 = 2, while 20 * 2 - 10 = 30 stops at 4.
    // Wrapped: 1 - 10 = -9 rises by the length 3 until it reaches 3. A range without length gives
    // 0. With its own clock a controller counts from its first update, so 54 becomes 4.
    struct {
        int flags;
        float frequency, phase, low, high;
        std::vector<float> times, keyTimes;
    } const cases[] = {
        {0, 1, 0, 0, 4, {1, 3.5f, 5, 9}, {1, 3.5f, 1, 1}},
        {NiTimeController::CYCLE_CLAMP, 2, -10, 1, 4, {1, 6, 7, 20}, {1, 2, 4, 4}},
        {0, 1, -10, 2, 5, {1, 12}, {3, 2}},
        {0, 1, 5, 0, 0, {1, 7}, {0, 0}},
        {NiTimeController::OWN_CLOCK, 1, 0, 0, 100, {50, 51, 54}, {0, 1, 4}},
    };
    for (const auto& c : cases) {
        NiNode node;
        const NiPointer<Recorder> recorder = new Recorder;
        recorder->SetTarget(&node);
        recorder->SetFlags(c.flags);
        recorder->SetFrequency(c.frequency), recorder->SetPhase(c.phase), recorder->SetKeyTimes({c.low, c.high});
        node.Update(c.times.front()); // new controllers do not run
        EXPECT_TRUE(recorder->keyTimes.empty());
        recorder->Start();
        // Neither a repeated time nor an update at 0 may run the recorder again, so there is one
        // entry per time.
        for (float time : c.times)
            node.Update(time), node.Update(time), node.Update(0);
        EXPECT_EQ(recorder->keyTimes, c.keyTimes);
        recorder->Stop();
        node.Update(1000);
        EXPECT_EQ(recorder->keyTimes.size(), c.keyTimes.size());
        EXPECT_EQ(recorder->GetLastUpdateTime(), NEVER);
    }
}

TEST(Controller, ChainsChangeWhileTheyRun)
{
    const NiPointer<NiNode> node = new NiNode, other = new NiNode;
    std::vector<NiPointer<Recorder>> recorders;
    for (int i = 0; i < 5; ++i) {
        recorders.push_back(new Recorder);
        recorders[i]->SetTarget(i < 4 ? node : other);
        recorders[i]->Start();
    }
    // Runs second in the chain and removes itself and both its neighbours while the chain is being
    // walked. The vector still holds them, so none is deleted during its own run.
    recorders[1]->act = [&] {
        recorders[0]->SetTarget(nullptr);
        recorders[1]->SetTarget(nullptr);
        recorders[2]->SetTarget(other);
        recorders[4]->SetTarget(node);
        node->MoveToFront(*recorders[4]);
    };
    node->Update(1);
    std::vector<std::size_t> runs;
    for (const auto& recorder : recorders)
        runs.push_back(recorder->keyTimes.size());
    // Recorder 2 misses its turn because its new node is not updated. Recorder 3 still gets one,
    // and 4 runs once although it went to the front after the walk had begun.
    EXPECT_EQ(runs, std::vector<std::size_t>({1, 1, 0, 1, 1}));
    EXPECT_EQ(node->GetControllers().front(), recorders[4]);
    EXPECT_EQ(node->FindController<Recorder>(), recorders[4]);

    NiTimeController::StopAllBelow(*node);
    // Only controllers on the given node are stopped; 2 now belongs to the other.
    EXPECT_FALSE(recorders[3]->IsActive());
    EXPECT_TRUE(recorders[2]->IsActive());
}

// What stands still is passed by, so whatever begins to run has to be heard of at the top.
TEST(Controller, RunsOnObjectsAndProperties)
{
    const NiPointer<NiNode> root = new NiNode, node = new NiNode, leaf = new NiNode;
    root->AttachChild(node), node->AttachChild(leaf);
    const NiPointer<NiMaterialProperty> material = new NiMaterialProperty;
    leaf->AttachProperty(material);
    root->Update(1), root->Update(2);

    const NiPointer<Recorder> recorder = new Recorder;
    recorder->SetTarget(leaf);
    const NiPointer<NiAlphaController> fade = new NiAlphaController;
    fade->SetTarget(leaf); // drives materials only
    EXPECT_FALSE(fade->GetTarget());
    fade->SetTarget(material);
    const NiPointer<NiFloatData> data = new NiFloatData;
    // Alpha is a tenth of the time: 0.4 at 4, 0.6 at 6.
    data->keys = {{0, 0}, {10, 1}};
    fade->SetData(data);
    root->Update(3);
    recorder->Start(), fade->Start();
    root->Update(4);
    EXPECT_EQ(recorder->keyTimes.size(), 1u);
    EXPECT_FLOAT_EQ(material->alpha, 0.4f);
    // The branch is updated at 5 by itself and at 6 from the root again, which with the run at 4
    // makes three. On its return the root has to learn that something in it is still running.
    root->DetachChild(node), node->Update(5), root->AttachChild(node), root->Update(6);
    EXPECT_EQ(recorder->keyTimes.size(), 3u);
    EXPECT_FLOAT_EQ(material->alpha, 0.6f);

    // The fade is copied along with the material and goes on running there, so the copy reaches
    // 0.7 while the original keeps the value from time 6.
    const NiPointer<NiObject> clone = root->Clone();
    NiAVObject& copy = *static_cast<NiNode&>(*clone).GetChildAt(0)->GetChildren()[0];
    static_cast<NiNode&>(*clone).Update(7);
    EXPECT_FLOAT_EQ(copy.GetProperty<NiMaterialProperty>()->alpha, 0.7f);
    EXPECT_FLOAT_EQ(material->alpha, 0.6f);
    EXPECT_FALSE(copy.FindController<Recorder>()); // has no copy of its own
}

TEST(Controller, KeysDriveTransformAndVisibility)
{
    const NiPointer<NiNode> node = new NiNode;
    const NiPointer<NiKeyframeController> move = new NiKeyframeController;
    const NiPointer<NiVisController> blink = new NiVisController;
    const NiPointer<NiKeyframeData> keys = new NiKeyframeData;
    const NiPointer<NiVisData> visible = new NiVisData;
    // A quaternion and its negative are the same rotation, so the second key still means 1.5 about
    // z. Blended the short way, time 2.5 is a quarter of the way from 2 to 4 and gives 0.375.
    const NiQuaternion half = NiQuaternion::FromAngleAxis(1.5f, NiPoint3::UNIT_Z);
    // The long way round, were it not for the sign.
    keys->rotations = {{2, {}}, {4, {-half.w, -half.x, -half.y, -half.z}}};
    keys->positions = {{1, {1, 0, 0}}, {3, {3, 0, 0}}, {5, {3, 4, 0}}};
    visible->keys = {{0, true}, {2, false}, {3, true}};
    node->SetScale(7);
    move->SetTarget(node), blink->SetTarget(node);
    move->SetData(keys), blink->SetData(visible);
    // The range spans both kinds of keys: rotations cover 2 to 4, positions 1 to 5.
    EXPECT_EQ(move->GetLowKeyTime(), 1);
    EXPECT_EQ(move->GetHighKeyTime(), 5);
    for (NiTimeController* controller : {static_cast<NiTimeController*>(move), static_cast<NiTimeController*>(blink)})
        controller->SetFlags(NiTimeController::CYCLE_CLAMP), controller->Start();

    // Times go back as well as forward. Before the first key and after the last, the nearest key
    // holds. Positions are blended in between, so 4.5 gives y = 3, but visibility keeps the latest
    // key: hidden at 2.5, shown again exactly at 3.
    struct {
        float time, angle;
        NiPoint3 place;
        bool hidden;
    } const cases[] = {
        {4.5f, 1.5f, {3, 3, 0}, false}, {0.5f, 0, {1, 0, 0}, false},  {2.5f, 0.375f, {2.5f, 0, 0}, true},
        {3, 0.75f, {3, 0, 0}, false},   {99, 1.5f, {3, 4, 0}, false},
    };
    for (const auto& c : cases) {
        node->Update(c.time);
        const NiPoint3 turned = node->GetWorld().rotation * NiPoint3::UNIT_X;
        EXPECT_NEAR(std::atan2(turned.y, turned.x), c.angle, 1e-4f) << c.time;
        EXPECT_LT((node->GetWorld().translation - c.place).Length(), 1e-5f) << c.time;
        EXPECT_EQ(node->IsHidden(), c.hidden) << c.time;
    }
    // There are no scale keys, so the scale set by hand has to survive the updates.
    EXPECT_EQ(node->GetScale(), 7);
    move->SetData(nullptr);
    EXPECT_EQ(move->GetHighKeyTime(), 0);
    // Without data the controller leaves the node where its last run, at 99, had put it.
    node->Update(100);
    EXPECT_EQ(node->GetTranslation(), NiPoint3(3, 4, 0));
}

TEST(Controller, FlipsImages)
{
    const NiPointer<NiTextureProperty> texture = new NiTextureProperty;
    const NiPointer<NiImage> first = new NiImage(1, 1, false), last = new NiImage(1, 1, false);
    const NiPointer<NiFlipController> flip = new NiFlipController;
    flip->SetTarget(texture);
    // Each entry lasts 0.5 seconds, the null one too, during which the texture has no image. Three
    // entries make a cycle of 1.5, so 1.6 is 0.1 into the second and shows the first image again.
    flip->SetImages({first, nullptr, last}, 0.5f);
    flip->Start();
    struct {
        float time;
        NiImage* image;
    } const cases[] = {{0.2f, first}, {0.7f, nullptr}, {1.2f, last}, {1.6f, first}};
    for (const auto& c : cases) {
        flip->Update(c.time);
        EXPECT_EQ(texture->GetImage(), c.image) << c.time;
    }
}

} // namespace
