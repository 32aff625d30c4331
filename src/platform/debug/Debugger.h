#pragma once

// Stops the program where it stands, for a debugger to look at it. Nothing happens when none is attached.
void StopInDebugger();
