/*
 * Runs the embedded Python texts in one private dictionary and later calls the functions they
 * defined there. RunHostScripts must succeed before CallHostScript has anything dependable to
 * find.
 */
#include <Python.h>

#include "script/HostScripts.h"

#include "script/PyEmbed.h"

// The files' texts in the order of their names, put into the program by the build.
extern const char* const hostScriptTexts[2];

// Null until RunHostScripts fills it; until then CallHostScript gives an empty result.
static PyObject* hostNames = nullptr;

bool RunHostScripts(std::span<PyMethodDef> functions, const char* scriptFolder)
{
    hostNames = PyDict_New();
    PyDict_SetItemString(hostNames, "__builtins__", PyEval_GetBuiltins());
    PyDict_SetItemString(hostNames, "__name__", ScriptRef::Take(PyUnicode_FromString("script_host")).Get());
    PyDict_SetItemString(hostNames, "SCRIPTS", ScriptRef::Take(PyUnicode_FromString(scriptFolder)).Get());
    // The Python function keeps a pointer to its PyMethodDef, so the memory behind the span must
    // outlive these functions.
    for (PyMethodDef& function : functions)
        PyDict_SetItemString(hostNames, function.ml_name, ScriptRef::Take(PyCFunction_New(&function, nullptr)).Get());
    for (const char* text : hostScriptTexts) {
        // Globals and locals are the same dictionary, so functions of the first text are visible
        // to the second.
        const ScriptRef done = ScriptRef::Take(PyRun_String(text, Py_file_input, hostNames, hostNames));
        if (PyEmbed_CheckError())
            return false;
    }
    return true;
}

ScriptRef CallHostScript(const char* function, PyObject* first, PyObject* second, PyObject* third)
{
    PyObject* callable = hostNames ? PyDict_GetItemString(hostNames, function) : nullptr;
    // The arguments end at the first null: with a null second argument, a third is not passed.
    return callable ? ScriptRef::Take(PyObject_CallFunctionObjArgs(callable, first, second, third, nullptr))
                    : ScriptRef();
}
