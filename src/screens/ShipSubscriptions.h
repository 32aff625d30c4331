#pragma once

#include "framework/events/FloatRangeWatcher.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/RKEventHandlerObject.h"

#include <array>
#include <string>
#include <vector>

class EnergyWeapon;
class RKTimer;
class ShieldClass;
class ShipSubsystem;

// The broadcast handlers, timers and range checks that a panel has registered to follow one ship. `Clear` removes them
// from the objects at which they were registered, whichever ship the panel shows by then and whether or not that ship
// still exists. Destruction does the same.
//
//   subscriptions.Clear();
//   subscriptions.Listen<&Panel::HandleDamage>(ET_SUBSYSTEM_DAMAGED, ship);
//   subscriptions.SendEvery(1, ET_PANEL_REFRESH);
//
// The panel names it in its `Fields`, so that it can also remove what was registered before a save.
class ShipSubscriptions {
public:
    explicit ShipSubscriptions(RKEventHandlerObject& panel_) : panel(panel_) {}
    ~ShipSubscriptions() { Clear(); }
    ShipSubscriptions(const ShipSubscriptions&) = delete;
    ShipSubscriptions& operator=(const ShipSubscriptions&) = delete;

    // Calls the panel's handler for the events that are sent to `target`, which may be ANY_TARGET. Null is ignored.
    template <auto Handler> void Listen(std::int32_t eventType, RKEventHandlerObject* target)
    {
        AddHandler(eventType, HandlerName<Handler>(), target);
    }
    // Sends the panel an event at this interval, in seconds of game time. The first comes after one interval.
    void SendEvery(float interval, std::int32_t eventType);
    // Sends the subsystem's ship an event whenever a level empties or crosses a multiple of 5 %, in either direction.
    void WatchLevels(ShieldClass& shields, std::int32_t eventType); // each facing, and the weakest
    void WatchCharge(EnergyWeapon& weapon, std::int32_t eventType);

    void Clear();
    void Fields(Record& record);

private:
    static constexpr std::size_t THRESHOLDS = 21;

    struct Listener {
        std::int32_t eventType = 0;
        std::string name;
        bool isForAnyTarget = false;
        ObjRef<RKEventHandlerObject> target;
    };
    struct WatchedLevel {
        ObjRef<ShipSubsystem> subsystem;
        std::int32_t index = 0; // of a shield generator's watcher
        std::array<FloatRangeWatcher::RangeID, THRESHOLDS> checks{};

        FloatRangeWatcher* FindWatcher() const;
    };

    void AddHandler(std::int32_t eventType, const char* name, RKEventHandlerObject* target);
    void Watch(ShipSubsystem& subsystem, std::int32_t index, std::int32_t eventType);

    RKEventHandlerObject& panel;
    std::vector<Listener> listeners;
    std::vector<ObjRef<RKTimer>> timers;
    std::vector<WatchedLevel> levels;
};
