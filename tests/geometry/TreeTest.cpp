/*
 * Compares searches through the model's bounding tree with plain picks and known geometry. The
 * shared hull is an egg of 20,000 triangles below two nested transforms, so tests state points in
 * its own space and carry them into the world through its world transform. Segments, spheres,
 * boxes and degenerate triangles each get their turn. Random points vary the picks, while the
 * limits on hits and misses are fixed.
 */
#include "geometry/OBBModel.h"
#include "platform/Random.h"
#include "tests/geometry/RoundHull.h"

#include <gtest/gtest.h>

namespace {

float Between(float low, float high)
{
    return low + (high - low) * static_cast<float>(Random::Draw()) / static_cast<float>(Random::LARGEST);
}
// The braces fix the order of the draws: x, then y, then z.
NiPoint3 AnyPoint(float size) { return {Between(-size, size), Between(-size, size), Between(-size, size)}; }

// The members below have their initialisers run before the constructor's body, so the top node
// exists when it is used here. The world transforms are updated before the tree is built. Both
// nodes rotate, and the scales multiply to 1.2.
struct Hull {
    Hull()
    {
        NiPointer<NiNode> inner = new NiNode;
        inner->SetLocal({NiMatrix3::Rotation(1, {0, 0.6f, 0.8f}), {1, 2, 3}, 1.5f});
        inner->AttachChild(MakeRoundHull(100, 100));
        top->AttachChild(inner);
        top->SetLocal({NiMatrix3::Rotation(2, {1, 0, 0}), {30, -20, 10}, 0.8f});
        top->Update(0);
        model = new OBBModel(top, 8);
    }
    const NiTransform& GetWorld() const { return model->GetShapes().front()->GetWorld(); }
    NiPointer<NiNode> top = new NiNode;
    NiPointer<OBBModel> model;
};

TEST(Trees, FindTheSameHitsAsAPlainPick)
{
    const Hull hull;
    int hits = 0, different = 0;
    for (int i = 0; i < 20000; ++i) {
        // Both ends come from a cube reaching 12 each way around an egg of half axes 3, 10 and 3,
        // so some segments hit and others miss.
        const NiPoint3 start = hull.GetWorld().Apply(AnyPoint(12)),
                       offset = hull.GetWorld().Apply(AnyPoint(12)) - start;
        NiPick plain(hull.top), byTree;
        plain.pickType = byTree.pickType = NiPick::PICK_FIRST;
        // The plain pick follows an endless ray and measures distance in lengths of the offset.
        // Only hits up to 1 lie on the segment, which is all that the tree search looks at.
        const bool isHit = plain.PickObjects(start, offset) && plain.GetRecords().front().distance <= 1;
        const bool isFound = hull.model->PickSegment(start, offset, byTree);
        hits += isHit;
        different += isHit != isFound ||
                     (isHit && (plain.GetRecords().front().point - byTree.GetRecords().front().point).Length() > 0.01f);
    }
    // Without enough real hits, the comparison below could pass on misses alone.
    EXPECT_GT(hits, 5000);
    EXPECT_LE(different, 2); // lines that only graze an edge
}

// What an earlier pick left behind takes part in the order, but hides no hit.
TEST(Trees, PicksAddToWhatIsThere)
{
    const Hull hull;
    const NiPoint3 near = hull.GetWorld().Apply({0, 0, 5}), far = hull.GetWorld().Apply({0, 0, 50}),
                   middle = hull.GetWorld().Apply({});
    NiPick pick;
    pick.pickType = NiPick::PICK_FIRST;
    EXPECT_TRUE(hull.model->PickSegment(near, middle - near, pick));
    EXPECT_TRUE(hull.model->PickSegment(far, middle - far, pick));
    ASSERT_EQ(pick.GetRecords().size(), 1u);
    // The surface is at z = 3, so the first shot hits at (5 - 3) / 5 = 0.4 and the second at (50 -
    // 3) / 50 = 0.94. The second call reports its hit, yet the one record kept is the nearer.
    EXPECT_NEAR(pick.GetRecords().front().distance, 0.4f, 0.01f);
}

// Where edges lie in a row, nothing slips through.
TEST(Trees, ShotsInThePlaneOfSymmetryHit)
{
    const Hull hull;
    int missed = 0;
    for (int i = 0; i < 20000; ++i) {
        // At y = 8 the egg's radius is still 3 x 0.6 = 1.8, so a z of up to 1 is inside. The start
        // lies 40 away in the same plane, well outside, so each segment has to cross the skin. In
        // that plane x is 0, where the mesh has a row of edges.
        const NiPoint3 inside{0, Between(-8, 8), Between(-1, 1)};
        const float angle = Between(0, 6.28f);
        const NiPoint3 outside = inside + NiPoint3(0, std::cos(angle), std::sin(angle)) * 40;
        const NiPoint3 start = hull.GetWorld().Apply(outside);
        NiPick pick;
        missed += !hull.model->PickSegment(start, hull.GetWorld().Apply(inside) - start, pick);
    }
    EXPECT_EQ(missed, 0);
}

// Spheres and boxes take exactly the triangles that they reach; a shallow search takes more, never less.
TEST(Trees, SpheresAndBoxesFindTriangles)
{
    const Hull hull;
    const NiTriShape& shape = *hull.model->GetShapes().front();
    // An empty result has no first list to read, so it counts as 0.
    const auto count = [](const ShapeTriangleLists& lists) {
        return lists.empty() ? 0 : lists.front().triangles.size();
    };
    const NiPoint3 bow = hull.GetWorld().Apply({0, 10, 0});
    ShapeTriangleLists bySphere, byBox, all, byTopBox, none;
    hull.model->TestSphere(bow, 0.5f, bySphere);
    NiBox box;
    box.center = bow;
    box.extent[0] = box.extent[1] = box.extent[2] = 0.5f;
    EXPECT_TRUE(hull.model->TestTree(box, byBox, 64000));
    // A box with half sides of 0.5 encloses the sphere of radius 0.5 around the same centre, so it
    // cannot touch fewer triangles. The upper limit shows that the search does not simply return
    // all 20,000.
    EXPECT_GE(count(byBox), count(bySphere));
    EXPECT_GT(count(bySphere), 50u);
    EXPECT_LT(count(byBox), 3000u);

    box.center += NiPoint3(500, 0, 0);
    // The box is now far from the hull. With a limit of 2 the search still takes the whole shape;
    // with 3 it gets far enough to rule the box out, and with 0 it takes nothing.
    EXPECT_TRUE(hull.model->TestTree(box, all, 2));
    EXPECT_EQ(count(all), static_cast<std::size_t>(std::as_const(shape).GetData()->GetTriangleCount()));
    EXPECT_FALSE(hull.model->TestTree(box, byTopBox, 3));
    EXPECT_FALSE(hull.model->TestTree(box, none, 0));
}

TEST(Trees, TrianglesWithoutAreaDoNoHarm)
{
    NiVertexArrays arrays;
    // Three of the four points coincide, so the triangles shrink to a point or a line. The ray
    // below runs exactly along that line and must still find no hit.
    arrays.vertices = {{1, 1, 1}, {1, 1, 1}, {1, 1, 1}, {2, 2, 2}};
    const NiPointer<NiTriShape> shape = new NiTriShape(std::move(arrays), {{{0, 1, 2}}, {{0, 3, 1}}, {{3, 3, 3}}});
    const NiPointer<NiTriShape> empty = new NiTriShape(NiVertexArrays{{{0, 0, 0}}}, {});
    for (const auto& each : {shape, empty}) {
        each->Update(0);
        const NiPointer<OBBModel> model = new OBBModel(each, 1);
        NiPick pick;
        EXPECT_FALSE(model->PickRay({0, 0, 0}, {1, 1, 1}, pick));
        // A centre weighted by area would divide by zero here and give values that are not finite.
        EXPECT_TRUE(model->GetModelBox().center.IsFinite());
        ShapeTriangleLists found;
        // Nothing is expected of the result; the call only has to return.
        model->TestSphere({1, 1, 1}, 1, found);
    }
}

} // namespace
