#pragma once

#include "framework/actions/TruthTable.h"

struct _object;

// Lets a script's function fill a truth table: it gets a 0 or 1 for each condition. A result outside 0 to
// `largest` counts as `otherwise`, and so does a failure, which is not reported. For use at once: it only borrows the
// function.
TruthTable::Question ScriptQuestion(_object* function, std::int8_t largest, std::int8_t otherwise);
