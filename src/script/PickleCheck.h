#pragma once

#include <string_view>

// Whether a pickle is whole: only the steps that our pickler writes, each text inside it, each object numbered in its
// turn. The interpreter believes what a pickle says of sizes; a damaged one could have it ask for all memory.
bool IsWellFormedPickle(std::string_view text);
