#pragma once

struct _object;

// Looks up the system functions behind the module. Call it right after Python has started; false when one is missing.
bool FindNtFunctions();

// Creates the built-in module `nt`, the sandbox's file access: only inside the `Custom` folders of the game and of its
// scripts, at every secure level. Names take either slash and any case, and strings hold one byte per character.
_object* MakeNtModule();
