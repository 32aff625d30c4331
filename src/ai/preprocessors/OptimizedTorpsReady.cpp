/*
 * Builds a condition from script arguments and derives its status from a fixed choice of torpedo
 * tubes. Create checks the arguments, WatchTubes picks the tubes and registers them with the event
 * handler, and a first Evaluate sets the status from their present state.
 */
#include <Python.h>

#include "ai/preprocessors/OptimizedTorpsReady.h"

#include "ai/preprocessors/PreprocessorSettings.h"
#include "ships/ShipClass.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TorpedoTube.h"
#include "world/sets/SetManager.h"

#include <algorithm>

constexpr float MIN_TUBE_COSINE = 0.66f; // about 49 degrees off the direction

// A tube needs a parent system, and a disabled system blocks all its tubes even if they are
// loaded.
static bool IsReadyToFire(const TorpedoTube* tube)
{
    const ShipSubsystem* const system = tube ? tube->GetParentSubsystem() : nullptr;
    return system && !system->IsDisabled() && !tube->IsDisabled() && tube->GetNumReady() > 0;
}

RKCondition* OptimizedTorpsReady::Create(PyObject* arguments)
{
    const auto getArgument = [arguments](Py_ssize_t index) {
        // PyTuple_GET_ITEM does not check the index, so a missing argument is turned into a null
        // reference here.
        return ScriptRef::Share(index < PyTuple_GET_SIZE(arguments) ? PyTuple_GET_ITEM(arguments, index) : nullptr);
    };
    const ScriptRef name = getArgument(2), point = getArgument(3);
    const auto shipName = name && PyUnicode_Check(name.Get()) ? ScriptCalls::ToText(name.Get()) : std::nullopt;
    const RKPoint3* const direction = SettingsReader::ToObject<RKPoint3>(point);
    // The direction may be missing, but an argument of another type is refused.
    if (!shipName || (point && !direction))
        return nullptr;

    auto* const condition = new OptimizedTorpsReady;
    condition->eventHandler = std::make_unique<OTREventHandler>(*condition);
    // If the ship is not found or no direction is given, the condition is still created. It then
    // has no tubes, and Evaluate gives false.
    if (ShipClass* const ship = g_kSetManager.FindObject<ShipClass>(*shipName); ship && direction)
        condition->WatchTubes(*ship, *direction);
    condition->Evaluate();
    return condition;
}

void OptimizedTorpsReady::WatchTubes(ShipClass& ship, const NiPoint3& direction)
{
    const TorpedoSystem* const system = ship.GetTorpedoSystem();
    if (!system)
        return;
    eventHandler->WatchShip(ship);
    for (const auto& child : system->GetChildSubsystems())
        if (auto* const tube = Cast<TorpedoTube>(child.get());
            tube && tube->GetDirection().Dot(direction) > MIN_TUBE_COSINE) {
            eventHandler->WatchTube(*tube);
            tubes.emplace_back(tube);
        }
}

void OptimizedTorpsReady::Evaluate() { SetStatus(std::ranges::any_of(tubes, IsReadyToFire)); }

void OptimizedTorpsReady::Fields(Record& record)
{
    RKCondition::Fields(record);
    record.Owned(eventHandler);
    if (!eventHandler)
        record.Fail();
    record.List(tubes, [&](ObjRef<TorpedoTube>& tube) { record.Ref(tube); }, 4);
}
