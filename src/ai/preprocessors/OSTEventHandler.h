#pragma once

#include "framework/events/RKEventHandlerObject.h"

class ObjectClass;
class ObjectGroup;
class OptimizedSelectTarget;
class ShipClass;

// Receives events for an OptimizedSelectTarget, which owns it and cannot receive any itself. Its subscriptions end with
// it, and after a load they come back with the event manager.
class OSTEventHandler : public RKEventHandlerObject {
    RK_CLASS(OSTEventHandler, RKEventHandlerObject, CT_OST_EVENT_HANDLER, Creatable{})

    explicit OSTEventHandler(std::int32_t id = 0) : RKEventHandlerObject(id) {}
    explicit OSTEventHandler(const OptimizedSelectTarget& node);

    void WatchGroup(ObjectGroup& group);
    void WatchShip(ShipClass& ship);
    void WatchTarget(ObjectClass* newTarget); // in place of the previous one; null for none

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    OptimizedSelectTarget* GetNode() const;
    void ForceUpdate() const;

    // Saved games know each handler by its own name, so the first four cannot be one method.
    void TargetListChanged(RKEvent*) { ForceUpdate(); }
    void TargetEnteredSet(RKEvent*) { ForceUpdate(); }
    void OurShipEnteredSet(RKEvent*) { ForceUpdate(); }
    void TargetGone(RKEvent*) { ForceUpdate(); }
    void ObjectDecloaked(RKEvent* event);
    void DamageEvent(RKEvent* event);

    std::int32_t nodeID = 0;
    ObjRef<ObjectClass> target;
};
