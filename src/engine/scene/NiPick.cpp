/*
 * Casts a ray into a scene graph and records what it hits. `PickObjects` empties the records, lets
 * a `Walk` descend from the target, then sorts what was found. The walk leaves out hidden objects
 * and those whose bound the ray misses, and tests triangles or just the bound, as the pick asks.
 * Distances are multiples of the direction's length, the same number in world and model space, so
 * hits on differently scaled shapes can be compared. Picks share pooled storage without a lock, so
 * they belong on one thread.
 */
#include "engine/scene/NiPick.h"

#include "engine/math/NiRayProjection.h"
#include "engine/meshes/NiGeometry.h"
#include "engine/meshes/NiTriShapeData.h"
#include "engine/scene/NiSwitchNode.h"

#include <algorithm>
#include <limits>

namespace Picking {
namespace {

// Record storage that picks reuse.
struct Pool {
    std::vector<std::vector<NiPickRecord>> records;
    std::vector<NiPoint2> projected;
};

} // namespace

static Pool& GetPool()
{
    static Pool* const pool = new Pool; // never destroyed: picks may be static themselves
    return *pool;
}

namespace {

struct Line {
    NiPoint3 origin, direction;

    NiPoint3 At(float t) const { return origin + direction * t; }
    // Where it enters a sphere, 0 when it begins inside; negative when it passes by. The way to the centre is split
    // along and across the line, which keeps its precision for small spheres far away.
    float Enter(const NiPoint3& center, float radius) const
    {
        const NiPoint3 way = center - origin;
        if (way.SqrLength() <= radius * radius)
            return 0;
        // With origin 0, direction (2, 0, 0), centre (10, 0, 0) and radius 2, `length` is 4,
        // `middle` 20 / 4 = 5 and `across` 0. The result is 5 - sqrt(4 / 4) = 4, and `At(4)` is x
        // = 8, the near side.
        const float length = direction.SqrLength(), middle = way.Dot(direction) / length;
        const float across = (way - direction * middle).SqrLength();
        // The start is known to be outside here, so a sphere centred behind it is passed by.
        if (!(middle > 0 && across <= radius * radius))
            return -1;
        return middle - std::sqrt((radius * radius - across) / length);
    }
};

// Traverses the tree and adds the ray's hits to the pick.
class Walk {
public:
    Walk(NiPick& pick_, const Line& line_) : pick(pick_), line(line_) {}

    void Visit(NiAVObject* object)
    {
        if (!object || object->IsHidden() || IsEnough())
            return;
        // A little more than the bound, so that rounding does not lose what touches it.
        const NiBound& bound = object->GetWorldBound();
        const float entry = line.Enter(bound.center, bound.radius * 1.0001f);
        // Nothing inside a bound is nearer than its entry, so the whole branch can be skipped once
        // a nearer hit is known.
        if (entry < 0 || entry > farthest)
            return;
        if (auto* geometry = NiDynamicCast<NiGeometry>(object))
            VisitShape(*geometry);
        else if (const auto* choice = NiDynamicCast<NiSwitchNode>(object))
            Visit(choice->GetShownChild());
        else
            for (const NiPointer<NiAVObject>& child : object->GetChildren())
                Visit(child);
    }

private:
    // Without sorting, the first hit found will do. With it, a later shape may be nearer, so the
    // walk must go on.
    bool IsEnough() const
    {
        return pick.pickType == NiPick::PICK_FIRST && pick.sortType == NiPick::NO_SORT && !pick.GetRecords().empty();
    }

    void VisitShape(NiGeometry& shape)
    {
        const NiGeometryData* const data = shape.GetShownData();
        if (!data)
            return;
        const NiGeometryData::Drawing drawing = data->GetDrawing();
        if (drawing.primitive != NiGeometryData::Primitive::TRIANGLES)
            return;
        if (pick.intersection == NiPick::BOUND_INTERSECT)
            AddBound(shape);
        else
            VisitTriangles(shape, *data, drawing);
    }

    void VisitTriangles(NiGeometry& shape, const NiGeometryData& data, const NiGeometryData::Drawing& drawing)
    {
        const NiTransform& world = shape.GetWorld();
        if (!(world.scale > 0))
            return;
        // Dividing the direction by the scale keeps distances equal in both spaces. At scale 2 a
        // unit direction gets length 0.5; a point 10 world units away is 5 model units away, and 5
        // / 0.5 is 10 again.
        const Line own{world.ApplyInverse(line.origin), world.rotation.TransposeTimes(line.direction) / world.scale};
        const NiRayProjection projection(own.origin, own.direction);
        const std::span<const NiPoint3> vertices = data.GetVertices();
        std::vector<NiPoint2>& seen = GetPool().projected;
        // The buffer only grows, to spare allocations; entries past this shape's vertices are
        // stale.
        seen.resize(std::max(seen.size(), vertices.size()));
        // Projecting each vertex once serves all triangles that share it.
        for (std::size_t i = 0; i < vertices.size(); ++i)
            seen[i] = projection.Project(vertices[i]);
        for (int i = 0; i < drawing.count; i += 3) {
            // Without indices the vertices are taken in threes: i = 3 gives vertices 3, 4 and 5,
            // which are triangle 1.
            const auto first = static_cast<std::uint16_t>(i);
            const NiTriangle triangle =
                drawing.indices
                    ? NiTriangle{{drawing.indices[i], drawing.indices[i + 1], drawing.indices[i + 2]}}
                    : NiTriangle{{first, static_cast<std::uint16_t>(first + 1), static_cast<std::uint16_t>(first + 2)}};
            float weights[3];
            if (NiRayProjection::Hits(seen[triangle[0]], seen[triangle[1]], seen[triangle[2]], pick.frontOnly, weights))
                AddHit(shape, data, own, triangle, i / 3, weights);
            if (IsEnough())
                return;
        }
    }

