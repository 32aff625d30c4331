#pragma once

#include <string_view>

// What a developer reads while the program runs: stderr, once the switch is on.
void DebugOutput(std::string_view text);
void SetDebugOutput(bool on);
