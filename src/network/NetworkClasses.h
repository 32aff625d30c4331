#pragma once

#include "framework/objects/ClassTable.h"

#include <span>

// The network's classes, for the class table.
std::span<const ClassRecord* const> NetworkClasses();
