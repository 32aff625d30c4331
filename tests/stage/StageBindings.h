#pragma once

#include "script/ScriptRef.h"

class Director;
class Stage;

// Lets stories speak to the stage. Before the interpreter starts.
void AddStageBindings();

// The stage or the director as a story gets it.
ScriptRef NewPlayer(Stage& stage);
ScriptRef NewPlayer(Director& director);
