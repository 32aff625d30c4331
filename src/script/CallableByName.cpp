#include <Python.h>

#include "script/CallableByName.h"

#include "script/ScriptRef.h"
#include "script/binding/ScriptFunction.h"
#include "script/sandbox/SecureLevel.h"

static bool AreGlobalsOfGame(PyObject* globals)
{
    static PyObject* const fileName = PyUnicode_InternFromString("__file__");
    if (PyObject* const file = PyDict_GetItemWithError(globals, fileName))
        return !SecureLevel::IsInLibrary(ScriptConvert::Utf8Of(file));
    return globals ==
           PyModule_GetDict(PyImport_AddModule("__main__")); // modules of the interpreter have no file either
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
