/*
 * Decides whether two objects touch by looking for points of the smaller one inside the hull of
 * the larger. TestAgainst assigns the roles and opens a test in the CollisionRecord. TestVertices
 * or TestTriangles then narrows the probe's geometry down to the target's box, and
 * TestContactPoint puts the candidates to the hull and records the hits. Candidates are worked out
 * in shape space and turned into world space just before the hull sees them. One debug display,
 * shared by all tests, shows the same points while it is switched on.
 */
#include "world/collision/CollisionParticipant.h"

#include "engine/meshes/NiParticles.h"
#include "geometry/HullVolume.h"
#include "geometry/OBBModel.h"
#include "world/collision/CollisionRecord.h"
#include "world/objects/DamageableObject.h"
#include "world/sets/SetManager.h"

#include <algorithm>
#include <cmath>

// -- Debug display ----------------------------------------------------------------------------------------------------

namespace {

// Debug display of the tested points: a node in the rendered set's scene, and the points that wait to be shown there.
struct CollisionDisplay {
    NiPointer<NiNode> node;
    std::vector<NiPoint3> points;

    void AddPoint(const NiPoint3& point)
    {
        // Without a node the display is off and no points may pile up. ShowPoints relies on this:
        // it uses the node unchecked whenever there are points.
        if (node)
            points.push_back(point);
    }
    void ShowPoints()
    {
        constexpr float size = 0.05f;
        if (points.empty())
            return;
        NiVertexArrays arrays;
        arrays.vertices = std::move(points);
        node->AttachChild(new NiParticles(std::move(arrays), size));
        // A vector that was moved from has no guaranteed content, so it is emptied before the next
        // test adds to it.
        points.clear();
        node->UpdateProperties();
        node->Update(0);
    }
    void ShowBox(const NiBox& box)
    {
        if (!node)
            return;
        NiVertexArrays arrays;
        for (int corner = 0; corner < 8; ++corner) {
            NiPoint3 p = box.center;
            // Bit i of the corner number picks the side on axis i: corner 5, binary 101, lies at
            // +extent on axes 0 and 2 and at -extent on axis 1. The triangle table below depends
            // on this numbering.
            for (int i = 0; i < 3; ++i)
                p += box.axis[i] * (corner >> i & 1 ? box.extent[i] : -box.extent[i]);
            arrays.vertices.push_back(p);
        }
        // clang-format off
        const std::vector<NiTriangle> triangles = {
            {{0, 2, 1}}, {{1, 2, 3}}, {{4, 5, 6}}, {{5, 7, 6}}, {{0, 1, 4}}, {{1, 5, 4}},
            {{2, 6, 3}}, {{3, 6, 7}}, {{0, 4, 2}}, {{2, 4, 6}}, {{1, 3, 5}}, {{3, 7, 5}}};
        // clang-format on
        const NiPointer<NiTriShape> shape = new NiTriShape(std::move(arrays), triangles);
        shape->AttachProperty(new NiWireframeProperty(true));
        // Counting down reaches every slot even if a removal shifts the later ones. The points
        // shown since the previous box go with it.
        for (int slot = node->GetChildCount(); slot-- > 0;)
            node->DetachChildAt(slot);
        node->AttachChild(shape);
    }
};

} // namespace

static CollisionDisplay& GetCollisionDisplay()
{
    static CollisionDisplay display;
    return display;
}

void CollisionParticipant::DisplayCollisionTests(bool on)
{
    CollisionDisplay& display = GetCollisionDisplay();
    const SetClass* const set = g_kSetManager.GetRenderedSet();
    // Without a rendered set, switching on does nothing; switching on twice keeps the first node.
    if (on && !display.node && set) {
        const NiPointer<NiMaterialProperty> green = new NiMaterialProperty;
        green->diffuse = green->ambient = {};
        green->emissive = {0, 1, 0};
        display.node = new NiNode;
        display.node->AttachProperty(green);
        display.node->AttachProperty(new NiVertexColorProperty);
        set->GetSceneRoot()->AttachChild(display.node);
    } else if (!on && display.node) {
        if (display.node->GetParent())
            display.node->GetParent()->DetachChild(display.node);
        // The reset drops the node and the points still waiting, which also stops AddPoint from
        // collecting.
        display = {};
    }
}

// -- The tests --------------------------------------------------------------------------------------------------------

bool CollisionParticipant::TestAgainst(const CollisionParticipant& other, CollisionRecord& record) const
{
    if (!hull && !other.hull)
        return false;
    // Only a hull can contain points, so an object without one becomes the probe. With two hulls
    // the larger radius is the target, and on a tie it is the other object: radii 5 and 5 make
    // this one the probe.
    const bool isOtherTarget = other.hull && (!hull || other.object.GetRadius() >= object.GetRadius());
    const CollisionParticipant &target = isOtherTarget ? other : *this, &probe = isOtherTarget ? *this : other;

    record.BeginTest(CollisionRecord::COLLISION, object, other.object);
    probe.treeDepth == 0 ? probe.TestVertices(target, record) : probe.TestTriangles(target, record);
    GetCollisionDisplay().ShowPoints();
    return record.EndTest();
}

