#pragma once

#include "world/objects/ObjectClass.h"

// A ship has reached a placement, or is to go there.
class WaypointEvent : public RKEvent {
    RK_CLASS(WaypointEvent, RKEvent, CT_WAYPOINT_EVENT, Creatable{})
    using RKEvent::RKEvent;

    ObjectClass* GetPlacement() const { return placement; }
    void SetPlacement(ObjectClass* newPlacement) { placement = newPlacement; }

    void Fields(Record& record) override; // messages leave it out

private:
    ObjRef<ObjectClass> placement;
};
