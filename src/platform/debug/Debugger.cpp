/*
 * Raises SIGTRAP when the kernel reports a tracer for this process; without that check the signal
 * would end the program.
 */
#include "platform/debug/Debugger.h"

#include <csignal>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <string>

static bool HasDebugger()
{
    std::ifstream status("/proc/self/status");
    // The number after the name is 0 while nobody traces the process; atoi skips the tab before
    // it.
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("TracerPid:"))
            return std::atoi(line.c_str() + std::strlen("TracerPid:")) != 0;
    return false;
}

void StopInDebugger()
{
    if (HasDebugger())
        std::raise(SIGTRAP);
}
