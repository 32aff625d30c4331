#pragma once

#include <Python.h>

#include "script/binding/ScriptTable.h"

#include <string>

// The one function behind all functions that scripts call: it reads the arguments by the line's types, calls the line's
// stub and turns the result into a script value.

// A script function that runs a line of a table. With `shadows` it answers objects as instances of their class in
// `App`, else as pointer texts. The line must outlive it; `name` is the whole name, "RKString_Find".
PyObject* NewScriptFunction(const ScriptFunction& line, const std::string& name, bool shadows);

// A function that many classes have alike; it is told whose it is. `arguments` says what it takes, as "O|i".
using ClassFunction = PyObject* (*)(const NiRTTI& type, PyObject* const* given, Py_ssize_t count, bool shadows);
PyObject* NewClassFunction(ClassFunction run, const char* arguments, const NiRTTI& type, const std::string& name,
                           bool shadows);

// Runs a line. The name is for its errors.
PyObject* CallScriptLine(const char* name, const ScriptFunction& line, std::span<PyObject* const> arguments,
                         bool shadows);

// The attribute that reads and writes a field of an object.
PyObject* NewScriptField(const ScriptFunction& line, const std::string& name);

// Script values to and from the program's, also for calls the other way round. An error is set when one does not fit.
namespace ScriptConvert {

// Text that had to be turned into bytes lives here until the call is over.
class Keeper {
public:
    ~Keeper()
    {
        for (int i = 0; i < count; ++i)
            Py_DECREF(kept[i]);
    }
    void Keep(PyObject* object) { kept[count++] = object; }

private:
    PyObject* kept[17];
    int count = 0;
};

// A name or path as the interpreter has it, for as long as the object lives; empty for what is no text.
std::string_view Utf8Of(PyObject* text);

bool FromScript(PyObject* object, const ScriptType& type, ScriptValue& value, Keeper& keeper);
PyObject* ToScript(const ScriptValue& value, const ScriptType& type, bool shadows, bool owned = false);

} // namespace ScriptConvert
