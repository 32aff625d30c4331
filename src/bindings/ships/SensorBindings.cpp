/*
 * Exposes the sensor subsystem to scripts, covering range, visibility, identification and probes,
 * through one table that AddSensorBindings registers.
 */
#include "bindings/ships/SubsystemBindings.h"
#include "framework/actions/RKSequence.h"
#include "ships/properties/SensorProperty.h"
#include "ships/subsystems/SensorSubsystem.h"
#include "world/objects/ObjectClass.h"

namespace Bindings {

// GetIdentificationTime returns a class constant, so its answer is the same for every sensor
// subsystem; the unused parameter is there so that scripts can call it on an object. IsObjectNear
// and IsObjectFar use false for their last argument when a script leaves it out.
constexpr ScriptFunction sensorFunctions[] = {
    createSubsystem<SensorSubsystem>,
    method<&SensorSubsystem::GetProperty>("GetProperty"),
    method<&SensorSubsystem::GetSensorRange>("GetSensorRange"),
    method<&SensorSubsystem::GetBaseSensorRange>("GetBaseSensorRange"),
    method<&SensorSubsystem::IsObjectVisible>("IsObjectVisible"),
    method<&SensorSubsystem::IsObjectNear>("IsObjectNear", false),
    method<&SensorSubsystem::IsObjectFar>("IsObjectFar", false),
    method<+[](const SensorSubsystem&) { return SensorSubsystem::IDENTIFICATION_TIME; }>("GetIdentificationTime"),
    method<&SensorSubsystem::IsObjectKnown>("IsObjectKnown"),
    method<&SensorSubsystem::IdentifyObject>("IdentifyObject"),
    method<&SensorSubsystem::ForceObjectIdentified>("ForceObjectIdentified"),
    method<&SensorSubsystem::ScanAllObjects>("ScanAllObjects"),
    method<&SensorSubsystem::AddProbe>("AddProbe"),
    method<&SensorSubsystem::GetNumProbes>("GetNumProbes"),
    method<&SensorSubsystem::SetNumProbes>("SetNumProbes"),
};

void AddSensorBindings() { AddClass(scriptClass<SensorSubsystem>(sensorFunctions)); }

} // namespace Bindings
