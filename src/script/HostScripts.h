#pragma once

#include "script/ScriptRef.h"

#include <span>

struct PyMethodDef;

// What of the script host itself is written in Python: how modules are found (ScriptImporter.py) and how objects are
// saved (ScriptPickling.py). The program carries the texts and runs them in a namespace of their own.

// `functions` is what they may ask of the program.
bool RunHostScripts(std::span<PyMethodDef> functions, const char* scriptFolder);

// Calls a function of theirs; empty with an error set when it failed.
ScriptRef CallHostScript(const char* function, _object* first = nullptr, _object* second = nullptr);
