#pragma once

#include "framework/objects/ClassTable.h"

// The game's widget classes, for the class table.
std::span<const ClassRecord* const> WidgetClasses();
