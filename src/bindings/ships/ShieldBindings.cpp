/*
 * Exposes a ship's shields to scripts: the names of the facings as constants, and methods to read
 * and change the shields, all in one table that AddShieldBindings registers.
 */
#include "bindings/ships/SubsystemBindings.h"
#include "ships/subsystems/ShieldClass.h"

namespace Bindings {

// GetNumShields and GetOppositeShield need nothing from a particular object, yet they are entered
// as methods, so each lambda takes a ShieldClass that it ignores. Scripts therefore call them on a
// shield object like the rest. The count can be had in two ways, as the constant NUM_SHIELDS and
// through GetNumShields, and both come from the same C++ value.
constexpr ScriptFunction shieldClassFunctions[] = {
    createSubsystem<ShieldClass>,
    {"NO_SHIELD", ShieldClass::NO_SHIELD},
    {"FRONT_SHIELDS", ShieldClass::FRONT_SHIELDS},
    {"REAR_SHIELDS", ShieldClass::REAR_SHIELDS},
    {"TOP_SHIELDS", ShieldClass::TOP_SHIELDS},
    {"BOTTOM_SHIELDS", ShieldClass::BOTTOM_SHIELDS},
    {"LEFT_SHIELDS", ShieldClass::LEFT_SHIELDS},
    {"RIGHT_SHIELDS", ShieldClass::RIGHT_SHIELDS},
    {"NUM_SHIELDS", ShieldClass::NUM_SHIELDS},
    method<+[](const ShieldClass&) { return ShieldClass::NUM_SHIELDS; }>("GetNumShields"),
    method<+[](const ShieldClass&, std::int32_t facing) { return ShieldClass::GetOppositeShield(facing); }>(
        "GetOppositeShield"),
    method<&ShieldClass::GetProperty>("GetProperty"),
    method<&ShieldClass::GetCurShields>("GetCurShields"),
    method<&ShieldClass::SetCurShields>("SetCurShields"),
    method<&ShieldClass::GetMaxShields>("GetMaxShields"),
    method<&ShieldClass::GetShieldChargePerSecond>("GetShieldChargePerSecond"),
    method<&ShieldClass::BoostShield>("BoostShield"),
    method<&ShieldClass::RedistributeShields>("RedistributeShields"),
    method<&ShieldClass::GetShieldPercentage>("GetShieldPercentage"),
    method<&ShieldClass::GetSingleShieldPercentage>("GetSingleShieldPercentage"),
    method<&ShieldClass::GetShieldWatcher>("GetShieldWatcher"),
    method<&ShieldClass::IsShieldBreached>("IsShieldBreached"),
    method<&ShieldClass::IsAnyShieldBreached>("IsAnyShieldBreached"),
    method<&ShieldClass::IsShieldDamaged>("IsShieldDamaged"),
    method<&ShieldClass::SetShieldDamaged>("SetShieldDamaged"),
    method<&ShieldClass::GetShieldGlowColor>("GetShieldGlowColor"),
    method<&ShieldClass::GetShieldGlowDecay>("GetShieldGlowDecay"),
};

void AddShieldBindings() { AddClass(scriptClass<ShieldClass>(shieldClassFunctions)); }

} // namespace Bindings
