#include "effects/scene/LineOfSight.h"

#include "world/objects/ObjectClass.h"
#include "world/sets/SetClass.h"

#include <algorithm>

bool IsLineOfSightBlocked(const SetClass& set, const NiPoint3& eye, const NiPoint3& point)
{
    // As a fraction of the way. At 1, rounding would decide whether a light on a hull is hidden by that hull.
    constexpr float farthestBlocker = 0.999f;

    NiPick pick;
    pick.pickType = NiPick::PICK_FIRST;
    for (BaseObjectClass* member : set.GetObjects()) {
        auto* const object = Cast<ObjectClass>(member);
        if (!object || object->IsTypeOf(CT_BACKDROP) || object->GetNode()->IsHidden())
            continue;
        pick.ClearRecords();
        if (object->PickSegment(eye, point - eye, pick) && pick.GetRecords().front().distance < farthestBlocker)
            return true;
    }
    return false;
}
