#pragma once

#include "framework/math/RKColorA.h"

#include <cstdint>

class ShipSubsystem;

// The icon and colour of a damaged subsystem in the damage display and on the repair buttons.
namespace SubsystemIcon {

inline constexpr const char* GROUP = "DamageIcons";

std::int32_t GetNumber(const ShipSubsystem& subsystem);   // by its kind
const RKColorA& GetColor(const ShipSubsystem& subsystem); // destroyed, disabled, or else damaged

} // namespace SubsystemIcon
