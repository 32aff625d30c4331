#pragma once

struct _object;

// Creates the built-in module `nt`, the sandbox's file access: only inside the `Custom` folders of the game and of its
// scripts, at every secure level. Names take either slash and any case, and strings hold one byte per character.
_object* MakeNtModule();
