#pragma once

#include "framework/objects/ClassTable.h"

#include <span>

// The classes of movies and credits, for the class table.
std::span<const ClassRecord* const> MovieClasses();
