// The events that drive the PlayerSensorTracker. They are handled by the sensors of the player's ship.

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/PlayerSensorTracker.h"

void SensorSubsystem::FollowPlayer()
{
    g_kEventManager.AddBroadcastHandler(ET_SET_PLAYER, nullptr, HandlerName<&SensorSubsystem::HandleSetPlayer>());
}

// Moves the tracking from the old player's sensors to the new ones. An event of another kind
// changes nothing, but one whose value is null, no ship, or a ship without sensors leaves the
// tracker with no player's sensors at all. The previous sensors stop before the new ones start, so
// setting the same ship again leaves one set of handlers and one timer.
void SensorSubsystem::HandleSetPlayer(RKObject*, RKEvent* event)
{
    const auto* const change = Cast<RKObjPtrEvent>(event);
    if (!change)
        return;
    const auto* const ship = Cast<ShipClass>(change->GetValue().Get());
    SensorSubsystem* const sensors = ship ? ship->GetSensorSubsystem() : nullptr;

    PlayerSensorTracker& tracker = PlayerSensorTracker::Get();
    if (SensorSubsystem* const previous = tracker.GetPlayerSensors())
        previous->StopTracking();
    tracker.SetPlayerSensors(sensors);
    if (sensors)
        sensors->StartTracking();
}

// StartTracking and StopTracking both walk this one list, so a handler added here is also removed
// again when the player changes ship.
void SensorSubsystem::ForEachTrackingHandler(auto visit)
{
    visit(ET_ENTERED_SET, HandlerName<&SensorSubsystem::HandleEnterSet>());
    visit(ET_EXITED_SET, HandlerName<&SensorSubsystem::HandleExitSet>());
    visit(ET_SENSORS_SHIP_IDENTIFIED, HandlerName<&SensorSubsystem::HandleShipIdentified>());
    visit(ET_DECLOAK_COMPLETED, HandlerName<&SensorSubsystem::HandleShipDecloaked>());
}

void SensorSubsystem::StartTracking()
{
    ForEachTrackingHandler(
        [this](std::int32_t type, const char* name) { g_kEventManager.AddBroadcastHandler(type, this, name); });
    ArmScanTimer();
}

void SensorSubsystem::StopTracking()
{
    ForEachTrackingHandler(
        [this](std::int32_t type, const char* name) { g_kEventManager.RemoveBroadcastHandler(type, this, name); });
    // A scan event that already waits for delivery is out of the timer's reach, so it is removed
    // separately.
    g_kEventManager.RemoveEventsForDestination(this, ET_SENSORS_PERIODIC_SCAN);
    g_kTimerManager.DeleteTimer(scanTimer.GetID());
}

// Replaces a pending timer, so that a scan event from a script does not start a second series.
void SensorSubsystem::ArmScanTimer()
{
    g_kTimerManager.DeleteTimer(scanTimer.GetID());
    // The timer fires once and each scan arms the next. The interval counts from the handling of
    // the last event: a scan at 10.3 seconds puts the next at 11.3.
    scanTimer =
        g_kTimerManager.SendAt(gameClock.gameTime + SCAN_INTERVAL, NewEvent(ET_SENSORS_PERIODIC_SCAN, this, this));
}

void SensorSubsystem::HandlePeriodicScanEvent(RKEvent* event)
{
    // Scan events sent to any other ship's sensors neither scan nor start a series, but still go
    // on to the next handler.
    if (PlayerSensorTracker& tracker = PlayerSensorTracker::Get(); tracker.GetPlayerSensors() == this) {
        tracker.PeriodicScan();
        ArmScanTimer();
    }
    CallNextHandler(event);
}

void SensorSubsystem::HandleEnterSet(RKEvent* event)
{
    auto* const object = Cast<PhysicsObjectClass>(event->GetDestination());
    if (!object)
        return;
    // The stored proximities were measured in the set that the player left, so they go, and the
    // next scan measures anew. Any other arrival is handed to the tracker at once instead of
    // waiting for that scan.
    if (object == GetParentShip())
        PlayerSensorTracker::Get().ClearProximities();
    else
        PlayerSensorTracker::Get().UpdateObject(*object);
}

void SensorSubsystem::HandleExitSet(RKEvent* event)
{
    const auto* const object = Cast<ObjectClass>(event->GetDestination());
    if (!object)
        return;
    PlayerSensorTracker& tracker = PlayerSensorTracker::Get();
    // The player's departure ends every pending identification, another object's departure only
    // its own.
    if (object == GetParentShip()) {
        tracker.CancelAllIdentifications();
        tracker.ClearProximities();
    } else {
        tracker.CancelIdentification(*object);
    }
}

void SensorSubsystem::HandleShipIdentified(RKEvent* event)
{
    const auto* const report = Cast<RKObjPtrEvent>(event);
    if (const auto* const object = report ? Cast<ObjectClass>(report->GetValue().Get()) : nullptr)
        PlayerSensorTracker::Get().CompleteIdentification(*object);
}

// A ship that has just left the set counts as near until the next scan.
void SensorSubsystem::HandleShipDecloaked(RKEvent* event)
{
    auto* const ship = Cast<ShipClass>(event->GetDestination());
    // A destination that is no ship gives null, which is never near, so the first test keeps null
    // away from the calls behind it.
    if (IsObjectNear(ship) && GetParentShip()->SharesSetWith(ship))
        IdentifyObject(ship);
}

ClassHandlers SensorSubsystem::Handlers()
{
    // The unbound handlers name no event type here; FollowPlayer and ForEachTrackingHandler
    // register them as broadcast handlers.
    return {
        On<&SensorSubsystem::HandlePeriodicScanEvent>(ET_SENSORS_PERIODIC_SCAN,
                                                      "SensorSubsystem::HandlePeriodicScanEvent"),
        Unbound<&SensorSubsystem::HandleSetPlayer>("SensorSubsystem::HandleSetPlayer"),
        Unbound<&SensorSubsystem::HandleEnterSet>("SensorSubsystem::HandleEnterSet"),
        Unbound<&SensorSubsystem::HandleExitSet>("SensorSubsystem::HandleExitSet"),
        Unbound<&SensorSubsystem::HandleShipIdentified>("SensorSubsystem::HandleShipIdentified"),
        Unbound<&SensorSubsystem::HandleShipDecloaked>("SensorSubsystem::HandleShipDecloaked"),
    };
}
