#pragma once

#include "framework/events/RKEventHandlerObject.h"

class OptimizedTorpsReady;
class ShipClass;
class TorpedoTube;

// Receives events for an OptimizedTorpsReady, which owns it and cannot receive any itself. Its subscriptions end with
// it, and after a load they come back with the event manager.
class OTREventHandler : public RKEventHandlerObject {
    RK_CLASS(OTREventHandler, RKEventHandlerObject, CT_OPT_TR_EVENT_HANDLER, Creatable{})

    explicit OTREventHandler(std::int32_t id = 0) : RKEventHandlerObject(id) {}
    explicit OTREventHandler(const OptimizedTorpsReady& owner);

    void WatchShip(ShipClass& ship);
    void WatchTube(TorpedoTube& tube);

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void Evaluate() const;

    // The events are queued, so the tubes may have changed again when one arrives: each leads to a new look at all of
    // them. Saved games know each handler by its own name, so they cannot be one method.
    void SystemDisabled(RKEvent*) { Evaluate(); }
    void SystemEnabled(RKEvent*) { Evaluate(); }
    void TorpReloaded(RKEvent*) { Evaluate(); }
    void TorpFired(RKEvent*) { Evaluate(); }

    ObjRef<OptimizedTorpsReady> condition;
};
