#pragma once

#include "framework/objects/ClassTable.h"

#include <span>

// The classes that hold script objects, for the class table.
std::span<const ClassRecord* const> ScriptHostClasses();
