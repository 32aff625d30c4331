#pragma once

#include <string_view>

// Validates a pickle before the interpreter reads it: only opcodes that our pickler writes, every string within bounds,
// memo entries in order. The interpreter trusts the sizes in a pickle, so a damaged one could exhaust memory.
bool IsWellFormedPickle(std::string_view text);
