/*
 * Finds where a ray or segment hits the triangles of a model. Both public calls end in Pick, which
 * takes the line into the space of each usable shape and runs a LineQuery through that shape's
 * line tree. A candidate must pass the stored plane, the triangle test with the corners the hit
 * filter gives, and the filter's confirmation before it becomes a record. The queries of one call
 * share `end`, so a near hit in one shape shortens the search in the next.
 */
#include "geometry/OBBModel.h"
#include "engine/math/NiRayProjection.h"

#include <limits>

// Ray and segment queries.

constexpr float ENDLESS = std::numeric_limits<float>::infinity();

namespace {

// One line through one shape's tree, in the shape's space.
class LineQuery {
public:
    LineQuery(NiTriShape& shape_, const OBBTree& tree_, NiPick& pick_, OBBHitFilter* filter_,
              const OBBHitFilter::Line& line_, bool isSegment_, float& end_)
        : shape(shape_), data(*shape_.GetData()), tree(tree_), pick(pick_), filter(filter_), line(line_),
          projection(line_.start, line_.direction), isSegment(isSegment_), end(end_),
          wantsNearest(pick_.pickType == NiPick::PICK_FIRST && pick_.sortType == NiPick::SORT_BY_DISTANCE)
    {}

    void Run()
    {
        LineTree::Walk walk(tree.GetLineTree(), line.start, line.direction);
        // `end` is passed anew at each step, so a nearer hit found in one leaf limits the search
        // for the next.
        for (LineTree::Leaf leaf = walk.Next(end); leaf.count > 0; leaf = walk.Next(end))
            for (std::size_t i = 0; i < leaf.count; ++i)
                if (!Visit(leaf.first + i))
                    break;
    }

private:
    // False: enough of this leaf.
    bool Visit(std::size_t place)
    {
        const NiPlane& plane = tree.GetPlane(place);
        const float approach = plane.normal.Dot(line.direction);
        // At zero the line runs parallel to the plane, and the division below would fail. A
        // positive value means that it comes from behind.
        if (approach == 0 || (pick.frontOnly && approach > 0))
            return true;
        // With a plane at z = 5, a start at z = 1 and a direction of 2 along z, t is (5 - 1) / 2 =
        // 2.
        const float t = (plane.constant - plane.normal.Dot(line.start)) / approach;
        // Written as a negation so that a NaN is rejected too.
        if (!(t >= 0 && t <= end))
            return true;

        const std::uint16_t number = tree.GetTriangle(place);
        NiTriangle triangle = data.GetTriangles()[number];
        const bool confirm = filter && filter->FilterTriangle(shape, number, triangle, state);
        const std::span<const NiPoint3> vertices = data.GetVertices();
        float weights[3];
        if (!NiRayProjection::Hits(projection.Project(vertices[triangle[0]]), projection.Project(vertices[triangle[1]]),
                                   projection.Project(vertices[triangle[2]]), false, weights))
            return true;
        const NiPoint3 point = line.start + line.direction * t;
        OBBHitFilter::Hit hit{&shape, point, plane.normal, t, number};
        const OBBHitFilter::Answer answer = !confirm    ? OBBHitFilter::RECORD
                                            : isSegment ? filter->ConfirmSegmentHit(line, hit, state)
                                                        : filter->ConfirmRayHit(line, hit, state);
        if (answer == OBBHitFilter::DROP)
            return true;
        // Here the filter's own hit counts, which may name another object, so no texture
        // coordinates are worked out from this triangle. Otherwise the hit is rebuilt, which
        // discards whatever the filter changed in it.
        if (answer == OBBHitFilter::RECORD_AS_GIVEN)
            Add(hit);
        else
            Add(hit = {&shape, point, NormalAt(triangle, weights, plane), t, number}, triangle, weights);
        if (wantsNearest)
            end = std::min(end, hit.distance);
        // The nearest hit may still come from a later triangle of the leaf, so that kind of pick
        // goes on.
        return pick.pickType != NiPick::PICK_FIRST || wantsNearest;
    }

    template <class T> static T Mean(std::span<const T> values, const NiTriangle& triangle, const float (&weights)[3])
    {
        return values[triangle[0]] * weights[0] + values[triangle[1]] * weights[1] + values[triangle[2]] * weights[2];
    }
    NiPoint3 NormalAt(const NiTriangle& triangle, const float (&weights)[3], const NiPlane& plane) const
    {
        const std::span<const NiPoint3> normals = data.GetNormals();
        return pick.smoothNormal && !normals.empty() ? Mean(normals, triangle, weights).Unitized() : plane.normal;
    }

    NiPickRecord& Add(const OBBHitFilter::Hit& hit)
    {
        // This is the transform of the hit's object, which need not be the shape once the filter
        // has changed it.
        const NiTransform& world = hit.object->GetWorld();
        const bool inWorld = pick.coordinates == NiPick::WORLD_COORDINATES;
        NiPickRecord& record = pick.AddRecord();
        record.object = hit.object;
        record.point = inWorld ? world.Apply(hit.point) : hit.point;
        record.distance = hit.distance;
        record.triangle = hit.triangle;
        if (pick.returnNormal)
            record.normal = inWorld ? world.rotation * hit.normal : hit.normal;
        return record;
    }
    void Add(const OBBHitFilter::Hit& hit, const NiTriangle& triangle, const float (&weights)[3])
    {
        NiPickRecord& record = Add(hit);
        if (pick.returnTexture && data.GetTextureSetCount() > 0)
            record.texture = Mean<NiPoint2>(data.GetTextures(), triangle, weights);
    }

    NiTriShape& shape;
    const NiTriShapeData& data;
    const OBBTree& tree;
    NiPick& pick;
    OBBHitFilter* const filter;
    const OBBHitFilter::Line line;
    const NiRayProjection projection;
    const bool isSegment;
    float& end; // hits beyond this are ignored, in later shapes too
    const bool wantsNearest;
    std::int32_t state = 0; // the filter's
};

} // namespace

bool OBBModel::Pick(const NiPoint3& origin, const NiPoint3& direction, NiPick& pick, bool isSegment) const
{
    // The pick may hold records from earlier calls, and only new ones count as a hit.
    const std::size_t before = pick.GetRecords().size();
    // The direction of a segment is its whole offset, so t = 1 is its end.
    float end = isSegment ? 1 : ENDLESS;
    model->CatchUp();
    for (const NiPointer<NiTriShape>& shape : shapes) {
        const OBBRoot* const root = shape->FindExtraData<OBBRoot>();
        const NiTransform& world = shape->GetWorld();
        if (!root || !(world.scale > 0))
            continue;
        // The direction is divided by the scale and not normalized, so t means the same in each
        // shape and in the world. At scale 2 a world direction of length 10 becomes 5, and t = 0.5
        // lies 5 units along in the world and 2.5 in the shape.
        const OBBHitFilter::Line line{world.ApplyInverse(origin),
                                      world.rotation.TransposeTimes(direction) / world.scale, origin, direction};
        LineQuery query(*shape, root->GetTree(), pick, filter, line, isSegment, end);
        query.Run();
    }
    if (pick.GetRecords().size() == before)
        return false;
    pick.SortRecords();
    return true;
}

bool OBBModel::PickRay(const NiPoint3& origin, const NiPoint3& direction, NiPick& pick) const
{
    return Pick(origin, direction, pick, false);
}

bool OBBModel::PickSegment(const NiPoint3& start, const NiPoint3& offset, NiPick& pick) const
{
    return Pick(start, offset, pick, true);
}
