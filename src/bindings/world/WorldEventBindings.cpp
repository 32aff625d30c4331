#include "script/binding/Bindings.h"
#include "world/WaypointEvent.h"
#include "world/collision/ProximityEvent.h"

namespace Bindings {

static constexpr ScriptFunction proximityEventFunctions[] = {
    method<&ProximityEvent::GetProximityCheck>("GetProximityCheck"),
    method<&ProximityEvent::SetProximityCheck>("SetProximityCheck"),
    method<&ProximityEvent::GetObject>("GetObject"),
    method<&ProximityEvent::SetObject>("SetObject"),
};

static constexpr ScriptFunction waypointEventFunctions[] = {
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
