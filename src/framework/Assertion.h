#pragma once

// For developers: says that something is not as it must be, and lets them choose. Where nobody can answer, the program
// goes on at once.

// True for "Debug", and when nobody was asked. "Ignore always" sets the flag, which the caller keeps and looks at next
// time; "Exit" ends the process.
bool AssertFailed(const char* expression, const char* message, const char* file, int line, bool& ignoreAlways);

using AssertHandler = bool (*)(const char* expression, const char* message, const char* file, int line,
                               bool& ignoreAlways);
void SetAssertHandler(AssertHandler handler); // null: the usual one again
// In full screen the game's window makes room for the question.
void SetAssertMinimize(bool on);
