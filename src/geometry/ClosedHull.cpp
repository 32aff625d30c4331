#include "geometry/ClosedHull.h"

#include "engine/scene/NiPick.h"
#include "geometry/OBBModel.h"

bool ClosedHull::Contains(const NiPoint3& place) const
{
    // Roughly away from the centre, where there is least to hit, but skewed so that it runs along no modelled edge.
    constexpr NiPoint3 aside{0.03271f, 0.05347f, 0.07792f};
    const NiPoint3 direction = (place - model.GetWorldBox().center).Unitized() + aside;
    NiPick pick;
    pick.pickType = NiPick::PICK_FIRST;
    return model.PickRay(place, direction, pick) && pick.GetRecords().front().normal.Dot(direction) > 0;
}
