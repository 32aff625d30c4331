/*
 * Exposes the repair subsystem to scripts through one table, registered by AddRepairBindings.
 */
#include "bindings/ships/SubsystemBindings.h"
#include "ships/properties/RepairSubsystemProperty.h"
#include "ships/subsystems/RepairSubsystem.h"

namespace Bindings {

// AddToRepairList goes through a lambda because the C++ method takes only the damaged subsystem,
// while scripts may pass one more value.
constexpr ScriptFunction repairFunctions[] = {
    createSubsystem<RepairSubsystem>,
    method<&RepairSubsystem::GetProperty>("GetProperty"),
    method<&RepairSubsystem::AddSubsystem>("AddSubsystem"),
    // The flag has no effect.
    method<+[](RepairSubsystem& system, ShipSubsystem* damaged, bool) { return system.AddToRepairList(damaged); }>(
        "AddToRepairList", false),
    method<&RepairSubsystem::IsBeingRepaired>("IsBeingRepaired"),
};

void AddRepairBindings() { AddClass(scriptClass<RepairSubsystem>(repairFunctions)); }

} // namespace Bindings
