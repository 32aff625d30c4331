#pragma once

#include "framework/objects/ClassTable.h"

#include <span>

// The classes of sets and of what lives in them, for the class table.
std::span<const ClassRecord* const> WorldClasses();
