#pragma once

#include "script/ScriptRef.h"

#include <span>

struct PyMethodDef;

// The parts of the script host that are written in Python: the module importer (ScriptImporter.py) and pickling
// (ScriptPickling.py). Their source is compiled into the program and runs in a namespace of its own.

// `functions` is what they may ask of the program.
bool RunHostScripts(std::span<PyMethodDef> functions, const char* scriptFolder);

// Calls a function of theirs; empty with an error set when it failed.
ScriptRef CallHostScript(const char* function, _object* first = nullptr, _object* second = nullptr,
                         _object* third = nullptr);
