/*
 * Collects the triangles of a model that lie near a sphere or touch a box. TestSphere and TestTree
 * take the volume into the space of each usable shape, then send a small query object through its
 * OBB tree: Meets prunes boxes, Visit tests single triangles and FoundTriangles stores the hits.
 * Corners come from GetCorners, so damage that the hit filter knows of is respected. Results are
 * appended to the caller's lists.
 */
#include "geometry/OBBModel.h"

#include <algorithm>
#include <cmath>

// Sphere and box queries.

namespace {

using Corners = OBBModel::Corners;

// The shape's list is made when it gets its first triangle.
class FoundTriangles {
public:
    FoundTriangles(NiTriShape& shape_, ShapeTriangleLists& lists_) : shape(shape_), lists(lists_) {}

    void Add(std::uint16_t triangle)
    {
        // The pointer leads into `lists` and would dangle if another shape's list were appended.
        // That is why one shape's query ends before the next one adds anything. A list left by an
        // earlier call is continued.
        if (!list) {
            const auto isOwn = [this](const ShapeTriangleList& other) { return other.shape == &shape; };
            const auto present = std::find_if(lists.begin(), lists.end(), isOwn);
            list = present != lists.end() ? &*present : &lists.emplace_back(ShapeTriangleList{&shape, {}});
        }
        list->triangles.push_back(triangle);
    }
    // Tells whether this query added anything, even if the shape already had a list from before.
    bool IsEmpty() const { return !list; }

private:
    NiTriShape& shape;
    ShapeTriangleLists& lists;
    ShapeTriangleList* list = nullptr;
};

} // namespace

static NiPoint3 ClosestOnEdge(const NiPoint3& p, const NiPoint3& a, const NiPoint3& b)
{
    const NiPoint3 edge = b - a;
    const float length = edge.SqrLength();
    // The clamp keeps the point on the edge: for an edge from x = 0 to 4 and p at x = 6 the factor
    // is 24 / 16 = 1.5, cut to 1, which gives b. An edge without length would divide by zero, so
    // it counts as a point.
    return length > 0 ? a + edge * std::clamp((p - a).Dot(edge) / length, 0.0f, 1.0f) : a;
}

// Drops p onto the plane. If the foot lies on the inner side of all three edges, the distance to
// the foot counts, otherwise that to the nearest edge. A zero normal gives no inner side, so then
// the edges alone decide.
static float SqrDistance(const NiPoint3& p, const Corners& corner, const NiPlane& plane)
{
    const NiPoint3 foot = p - plane.normal * plane.Distance(p);
    bool isOver = plane.normal != NiPoint3::ZERO;
    float nearest = 3.4028235e38f;
    for (std::size_t i = 0; i < 3; ++i) {
        const NiPoint3 &a = corner[i], &b = corner[(i + 1) % 3];
        isOver &= (b - a).Cross(foot - a).Dot(plane.normal) >= 0;
        nearest = std::min(nearest, (ClosestOnEdge(p, a, b) - p).SqrLength());
    }
    return isOver ? (foot - p).SqrLength() : nearest;
}

namespace {

struct SphereQuery {
    const OBBModel& model;
    NiTriShape& shape;
    const OBBTree& tree;
    NiPoint3 center;
    float radius;
    FoundTriangles found;

    bool Meets(const NiBox& box, int) const
    {
        float distance = 0;
        for (int i = 0; i < 3; ++i) {
            // How far the center lies outside the box along this axis, 0 if within. Overshoots of
            // 3, 4 and 0 sum to 9 + 16 = 25, so a radius of 5 just touches.
            const float beyond = std::max(std::abs((center - box.center).Dot(box.axis[i])) - box.extent[i], 0.0f);
            distance += beyond * beyond;
        }
        return distance <= radius * radius;
    }
    void Visit(std::size_t place, int)
    {
        const NiPlane& plane = tree.GetPlane(place);
        const std::uint16_t triangle = tree.GetTriangle(place);
        // A triangle is no nearer than its plane, so this saves fetching the corners.
        if (std::abs(plane.Distance(center)) > radius)
            return;
        const Corners corners = model.GetCorners(shape, triangle);
        const auto isInside = [this](const NiPoint3& point) { return (point - center).SqrLength() <= radius * radius; };
        if (std::ranges::any_of(corners, isInside) || SqrDistance(center, corners, plane) <= radius * radius)
            found.Add(triangle);
    }
};

} // namespace

// The half extent of a box projected onto a direction.
static float ReachOf(const NiBox& box, const NiPoint3& direction)
{
    // Extents 1, 2, 3 along x, y, z reach 0.6 + 1.6 + 0 = 2.2 in the direction (0.6, 0.8, 0).
    float reach = 0;
    for (int i = 0; i < 3; ++i)
        reach += box.extent[i] * std::abs(box.axis[i].Dot(direction));
    return reach;
}

