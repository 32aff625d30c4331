#pragma once

#include <string_view>

// Debug logging to stderr, once it is switched on. DEBUG_OUTPUT=1 in the environment switches it on from the start.
void DebugOutput(std::string_view text);
void SetDebugOutput(bool on);
