#pragma once

#include "framework/objects/ClassTable.h"

#include <span>

// The interface toolkit's classes, for the class table.
std::span<const ClassRecord* const> UIClasses();
