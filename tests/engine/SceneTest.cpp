/*
 * Exercises the scene tree: slots of children, updating of transforms, velocities and bounds,
 * levels at rest, inherited properties and clones. Ball serves as the leaf of a tree and records
 * the update times and the property state it receives, so that the tests can see what reaches the
 * bottom. Tables of cases run in order on the same objects, so each step starts from what the one
 * before has left.
 */
#include "engine/objects/NiCloneMap.h"
#include "engine/scene/NiNode.h"
#include "engine/scene/NiPropertyState.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>

namespace {

// Something to see: a ball of radius 1, which notes what it is told.
class Ball : public NiAVObject {
    NI_CLASS(Ball, NiAVObject)

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void SetProperties(const NiPropertyState& state) override { properties = state; }
    void OnUpdate(float time) override { times += std::to_string(static_cast<int>(time)) + ' '; }

    NiPropertyState properties;
    std::string times;

protected:
    // A unit ball placed by the world transform: with a world scale of 4 its radius is 4.
    NiBound ComputeWorldBound() const override { return GetWorld() * NiBound{{}, 1}; }
};
NI_CREATE_CLONE(Ball)

template <class T> NiPointer<T> Named(const char* name)
{
    NiPointer<T> object = new T;
    object->SetName(name);
    return object;
}

// The names in the slots, "-" for an empty one.
std::string Slots(const NiNode& node)
{
    std::string names;
    for (const auto& child : node.GetChildren())
        names += child ? child->GetName() : "-";
    return names;
}

TEST(Scene, SlotsNeverMove)
{
    const NiPointer<NiNode> node = new NiNode, other = new NiNode;
    std::vector<NiPointer<Ball>> balls;
    for (const char* name : {"a", "b", "c", "d", "e"})
        balls.push_back(Named<Ball>(name));
    const auto &b = balls[1], &c = balls[2], &d = balls[3], &e = balls[4];
    // Swaps pass over empty slots: in "a-cde" the neighbour before c is a, which gives "c-ade". At
    // either end a swap does nothing. Attaching with true takes the first gap, without it the slot
    // after the last used one. In the last step the unnamed `other` fills the gap of "ab-e", hence
    // "abe".
    struct {
        std::function<void()> act;
        const char* slots;
    } const cases[] = {
        {[&] {
             for (int i : {0, 1, 2, 3})
                 node->AttachChild(balls[i]);
         },
         "abcd"},
        {[&] { node->AttachChild(b), node->AttachChild(b, true); }, "abcd"},
        {[&] { EXPECT_EQ(node->DetachChild(b), b); }, "a-cd"},
        {[&] { EXPECT_FALSE(node->DetachChild(b) || node->DetachChildAt(1) || node->DetachChildAt(9)); }, "a-cd"},
        {[&] { node->AttachChild(e); }, "a-cde"},
        {[&] { node->SwapWithPrevious(c); }, "c-ade"},
        {[&] { node->SwapWithPrevious(c), node->SwapWithNext(e); }, "c-ade"},
        {[&] { node->SwapWithNext(c); }, "a-cde"},
        {[&] { node->AttachChild(b, true); }, "abcde"},
        {[&] { node->DetachChildAt(3), node->DetachChildAt(4); }, "abc"}, // the last used slot is the third again
        {[&] { node->AttachChild(e); }, "abce"},
        {[&] { other->AttachChild(c); }, "ab-e"},
        {[&] { node->AttachChild(other, true), other->AttachChild(node); }, "abe"}, // never below itself
    };
    for (const auto& step : cases) {
        step.act();
        EXPECT_EQ(Slots(*node), step.slots);
    }
    EXPECT_EQ(other->GetParent(), node);
    // c sits below `other` by now, so the search must go deeper than the direct children; it also
    // minds upper and lower case.
    EXPECT_EQ(node->GetObjectByName("c"), c);
    EXPECT_FALSE(node->GetObjectByName("C"));
    EXPECT_EQ(d->GetParent(), nullptr);
}

// Turning by a quarter about z brings a child's x to -y of the world.
TEST(Scene, UpdatesPropagateTransformVelocityAndBounds)
{
    const NiPointer<NiNode> root = new NiNode, ship = new NiNode;
    const NiPointer<Ball> hull = new Ball, far = new Ball;
    root->AttachChild(ship), root->AttachChild(far), ship->AttachChild(hull);
    ship->SetLocal({NiMatrix3::ZRotation(1.57079633f), {10, 0, 0}, 2});
    ship->SetVelocity({1, 0, 0});
    hull->SetTranslation({3, 0, 0}), hull->SetVelocity({0, 5, 0}), hull->SetScale(-2);
    root->Update(1);
    const NiTransform placed = hull->GetWorld();
    // 3 times the ship's scale 2 is 6, turned from x to -y and moved by 10 gives (10, -6, 0). The
    // hull's scale of -2 counts as 2, so the world scale is 4. Velocities are added without being
    // turned.
    EXPECT_LT((placed.translation - NiPoint3(10, -6, 0)).Length(), 1e-5f);
    EXPECT_EQ(placed.scale, 4);
    EXPECT_EQ(hull->GetWorldVelocity(), NiPoint3(1, 5, 0));
    EXPECT_NEAR(ship->GetWorldBound().radius, 4, 1e-5f);
    EXPECT_LT((placed.ApplyInverse(placed.Apply({1, 2, 3})) - NiPoint3(1, 2, 3)).Length(), 1e-5f);

    // Only what has moved is worked out again, whichever object is updated.
    const auto stood = far->GetWorldRevision();
    hull->SetTranslation({0, 0, 0});
    EXPECT_EQ(hull->GetWorld(), placed);
    hull->Update(0);
    EXPECT_EQ(hull->GetWorld().translation, NiPoint3(10, 0, 0));
    EXPECT_LT((ship->GetWorldBound().center - NiPoint3(10, 0, 0)).Length(), 1e-5f);
    far->SetTranslation({10, 0, 0}), far->SetTranslation({0, 0, 0}), ship->SetHidden(true);
    root->Update(0);
    EXPECT_EQ(far->GetWorldRevision(), stood + 1);
    // From far's edge at -1 to hull's at 10 + 4 = 14 is 15 across, half of which is the radius.
    EXPECT_NEAR(root->GetWorldBound().radius, (14.0f + 1) / 2, 1e-5f); // hidden things count

    // A fixed bound is given in the ship's own space and replaces what the children would give: 10
    // + 2 * 1 = 12 and 2 * 3 = 6, though hull lies at 1000.
    ship->SetFixedBound({{1, 0, 0}, 3});
    ship->SetRotation(NiMatrix3::Identity());
    hull->SetTranslation({1000, 0, 0});
    root->Update(0);
    EXPECT_EQ(ship->GetWorldBound().center, NiPoint3(12, 0, 0));
    EXPECT_EQ(ship->GetWorldBound().radius, 6);
    // Doubled by the ship's scale this radius leaves the range of float; merging it must not give
    // a NaN, which would fail the comparison.
    ship->SetFixedBound({{}, 3.4e38f});
    root->Update(0);
    EXPECT_GE(root->GetWorldBound().radius, 3.4e38f);
}

TEST(Scene, LevelsAtRestFollowOnDemand)
{
    const NiPointer<NiNode> ship = new NiNode, level = new NiNode, part = new NiNode;
    const NiPointer<Ball> hull = new Ball, mast = new Ball;
    ship->AttachChild(level), level->AttachChild(part), part->AttachChild(hull);
    hull->SetTranslation({1, 0, 0});
    ship->Update(1);
    // From here on updates of the ship move `level` itself and its bound, but leave the objects
    // below where they were until `CatchUp` is called.
    level->SetAtRest(true);
    const auto moveTo = [&ship](float x, float time) {
        ship->SetTranslation({x, 0, 0});
        ship->Update(time);
        return ship->GetWorldBound();
    };
    const NiPoint3 before = hull->GetWorld().translation;
    EXPECT_EQ(moveTo(0, 2).center.x, 1);
    const NiBound moved = moveTo(50, 3);
    EXPECT_NEAR(moved.center.x, 51, 1e-4f);
    EXPECT_NEAR(moved.radius, 1, 1e-4f);
    EXPECT_EQ(level->GetWorld().translation.x, 50);
    EXPECT_EQ(hull->GetWorld().translation, before);
    hull->CatchUp();
    EXPECT_EQ(hull->GetWorld().translation.x, 51);

    // What is new below counts for the bound at once, and what moves there from the next `CatchUp` on.
    mast->SetTranslation({9, 0, 0}), part->AttachChild(mast);
    // hull reaches down to 0 and mast up to 10, so the radius is 5; with mast at 19 it becomes 20
    // / 2 = 10.
    EXPECT_NEAR(moveTo(60, 4).radius, 5, 1e-4f);
    mast->SetTranslation({19, 0, 0}), moveTo(70, 5), mast->CatchUp();
    EXPECT_NEAR(ship->GetWorldBound().radius, 10, 1e-4f);
    // A scale of 0 shrinks the world bound to nothing, so the next one cannot be derived from it:
    // the radius must still come back as 2 * 10 = 20.
    ship->SetScale(0), moveTo(70, 6), ship->SetScale(2);
    EXPECT_NEAR(moveTo(80, 7).radius, 20, 1e-4f);
    EXPECT_EQ(hull->times, "1 ");

    level->SetAtRest(false);
    // Ending the rest brings the objects below up to date at once: 80 + 2 * 19 = 118.
    EXPECT_EQ(mast->GetWorld().translation.x, 118);
    EXPECT_NEAR(moveTo(90, 8).center.x, 110, 1e-4f);
    level->SetAtRest(true), moveTo(100, 9);
    EXPECT_EQ(ship->DetachChild(level), level);
    level->Update(10);
    EXPECT_EQ(mast->GetWorld().translation.x, 19);
    // The times 2 to 7 and 9 fell into the rest; once detached, `level` passes 10 down again.
    EXPECT_EQ(hull->times, "1 8 10 ");
}

TEST(Scene, HookRunsOnceForEachSceneTime)
{
    const NiPointer<NiNode> root = new NiNode, node = new NiNode;
    const NiPointer<Ball> ball = new Ball;
    node->AttachChild(ball), root->AttachChild(node);
    // Time 0 and a time equal to the last one do not run the hook, so these six updates leave "1 2
    // ".
    for (float time : {0.f, 1.f, 1.f, 0.f, 2.f, 2.f})
        root->Update(time);
    node->Update(3), root->Update(3);
    node->DetachChild(ball), root->AttachChild(ball);
    root->Update(4);
    EXPECT_EQ(ball->times, "1 2 3 4 ");
}

TEST(Scene, PropertiesAreSnapshots)
{
    const NiPointer<NiNode> root = new NiNode, node = new NiNode;
    const NiPointer<Ball> ball = new Ball;
    root->AttachChild(node), node->AttachChild(ball);
    const NiPointer<NiFogProperty> far = new NiFogProperty, near = new NiFogProperty;
    const auto fog = [&] { return ball->properties.Get<NiFogProperty>(); };
    const auto refresh = [&] { node->UpdateProperties(); };
    // `before` is what ball still holds after `act`, `after` what the refresh gives it. The
    // nearest property of a type wins: with far on the node and near on the root, ball gets far.
    struct {
        std::function<void()> act;
        const NiFogProperty* before;
        const NiFogProperty* after;
    } const cases[] = {
        {[&] { root->AttachProperty(far); }, nullptr, far}, // attached above the node that is refreshed
        {[&] { node->AttachProperty(near); }, far, near},
        {[&] { node->AttachProperty(far); }, near, far}, // replaces
        {[&] { root->AttachProperty(near), node->AttachProperty(new NiWireframeProperty); }, far, far},
        {[&] { EXPECT_EQ(node->DetachProperty(NiProperty::FOG), far); }, far, near},
        {[&] { root->DetachProperty(NiProperty::FOG); }, near, nullptr},
    };
    for (const auto& step : cases) {
        step.act();
        EXPECT_EQ(fog(), step.before);
        refresh();
        EXPECT_EQ(fog(), step.after);
    }
    EXPECT_EQ(node->GetProperties().size(), 1u);
}

TEST(Scene, ClonesCopyTheTreeAndItsProperties)
{
    const NiPointer<NiNode> root = Named<NiNode>("root");
    const NiPointer<Ball> first = Named<Ball>("first"), last = Named<Ball>("last");
    root->AttachChild(first), root->AttachChild(new NiNode), root->AttachChild(last);
    root->DetachChildAt(1);
    const NiPointer<NiMaterialProperty> material = new NiMaterialProperty;
    first->AttachProperty(material), last->AttachProperty(material);
    const NiPointer<NiExtraData> older = new NiExtraData, newer = new NiExtraData;
    root->AddExtraData(older), root->AddExtraData(newer);
    root->SetTranslation({1, 2, 3}), root->SetHidden(true), last->SetFixedBound({{}, 5});

    const NiPointer<NiObject> cloned = root->Clone();
    const NiNode* const copy = NiDynamicCast<NiNode>(cloned.Get());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->GetName(), "root");
    EXPECT_EQ(Slots(*copy), "first-last");
    EXPECT_TRUE(copy->IsHidden());
    EXPECT_EQ(copy->GetLocal(), root->GetLocal());
    EXPECT_EQ(copy->GetChildAt(2)->GetFixedBound()->radius, 5);
    // Extra data is shared with the clone and not copied, and the one added last is found first.
    EXPECT_EQ(copy->FindExtraData<NiExtraData>(), newer);
    const auto* const copied = copy->GetChildAt(0)->GetProperty<NiMaterialProperty>();
    EXPECT_TRUE(copied);
    EXPECT_NE(copied, material);
    // One material on two balls becomes one new material on both copies: what is shared within the
    // tree stays shared.
    EXPECT_EQ(copy->GetChildAt(2)->GetProperty<NiMaterialProperty>(), copied);
    EXPECT_EQ(first->GetParent(), root);
}

} // namespace
