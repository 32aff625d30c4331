#pragma once

#include <string>

// Script output, and a debug console that opens when a script has failed.
//
// `sys.stdout` and `sys.stderr` write to the process's streams and also keep the text for the in-game console.

// What has been printed since the last call; of very much only the end. Scripts get it from `sys.stdout.getvalue()`.
std::string PyEmbed_TakeOutput();

// In console mode a script's error stops the program, and lines of Python can be typed until it is told to "resume" or
// "abort". For games in a window; only where somebody can type, else errors are just printed.
void PyEmbed_SetExceptionConsoleMode(bool on);
void PyEmbed_ExceptionConsole();

// The script that runs, or else the next one, fails with a KeyboardInterrupt. For other threads than the game's: it
// waits until that script has heard of it.
void PyEmbed_Interrupt();

// Binds the two streams, once the interpreter runs.
bool PyEmbed_InstallOutput();
