#pragma once

#include <Python.h>

#include "script/binding/ScriptTable.h"

#include <string>

// The single trampoline behind all bound functions: it converts the arguments by the entry's types, calls the entry's
// stub and converts the result.

// A Python callable for one table entry. With `shadows` it returns objects as instances of their class in `App`, else
// as pointer strings. The entry must outlive it; `name` is the full name, "RKString_Find".
PyObject* NewScriptFunction(const ScriptFunction& line, const std::string& name, bool shadows);

// A function that many classes have alike; it is told whose it is. It takes one argument.
struct ClassFunctionSignature {
    const char* format; // "O", or "|l" for an optional number
    ScriptType argument, result;
};
using ClassFunction = PyObject* (*)(const NiRTTI& type, PyObject* const* given, Py_ssize_t count, bool shadows);
PyObject* NewClassFunction(ClassFunction run, const ClassFunctionSignature& signature, const NiRTTI& type,
                           const std::string& name, bool shadows);

// Calls a table entry. The name is for error messages.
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

bool FromScript(PyObject* object, const ScriptType& type, ScriptValue& value, Keeper& keeper,
                bool takesSentinels = false);
PyObject* ToScript(const ScriptValue& value, const ScriptType& type, bool shadows, bool owned = false);

} // namespace ScriptConvert
