#pragma once

#include "engine/math/NiPoint2.h"

#include <cstdint>

class ShipClass;

// The icons of ships on the panels: one for each species, drawn for each width of the screen.
namespace Silhouette {

inline constexpr const char* GROUP = "ShipIcons";

// The ship's species. If that has no icon, the number of the one that stands for any ship.
std::int32_t GetNumber(const ShipClass& ship);
NiPoint2 GetSize(const ShipClass& ship); // in fractions of the screen

// Hardpoints give positions in pixels of the ship's icon: of that for a screen 1024 pixels wide, unless one serves all
// screens. This converts them to fractions of the present screen.
NiPoint2 ToScreen(const ShipClass& ship, NiPoint2 pixels);

} // namespace Silhouette
