#pragma once

#include "framework/RKModule.h"

// All modules, in the one order in which they start, update and stop.
std::span<RKModule* const> AllModules();

// Registers the class lists of all folders. If two classes share a type number or a name, it prints one line and
// returns false; the program cannot start then.
bool EnterAllClasses();

// Starts the program, up to the first frame: classes, script functions, modules. False after a line on stderr that says
// why it cannot; nothing is left running then. Once in a process.
bool StartModules();
void StopModules();