    void AddHit(NiGeometry& shape, const NiGeometryData& data, const Line& own, const NiTriangle& triangle, int index,
                const float (&weights)[3])
    {
        const auto mean = [&](auto values) {
            return values[triangle[0]] * weights[0] + values[triangle[1]] * weights[1] +
                   values[triangle[2]] * weights[2];
        };
        const std::span<const NiPoint3> vertices = data.GetVertices();
        const NiPoint3 point = mean(vertices);
        const float distance = (point - own.origin).Dot(own.direction) / own.direction.SqrLength();
        // The test on projected points has no depth to go by, so hits behind the origin are
        // dropped here.
        if (!(distance >= 0))
            return;
        NiPickRecord* const record = Add(shape, distance);
        if (!record)
            return;
        const bool inWorld = pick.coordinates == NiPick::WORLD_COORDINATES;
        // The distance holds in both spaces, so the world line gives the point without a
        // transform.
        record->point = inWorld ? line.At(distance) : point;
        record->triangle = static_cast<std::uint16_t>(index);
        if (pick.returnTexture && data.GetTextureSetCount() > 0)
            record->texture = mean(data.GetTextures());
        if (pick.returnNormal) {
            const NiPoint3& a = vertices[triangle[0]];
            const NiPoint3 normal = pick.smoothNormal && !data.GetNormals().empty()
                                        ? mean(data.GetNormals())
                                        : (vertices[triangle[1]] - a).Cross(vertices[triangle[2]] - a);
            // Rotation is enough, as the scale is a single positive number and the length is set
            // to 1 anyway.
            record->normal = (inWorld ? shape.GetWorld().rotation * normal : normal).Unitized();
        }
    }

    void AddBound(NiGeometry& shape)
    {
        const NiBound& bound = shape.GetWorldBound();
        const float distance = line.Enter(bound.center, bound.radius);
        NiPickRecord* const record = distance >= 0 ? Add(shape, distance) : nullptr;
        if (!record)
            return;
        const bool inWorld = pick.coordinates == NiPick::WORLD_COORDINATES;
        // For a start inside the sphere the distance is 0, so the point is the start itself.
        const NiPoint3 point = line.At(distance), normal = (point - bound.center).Unitized();
        record->point = inWorld ? point : shape.GetWorld().ApplyInverse(point);
        if (pick.returnNormal)
            record->normal = inWorld ? normal : shape.GetWorld().rotation.TransposeTimes(normal);
    }

    // The record to fill; null when only the nearest hit counts and there is a nearer one.
    NiPickRecord* Add(NiGeometry& shape, float distance)
    {
        // On a tie the earlier hit stays. When only the nearest counts, hits at 5, 8 and 3 go like
        // this: 5 is recorded, 8 refused, and 3 replaces 5.
        if (distance >= farthest)
            return nullptr;
        if (pick.pickType == NiPick::PICK_FIRST && pick.sortType == NiPick::SORT_BY_DISTANCE) {
            pick.ClearRecords();
            farthest = distance;
        }
        NiPickRecord& record = pick.AddRecord();
        record.object = &shape;
        record.distance = distance;
        return &record;
    }

    NiPick& pick;
    const Line line;
    float farthest = std::numeric_limits<float>::infinity(); // what lies beyond does not count
};

} // namespace
} // namespace Picking

NiPick::NiPick(NiAVObject* target_) : target(target_)
{
    if (auto& pool = Picking::GetPool().records; !pool.empty()) {
        records = std::move(pool.back());
        pool.pop_back();
    }
}

NiPick::~NiPick()
{
    // Vectors go back empty but with their capacity, which the next pick takes over.
    records.clear();
    Picking::GetPool().records.push_back(std::move(records));
}

bool NiPick::PickObjects(const NiPoint3& origin, const NiPoint3& direction)
{
    records.clear();
    // Distances are divided by this square, so a zero direction finds nothing.
    if (!(direction.SqrLength() > 0))
        return false;
    Picking::Walk(*this, {origin, direction}).Visit(target);
    SortRecords();
    return !records.empty();
}

void NiPick::SortRecords()
{
    if (sortType == NO_SORT || records.size() < 2)
        return;
    const auto isNearer = [](const NiPickRecord& a, const NiPickRecord& b) { return a.distance < b.distance; };
    if (pickType == PICK_ALL) {
        std::sort(records.begin(), records.end(), isNearer);
        return;
    }
    // A walk for the nearest hit already leaves at most one record; this reduces records gathered
    // under other settings.
    std::swap(records.front(), *std::min_element(records.begin(), records.end(), isNearer));
    records.resize(1);
}
