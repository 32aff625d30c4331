#pragma once

// Assertions. A failed one asks the developer what to do; where nobody can answer, the program continues at once.

// True for "Debug", and when nobody was asked. "Ignore always" sets the flag, which the caller keeps and looks at next
// time; "Exit" ends the process.
bool AssertFailed(const char* expression, const char* message, const char* file, int line, bool& ignoreAlways);

using AssertHandler = bool (*)(const char* expression, const char* message, const char* file, int line,
                               bool& ignoreAlways);
void SetAssertHandler(AssertHandler handler); // null: the usual one again
// In full screen, minimises the game's window so that the dialog can be seen.
void SetAssertMinimize(bool on);
