/*
 * Writes text to stderr as it comes, adding no line end, while a switch is on.
 */
#include "platform/debug/DebugOutput.h"

#include <cstdio>
#include <cstdlib>

// Only its presence counts: DEBUG_OUTPUT=0 switches it on too.
static bool debugOutputOn = std::getenv("DEBUG_OUTPUT") != nullptr;

void SetDebugOutput(bool on) { debugOutputOn = on; }

void DebugOutput(std::string_view text)
{
    if (debugOutputOn)
        std::fwrite(text.data(), 1, text.size(), stderr);
}
