#pragma once

#include "geometry/HullVolume.h"

class OBBModel;

// A point-in-mesh test for a closed model: a ray from an inner point hits a back face first.
class ClosedHull : public HullVolume {
public:
    explicit ClosedHull(const OBBModel& model_) : model(model_) {} // which outlives it
    bool Contains(const NiPoint3& place) const override;

private:
    const OBBModel& model;
};
