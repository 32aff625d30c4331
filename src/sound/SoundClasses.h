#pragma once

#include "framework/objects/ClassTable.h"

// The sound classes, for the class table.
std::span<const ClassRecord* const> SoundClasses();
