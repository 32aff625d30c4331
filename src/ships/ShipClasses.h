#pragma once

#include "framework/objects/ClassTable.h"

#include <span>

// The classes of ships, their subsystems and weapons, for the class table.
std::span<const ClassRecord* const> ShipClasses();
