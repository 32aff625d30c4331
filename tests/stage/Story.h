#pragma once

#include "tests/stage/Part.h"

#include <string>

class Director;
class Stage;
struct Scene;

// Parts written in Python: the functions of the scene's `story.py`, each named like its part. The game runs underneath,
// so a part may use all that the game's own scripts may, and more: files and processes are open to it.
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
// What both can do is what Stage.h and Director.h say, under the same names; StageScripts.cpp tells how it looks in
// Python. An error ends the part: one line in the log, and the whole of it in the program's output.
//
// The module stays loaded as `story`, so handlers and script actions may name its functions. Where a scene has a
// direction, that runs without the game: `App` is there, the game's own modules are not, so import these inside a part.
namespace Story {

std::unique_ptr<Part> FindPart(const Scene& scene, const std::string& name, Stage& stage);
std::unique_ptr<Part> FindDirection(const Scene& scene, Director& director);

} // namespace Story
