#include "geometry/ClosedHull.h"

#include "engine/scene/NiPick.h"
#include "geometry/OBBModel.h"

bool ClosedHull::Contains(const NiPoint3& place) const
{
    // Away from the middle, where there is least to meet, but along no edge that a shipwright would draw.
    constexpr NiPoint3 aside{0.03271f, 0.05347f, 0.07792f};
    const NiPoint3 direction = (place - model.GetWorldBox().center).Unitized() + aside;
    NiPick pick;
    pick.pickType = NiPick::PICK_FIRST;
    return model.PickRay(place, direction, pick) && pick.GetRecords().front().normal.Dot(direction) > 0;
}
