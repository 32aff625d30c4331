#pragma once

#include "framework/objects/ClassTable.h"

// The classes of this room, for the class table.
std::span<const ClassRecord* const> SoundClasses();
