#pragma once

#include "framework/objects/ClassTable.h"

// The classes of multiplayer games, for the class table.
std::span<const ClassRecord* const> MatchClasses();
