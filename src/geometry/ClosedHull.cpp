#include "geometry/ClosedHull.h"

#include "engine/NiPick.h"
#include "geometry/OBBModel.h"

bool ClosedHull::Contains(const NiPoint3& place) const
{
    // Along no edge that a shipwright would draw.
    constexpr NiPoint3 direction{0.3271f, 0.5347f, 0.7792f};
    NiPick pick;
    pick.pickType = NiPick::PICK_FIRST;
    return model.PickRay(place, direction, pick) && pick.GetRecords().front().normal.Dot(direction) > 0;
}
