#pragma once

#include "framework/RKModule.h"

// Every part of the program that starts, ticks and stops, in the one order in which they do.
std::span<RKModule* const> AllModules();

// Enters the classes of all rooms into the class table. False, after one line on stderr, when two of them share a
// number or a name: the program cannot start then.
bool EnterAllClasses();

// Starts the program, up to the first frame: classes, script functions, modules. False after a line on stderr that says
// why it cannot; nothing is left running then. Once in a process.
bool StartModules();
void StopModules();
