#pragma once

#include "geometry/HullVolume.h"

class OBBModel;

// What lies behind the faces of a model without holes: on a line from there, the nearest face is seen from behind.
class ClosedHull : public HullVolume {
public:
    explicit ClosedHull(const OBBModel& model_) : model(model_) {} // which outlives it
    bool Contains(const NiPoint3& place) const override;

private:
    const OBBModel& model;
};
