/*
 * Places the camera at an object or moves it along a chain of waypoints, then aims it. Progress is
 * kept in the attributes: "Source" is advanced to the waypoint at which the current segment
 * starts, and "TimeAlongPath" holds the part of that segment already covered. Each update takes
 * the viewpoint first, because aiming at a target depends on it.
 */
#include "world/cameras/PlacementWatchMode.h"

#include "framework/GameClock.h"
#include "framework/math/Turn.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/placements/Waypoint.h"

PlacementWatchMode::PlacementWatchMode(std::int32_t id) : CameraMode(id)
{
    SetDefaults({
        {"Source", NO_OBJECT},
        {"PathSpeedScale", 0.2f},
        {"TimeAlongPath", 0.0f},
    });
}

void PlacementWatchMode::SetAttrID(AttributeName attribute, std::int32_t id)
{
    CameraMode::SetAttrID(attribute, id);
    if (attribute == "Source")
        SetAttrFloat("TimeAlongPath", 0);
}

void PlacementWatchMode::Update()
{
    ObjectClass* const source = GetAttrIDObject("Source");
    if (!source)
        return;
    // A waypoint without a successor is treated like any other object, which is how the ride comes
    // to rest at the end.
    const auto* waypoint = Cast<Waypoint>(source);
    const Viewpoint viewpoint = waypoint && waypoint->GetNext()
                                    ? FollowPath(*waypoint)
                                    : Viewpoint{source->GetWorldLocation(), source->GetWorldUp()};
    GetCamera()->SetTranslate(viewpoint.position);

    // When the target is gone, the camera keeps looking the way it did.
    if (const ObjectClass* target = GetAttrIDObject("Target"))
        AimCamera(target->GetWorldLocation() + GetAttrPoint("TargetOffsetWorld") - viewpoint.position, viewpoint.up);
    else if (GetAttrID("Target") == NO_OBJECT)
        AimCamera(source->GetWorldForward(), source->GetWorldUp());
}

// Returns the current point of the path and moves on by one frame.
PlacementWatchMode::Viewpoint PlacementWatchMode::FollowPath(const Waypoint& start)
{
    constexpr float MAX_SEGMENTS_PER_FRAME = 10000; // a closed path has no end to stop at
    const Waypoint* from = &start;
    float t = std::min(GetAttrFloat("TimeAlongPath"), MAX_SEGMENTS_PER_FRAME);
    // Whole segments are consumed here: 2.3 moves on by two waypoints and leaves about 0.3.
    for (; t >= 1 && from->GetNext(); t -= 1)
        from = from->GetNext();
    SetAttrIDObject("Source", from);

    const Waypoint* to = from->GetNext();
    // The time is stored after "Source", since SetAttrID resets it to 0 when "Source" changes. The
    // local t stays as it was, so the returned point belongs to the time before this step.
    SetAttrFloat("TimeAlongPath", to ? t + GetAttrFloat("PathSpeedScale") * gameClock.gameStep : t);
    const NiPoint3 up = from->GetWorldUp();
    if (!to)
        return {from->GetWorldLocation(), up};
    // Scaling the roll by t starts at this waypoint's up vector and nears the next one's as t
    // approaches 1.
    const NiPoint3 roll = Turn::Between(up, to->GetWorldUp(), from->GetWorldForward());
    return {from->GetPathPoint(t), Turn::ToMatrix(roll * t) * up};
}