// Separating axis test: two boxes are apart exactly if a gap shows along one of their six axes or
// the nine cross products of these. Directions need not have unit length, since both sides of the
// comparison grow alike. Parallel axes give a zero cross product, for which 0 > 0 is false, so it
// never separates.
static bool Overlap(const NiBox& a, const NiBox& b)
{
    const NiPoint3 way = b.center - a.center;
    const auto isBetween = [&](const NiPoint3& direction) {
        return std::abs(way.Dot(direction)) > ReachOf(a, direction) + ReachOf(b, direction);
    };
    for (int i = 0; i < 3; ++i)
        if (isBetween(a.axis[i]) || isBetween(b.axis[i]))
            return false;
    for (const NiPoint3& first : a.axis)
        for (const NiPoint3& second : b.axis)
            if (isBetween(first.Cross(second)))
                return false;
    return true;
}

// The same test for a triangle: its normal, the three box axes and the nine products of edges and
// axes. There is a gap if all corners lie beyond the box's reach on the same side.
static bool Overlap(const NiBox& box, const Corners& corner)
{
    const auto isBetween = [&](const NiPoint3& direction) {
        const float reach = ReachOf(box, direction);
        const float a = (corner[0] - box.center).Dot(direction), b = (corner[1] - box.center).Dot(direction),
                    c = (corner[2] - box.center).Dot(direction);
        return std::min({a, b, c}) > reach || std::max({a, b, c}) < -reach;
    };
    const NiPoint3 edges[] = {corner[1] - corner[0], corner[2] - corner[1], corner[0] - corner[2]};
    if (isBetween(edges[0].Cross(edges[1])))
        return false;
    for (const NiPoint3& axis : box.axis) {
        if (isBetween(axis))
            return false;
        for (const NiPoint3& edge : edges)
            if (isBetween(edge.Cross(axis)))
                return false;
    }
    return true;
}

namespace {

struct BoxQuery {
    const OBBModel& model;
    NiTriShape& shape;
    const OBBTree& tree;
    NiBox box;
    FoundTriangles found;

    // From depth 0 down nothing is tested, and Visit takes the triangles as they come.
    bool Meets(const NiBox& other, int depth) const { return depth <= 0 || Overlap(box, other); }
    void Visit(std::size_t place, int depth)
    {
        const std::uint16_t number = tree.GetTriangle(place);
        if (depth <= 0 || Overlap(box, model.GetCorners(shape, number)))
            found.Add(number);
    }
};

} // namespace

OBBModel::Corners OBBModel::GetCorners(NiTriShape& shape, std::uint16_t number) const
{
    const NiTriShapeData& data = *shape.GetData();
    NiTriangle triangle = data.GetTriangles()[number];
    // A triangle that still has distinct first corners is used as stored, without asking the
    // filter.
    if (std::int32_t state = 0; filter && triangle[0] == triangle[1]) // damage has collapsed it
        filter->FilterTriangle(shape, number, triangle, state);
    return {data.GetVertices()[triangle[0]], data.GetVertices()[triangle[1]], data.GetVertices()[triangle[2]]};
}

void OBBModel::TestSphere(const NiPoint3& center, float radius, ShapeTriangleLists& found) const
{
    model->CatchUp();
    for (const NiPointer<NiTriShape>& shape : shapes) {
        const OBBRoot* const root = shape->FindExtraData<OBBRoot>();
        const NiTransform& world = shape->GetWorld();
        if (!root || !(world.scale > 0))
            continue;
        SphereQuery query{*this,          *shape, root->GetTree(), world.ApplyInverse(center), radius / world.scale,
                          {*shape, found}};
        root->GetTree().Walk(query);
    }
}

bool OBBModel::TestTree(const NiBox& box, ShapeTriangleLists& found, int depth) const
{
    bool any = false;
    model->CatchUp();
    for (const NiPointer<NiTriShape>& shape : shapes) {
        const OBBRoot* const root = shape->FindExtraData<OBBRoot>();
        const NiTransform& world = shape->GetWorld();
        if (depth <= 0 || !root || !(world.scale > 0))
            continue;
        // With a uniform scale the box stays a box in the shape's space: the axes are only rotated
        // back and the extents divided.
        NiBox own = box;
        own.center = world.ApplyInverse(box.center);
        for (int i = 0; i < 3; ++i) {
            own.axis[i] = world.rotation.TransposeTimes(box.axis[i]);
            own.extent[i] /= world.scale;
        }
        BoxQuery query{*this, *shape, root->GetTree(), own, {*shape, found}};
        // A depth of 4 gives the root 2, its children 1 and their children 0, so the triangles
        // below those are returned untested. With 1 or 2 the whole shape is returned.
        root->GetTree().Walk(query, depth - 2);
        any |= !query.found.IsEmpty();
    }
    return any;
}
