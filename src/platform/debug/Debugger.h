#pragma once

// A breakpoint. Nothing happens if no debugger is attached.
void StopInDebugger();
