#pragma once

#include "framework/math/RKColorA.h"

#include <cstdint>

class ShipSubsystem;

// How the damage display and the repair buttons picture a subsystem that is not whole.
namespace SubsystemIcon {

inline constexpr const char* GROUP = "DamageIcons";

std::int32_t GetNumber(const ShipSubsystem& subsystem);   // by its kind
const RKColorA& GetColor(const ShipSubsystem& subsystem); // destroyed, disabled, or else damaged

} // namespace SubsystemIcon
