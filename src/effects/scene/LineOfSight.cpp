#include "effects/scene/LineOfSight.h"

#include "world/objects/ObjectClass.h"
#include "world/sets/SetClass.h"

#include <algorithm>

static bool DoesSegmentTouch(const NiBound& bound, const NiPoint3& start, const NiPoint3& end)
{
    NiPoint3 direction = end - start;
    const float length = direction.Unitize();
    const NiPoint3 toCenter = bound.center - start;
    const NiPoint3 nearest = direction * std::clamp(toCenter.Dot(direction), 0.0f, length);
    return (toCenter - nearest).SqrLength() < bound.radius * bound.radius;
}

bool IsLineOfSightBlocked(const SetClass& set, const NiPoint3& eye, const NiPoint3& point,
                          const BaseObjectClass* ignored)
{
    // As a fraction of the way. At 1, rounding would decide whether a light on a hull is hidden by that hull.
    constexpr float farthestBlocker = 0.999f;

    NiPick pick;
    pick.pickType = NiPick::PICK_FIRST;
    for (BaseObjectClass* member : set.GetObjects()) {
        auto* const object = Cast<ObjectClass>(member);
        if (!object || object == ignored || object->IsTypeOf(CT_BACKDROP) || object->GetNode()->IsHidden())
            continue;
        if (!object->GetNiObject() || !DoesSegmentTouch(object->GetWorldBound(), eye, point))
            continue;
        if (object->IsTypeOf(CT_PLANET)) // its bound is its ground; a pick would also hit the shells of its air
            return true;
        pick.ClearRecords();
        if (object->PickSegment(eye, point - eye, pick) && pick.GetRecords().front().distance < farthestBlocker)
            return true;
    }
    return false;
}
