#pragma once

#include "script/ScriptRef.h"

class Director;
class Stage;

// Makes the stage available to Python stories. Call it before the interpreter starts.
void AddStageBindings();

// The stage or the director as a story gets it.
ScriptRef NewPlayer(Stage& stage);
ScriptRef NewPlayer(Director& director);
