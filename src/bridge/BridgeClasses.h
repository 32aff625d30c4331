#pragma once

#include "framework/objects/ClassTable.h"

#include <span>

// The classes of the bridge and its crew, for the class table.
std::span<const ClassRecord* const> BridgeClasses();
