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

// Also of a class, or of a function that a decorator has replaced by an object. Null if there is none.
static ScriptRef GetModuleName(PyObject* callable)
{
    ScriptRef name = ScriptRef::Take(PyObject_GetAttrString(callable, "__module__"));
    PyErr_Clear();
    return name && PyUnicode_Check(name.Get()) ? name : ScriptRef();
}

bool IsCallableByName(PyObject* callable)
{
    if (PyMethod_Check(callable))
        callable = PyMethod_GET_FUNCTION(callable);
    if (PyFunction_Check(callable))
        return AreGlobalsOfGame(PyFunction_GET_GLOBALS(callable));

    const ScriptRef name = GetModuleName(callable);
    if (!name || PyUnicode_CompareWithASCIIString(name.Get(), "App") == 0)
        return false;
    PyObject* const module = PyDict_GetItemWithError(PyImport_GetModuleDict(), name.Get());
    return module && PyModule_Check(module) && AreGlobalsOfGame(PyModule_GetDict(module));
}

bool IsForPlayerOnly(PyObject* function)
{
    const ScriptRef module = GetModuleName(function);
    const std::string_view name = ScriptConvert::Utf8Of(module.Get());
    return name.starts_with("MainMenu.") || name.starts_with("Multiplayer.") || name == "SimpleAPI";
}