namespace {

// The target's box in a shape's space. Nearly all vertices lie outside it, so the box is transformed once instead of
// every vertex.
class BoxAroundTarget {
public:
    BoxAroundTarget(const NiBox& box, const NiTriShape& shape)
    {
        const NiTransform& world = shape.GetWorld();
        const NiPoint3 center = world.ApplyInverse(box.center), own = shape.GetData()->GetBound().center;
        for (int i = 0; i < 3; ++i) {
            const NiPoint3 axis = world.rotation.TransposeTimes(box.axis[i]);
            // The slabs are compared with unscaled vertices, so the scale is divided out: an
            // extent of 10 at scale 2 becomes a reach of 5.
            slabs[i] = {axis, center.Dot(axis), world.scale > 0 ? box.extent[i] / world.scale : 0};
        }
        // The slab that rejects most vertices goes first.
        const auto distance = [&own](const Slab& slab) {
            // How far the shape's bound centre lies outside the slab, negative when it is within.
            // A middle of 2, a reach of 3 and a centre at 9 give 4. The order affects only the
            // speed of Has, not its answer.
            return std::abs(own.Dot(slab.axis) - slab.middle) - slab.reach;
        };
        std::sort(slabs, slabs + 3, [&](const Slab& a, const Slab& b) { return distance(a) > distance(b); });
    }
    bool Has(const NiPoint3& vertex) const
    {
        return slabs[0].Has(vertex) && slabs[1].Has(vertex) && slabs[2].Has(vertex);
    }

private:
    struct Slab {
        NiPoint3 axis;
        float middle, reach;
        bool Has(const NiPoint3& p) const { return std::abs(p.Dot(axis) - middle) <= reach; }
    };
    Slab slabs[3];
};

} // namespace

void CollisionParticipant::TestVertices(const CollisionParticipant& target, CollisionRecord& record) const
{
    const NiBox box = target.model.GetWorldBox();
    model.GetModel()->CatchUp();
    for (const NiPointer<NiTriShape>& shape : model.GetShapes()) {
        const BoxAroundTarget around(box, *shape);
        // One contact is enough here, so the first hit ends the whole search. The box test runs
        // first because it spares most vertices the transform and the hull test.
        for (const NiPoint3& vertex : std::as_const(*shape->GetData()).GetVertices())
            if (around.Has(vertex) && TestContactPoint(target, shape->GetWorld().Apply(vertex), record))
                return;
    }
}

void CollisionParticipant::TestTriangles(const CollisionParticipant& target, CollisionRecord& record) const
{
    const NiBox box = target.model.GetWorldBox();
    GetCollisionDisplay().ShowBox(box);
    ShapeTriangleLists found;
    model.TestTree(box, found, treeDepth);
    for (const ShapeTriangleList& list : found)
        for (const std::uint16_t number : list.triangles) {
            // Unlike the vertex search, this goes on after a hit, so one test can record a contact
            // for each triangle found.
            const auto [p, q, r] = model.GetCorners(*list.shape, number);
            TestTriangle(target, *list.shape, p, q, r, record);
        }
}

// Halves a triangle along its longest edge until none is longer than a unit, and tests the middles.
bool CollisionParticipant::TestTriangle(const CollisionParticipant& target, const NiTriShape& shape, const NiPoint3& p,
                                        const NiPoint3& q, const NiPoint3& r, CollisionRecord& record) const
{
    // The limit is one world unit, squared and expressed in shape space: at scale 2 it is 0.25, so
    // edges up to 0.5 stay whole. A scale of zero gives the largest float, which avoids the
    // division.
    const float scale = shape.GetWorld().scale, longest = scale > 0 ? 1 / (scale * scale) : 3.4028235e38f;
    const float pq = (q - p).SqrLength(), qr = (r - q).SqrLength(), rp = (r - p).SqrLength();
    // The negated form matters: if the lengths are not numbers, all comparisons fail and the
    // recursion ends instead of cutting forever.
    if (!(pq > longest || qr > longest || rp > longest))
        return TestContactPoint(target, shape.GetWorld().Apply((p + q + r) * 0.33333334f), record);
    // The edge from a to b is cut.
    const auto testHalves = [&](const NiPoint3& a, const NiPoint3& b, const NiPoint3& top) {
        const NiPoint3 middle = (a + b) * 0.5f;
        // The second half is tried only if the first has no hit, so a triangle adds at most one
        // contact however often it is cut.
        return TestTriangle(target, shape, a, middle, top, record) ||
               TestTriangle(target, shape, middle, b, top, record);
    };
    return rp >= pq && rp >= qr ? testHalves(p, r, q) : qr >= pq ? testHalves(q, r, p) : testHalves(p, q, r);
}

// A hull that has lost a part still has that part's vertices.
bool CollisionParticipant::TestContactPoint(const CollisionParticipant& target, const NiPoint3& point,
                                            CollisionRecord& record) const
{
    GetCollisionDisplay().AddPoint(point);
    // TestAgainst has made sure that the target has a hull. The probe may have none, and then
    // there is nothing to ask about lost parts.
    if (!target.hull->Contains(point) || (hull && hull->IsCutAway(point)))
        return false;
    record.AddPoint(point);
    return true;
}
