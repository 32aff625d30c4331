#include <Python.h>

#include "script/CallableByName.h"

#include "script/PyEmbed.h"
#include "script/binding/ScriptFunction.h"
#include "script/sandbox/SecureLevel.h"

// Modules that are part of the interpreter have no file.
static bool AreGlobalsOfGame(PyObject* globals)
{
    static const ScriptName fileName("__file__");
    PyObject* const file = PyDict_GetItemWithError(globals, fileName.Get());
    return file && !SecureLevel::IsInLibrary(ScriptConvert::Utf8Of(file));
}

bool IsCallableByName(PyObject* callable)
{
    if (PyMethod_Check(callable))
        callable = PyMethod_GET_FUNCTION(callable);
    if (PyFunction_Check(callable))
        return AreGlobalsOfGame(PyFunction_GET_GLOBALS(callable));

    // A class, or a function that a decorator has replaced by an object.
    const ScriptRef name = ScriptRef::Take(PyObject_GetAttrString(callable, "__module__"));
    PyErr_Clear();
    if (!name || !PyUnicode_Check(name.Get()) || PyUnicode_CompareWithASCIIString(name.Get(), "App") == 0)
        return false;
    PyObject* const module = PyDict_GetItemWithError(PyImport_GetModuleDict(), name.Get());
    return module && PyModule_Check(module) && AreGlobalsOfGame(PyModule_GetDict(module));
}
