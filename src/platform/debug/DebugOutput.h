#pragma once

#include <string_view>

// What a developer reads while the program runs: stderr, once the switch is on. DEBUG_OUTPUT=1 in the environment has
// it on from the start.
void DebugOutput(std::string_view text);
void SetDebugOutput(bool on);
