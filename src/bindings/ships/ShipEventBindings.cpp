/*
 * Gives scripts the accessors of two event classes: the exploding-object event has getters and
 * setters, the warp event getters only.
 */
#include "script/binding/Bindings.h"
#include "ships/ObjectExplodingEvent.h"
#include "ships/WarpEvent.h"

namespace Bindings {

constexpr ScriptFunction objectExplodingEventFunctions[] = {
    method<&ObjectExplodingEvent::GetFiringPlayerID>("GetFiringPlayerID"),
    method<&ObjectExplodingEvent::SetFiringPlayerID>("SetFiringPlayerID"),
    method<&ObjectExplodingEvent::GetLifetime>("GetLifetime"),
    method<&ObjectExplodingEvent::SetLifetime>("SetLifetime"),
};

// The lambda around GetExitPoint has a deduced return type, which drops a reference, so the
// binding receives the exit point by value.
constexpr ScriptFunction warpEventFunctions[] = {
    method<&WarpEvent::GetDestinationSetName>("GetDestinationSetName"),
    method<&WarpEvent::GetPlacementName>("GetPlacementName"),
    method<+[](const WarpEvent& event) { return event.GetExitPoint(); }>("GetExitPoint"),
    method<&WarpEvent::GetDuration>("GetDuration"),
};

void AddShipEventBindings()
{
    AddClass(scriptClass<ObjectExplodingEvent>(objectExplodingEventFunctions));
    AddClass(scriptClass<WarpEvent>(warpEventFunctions));
}

} // namespace Bindings
