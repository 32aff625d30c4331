#pragma once

#include "framework/objects/ClassTable.h"

#include <span>

// The classes of the effects, for the class table.
std::span<const ClassRecord* const> EffectClasses();
