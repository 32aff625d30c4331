#pragma once

#include "framework/objects/ClassTable.h"

// The classes of the game's views, for the class table.
std::span<const ClassRecord* const> ScreenClasses();
