/*
 * Binds the proximity and waypoint events to scripts. Each table pairs a callable with its script
 * name, and AddWorldEventBindings registers the tables as classes. Lambdas adapt calls that need a
 * cast or a fixed signature.
 */
#include "framework/streams/RKFileStream.h"
#include "script/binding/Bindings.h"
#include "world/WaypointEvent.h"
#include "world/collision/ProximityCheck.h"
#include "world/collision/ProximityEvent.h"

namespace Bindings {

// Through a copy, so that the event keeps its own reference count whatever the stream says.
static bool ReadProximityEvent(ProximityEvent& event, RKFileStream& stream)
{
    ProximityEvent read;
    // The && stops at a failed read, so a broken stream never reaches Copy, and the script gets
    // false for either failure.
    return read.UnSerialize(stream) && event.Copy(read);
}

constexpr ScriptFunction proximityEventFunctions[] = {
    method<+[](const ProximityEvent& event) { return Cast<ProximityCheck>(event.GetProximityCheck()); }>(
        "GetProximityCheck"),
    method<&ProximityEvent::SetProximityCheck>("SetProximityCheck"),
    method<&ProximityEvent::GetObject>("GetObject"),
    method<&ProximityEvent::SetObject>("SetObject"),
    method<+[](ProximityEvent& event, RKFileStream& stream) { return event.Serialize(stream); }>("Serialize"),
    method<&ReadProximityEvent>("UnSerialize"),
    method<+[](ProximityEvent& event) { return event.CanFixupPtrs(); }>("CanFixupPtrs"),
    method<+[](ProximityEvent& event) { event.FixupPtrs(); }>("FixupPtrs"),
};

// Create stands in the table as a function, because no event exists yet when it is called; the
// others are methods and need one.
constexpr ScriptFunction waypointEventFunctions[] = {
    function<+[] { return new WaypointEvent; }>("Create"),
    method<&WaypointEvent::Copy>("Copy"),
    method<&WaypointEvent::GetPlacement>("GetPlacement"),
    method<&WaypointEvent::SetPlacement>("SetPlacement"),
};

void AddWorldEventBindings()
{
    AddClass(scriptClass<ProximityEvent>(proximityEventFunctions));
    AddClass(scriptClass<WaypointEvent>(waypointEventFunctions));
}

} // namespace Bindings
