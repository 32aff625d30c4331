#include "script/binding/ScriptTable.h"
#include "ships/ObjectExplodingEvent.h"
#include "ships/WarpEvent.h"

namespace Bindings {

static constexpr ScriptFunction objectExplodingEventFunctions[] = {
    method<&ObjectExplodingEvent::GetFiringPlayerID>("GetFiringPlayerID"),
    method<&ObjectExplodingEvent::SetFiringPlayerID>("SetFiringPlayerID"),
    method<&ObjectExplodingEvent::GetLifetime>("GetLifetime"),
    method<&ObjectExplodingEvent::SetLifetime>("SetLifetime"),
};
extern constinit const ScriptClass objectExplodingEventScript =
    scriptClass<ObjectExplodingEvent>(objectExplodingEventFunctions);

static constexpr ScriptFunction warpEventFunctions[] = {
    method<&WarpEvent::GetDestinationSetName>("GetDestinationSetName"),
    method<&WarpEvent::GetPlacementName>("GetPlacementName"),
    method<+[](const WarpEvent& event) { return event.GetExitPoint(); }>("GetExitPoint"),
    method<&WarpEvent::GetDuration>("GetDuration"),
};
extern constinit const ScriptClass warpEventScript = scriptClass<WarpEvent>(warpEventFunctions);

} // namespace Bindings
