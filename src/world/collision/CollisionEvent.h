#pragma once

#include "engine/math/NiPoint3.h"
#include "framework/events/RKEvent.h"

#include <vector>

// Two hulls have collided. Each object gets one such event, with the other as its source.
class CollisionEvent : public RKEvent {
    RK_CLASS(CollisionEvent, RKEvent, CT_COLLISION_EVENT, Creatable{})
    using RKEvent::RKEvent;

    // Where they touched, in the world: one point, or the two that lie farthest apart.
    const std::vector<NiPoint3>& GetPoints() const { return points; }
    void SetPoints(std::vector<NiPoint3> newPoints) { points = std::move(newPoints); }
    float GetCollisionForce() const { return force; } // of the blow that the object took
    void SetCollisionForce(float newForce) { force = newForce; }

    // Messages carry the points in the destination's space. This transforms those of a received event into world space.
    void PointsToWorld();
    void Fields(Record& record) override;

private:
    void PointsOfMessage(Record& record);

    std::vector<NiPoint3> points;
    float force = 0;
};
