#pragma once

#include "tests/stage/Part.h"

#include <string>

class Director;
class Stage;
struct Scene;

// Parts written in Python: the functions of the scenario's `story.py`, each named like its Part. The game runs
// underneath, so a Part can use everything that the game's own scripts can, and it is not sandboxed.
//
//     """The harbour lights go on one after the other."""
//     import App
//
//     def play(stage):
//         stage.Log('lights', App.NiPoint3(3, 4, 0).Length())       # values, with blanks between them
//         yield 3                                                   # ticks
//         yield 0.5                                                 # seconds
//         yield lambda: stage.HasLogged('dark'), 10.0               # until then, or the part fails
//
//     def direct(director):                                         # only where one program is not enough
//         director.Start('play', {'tick': 0.125, 'folder': 'shared'})
//
// Stage.h and Director.h describe what they can do, under the same names; StageBindings.cpp shows the Python
// signatures. An error ends the Part with one line in the log and the traceback in the process's output.
//
// The module `player`, beside this file, presses keys and clicks widgets for all stories.
//
// The module stays loaded as `story`, so handlers and script actions may name its functions. Where a scene has a
// direction, that runs without the game: `App` is there, the game's own modules are not, so import these inside a part.
namespace Story {

std::unique_ptr<Part> FindPart(const Scene& scene, const std::string& name, Stage& stage);
std::unique_ptr<Part> FindDirection(const Scene& scene, Director& director);

} // namespace Story
