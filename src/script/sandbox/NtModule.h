#pragma once

struct _object;

// The interpreter's entry for the built-in module `nt`, through which scripts use files: only inside the folder
// `Custom` of the game and that of its scripts, at every secure level. Names are as everywhere in the game, with either
// slash and in any case, and texts hold one byte a character.
_object* MakeNtModule();
