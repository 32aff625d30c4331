/*
 * Drops text while the switch, off at first, is off; adds no newline.
 */
#include "platform/DebugOutput.h"

#include <cstdio>

static bool debugOutputOn = false;

void SetDebugOutput(bool on) { debugOutputOn = on; }

void DebugOutput(std::string_view text)
{
    if (debugOutputOn)
        std::fwrite(text.data(), 1, text.size(), stderr);
}
