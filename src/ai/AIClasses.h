#pragma once

#include "framework/objects/ClassTable.h"

#include <span>

// The AI's framework objects, for the class table. The nodes of AI trees are not among them; see AIKinds.h.
std::span<const ClassRecord* const> AIClasses();
