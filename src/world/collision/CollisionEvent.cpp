/*
 * Writes a collision event's points in the form each kind of record needs. Copies take them as
 * they are, messages pack them relative to the destination object, and other records list them in
 * full. Whoever receives a message calls PointsToWorld before using the points.
 */
#include "world/collision/CollisionEvent.h"

#include "framework/objects/Record.h"
#include "world/objects/ObjectClass.h"

#include <algorithm>

void CollisionEvent::PointsToWorld()
{
    // Call this once per received event, as a second call would apply the transform again. Without
    // an ObjectClass as destination the points stay unchanged.
    if (const auto* object = Cast<ObjectClass>(GetDestination()))
        for (NiPoint3& point : points)
            point = object->GetNode()->GetWorld().Apply(point);
}

void CollisionEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    if (record.IsCopying())
        record.OnlyCopied(points);
    else if (record.IsMessage())
        PointsOfMessage(record);
    else
        record.List(points, [&record](NiPoint3& point) { record.Values(point); }, 12);
    record.Values(force);
}

// A one-byte count, then four bytes per point, with its length as a fraction of the destination's radius.
void CollisionEvent::PointsOfMessage(Record& record)
{
    if (!record.IsSaving() && !record.IsLoading())
        return;
    RKFileStream& stream = record.GetStream();
    const auto* const object = Cast<ObjectClass>(FindDestination());
    const auto scaleOf = [object](float otherwise) {
        const float radius = object ? object->GetRadius() : otherwise;
        // The floor keeps the divisor of the stored fraction above zero.
        return radius > 0 ? radius : 0.01f;
    };
    auto count = static_cast<std::uint8_t>(std::min<std::size_t>(points.size(), 255));
    record.Values(count);
    // The count is limited by what the stream still holds: a count of 200 with 40 bytes left gives
    // 10 points.
    if (record.IsLoading())
        points.resize(std::min<std::size_t>(count, static_cast<std::size_t>(stream.BytesLeft() / 4)));
    for (std::size_t i = 0; i < count; ++i) {
        if (record.IsSaving()) {
            const NiPoint3 point = object ? object->GetNode()->GetWorld().ApplyInverse(points[i]) : points[i];
            stream.WriteVectorByteLength(point, scaleOf(point.Length()));
        } else if (i < points.size()) {
            points[i] = stream.ReadVectorByteLength(scaleOf(1));
        }
    }
}
