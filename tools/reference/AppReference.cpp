// Writes the reference of the script functions; run it in game/:  appreference <AppReference.py> <App.pyi>

#include <Python.h>

#include "app/Modules.h"
#include "bindings/AllBindings.h"
#include "platform/files/File.h"
#include "script/RKPythonModule.h"
#include "script/ScriptRef.h"

#include <cstdio>
#include <optional>
#include <string>

// The script leaves the text in its variable `reference`.
static std::optional<std::string> RunScript(const std::string& source)
{
    const ScriptRef names = ScriptRef::Take(PyDict_New());
    PyDict_SetItemString(names.Get(), "__builtins__", PyEval_GetBuiltins());
    // One dictionary serves as globals and locals, so what the script assigns at its top level is
    // found by the lookup below.
    const ScriptRef done = ScriptRef::Take(PyRun_String(source.c_str(), Py_file_input, names.Get(), names.Get()));
    PyObject* const reference = done ? PyDict_GetItemString(names.Get(), "reference") : nullptr;
    const char* const text = reference ? PyUnicode_AsUTF8(reference) : nullptr;
    // The text belongs to the Python string, which the dictionary keeps alive. Returning it copies
    // it into a std::string before names lets go.
    if (text)
        return text;
    PyErr_Print();
    return std::nullopt;
}

int main(int count, char** words)
{
    const std::optional<std::string> source = count == 3 ? ReadFile(words[1]) : std::nullopt;
    if (!source) {
        std::fputs("Usage: appreference <AppReference.py> <App.pyi>\n", stderr);
        return 2;
    }
    if (!EnterAllClasses())
        return 1;
    AddAllBindings();
    RKPythonModule::Get().Initialize();
    const std::optional<std::string> reference = RunScript(*source);
    // If the script fails, ReplaceFile is not called and the old reference stays as it was. The
    // exit code is then 1, against 2 for a wrong call or an unreadable script.
    return reference && ReplaceFile(words[2], *reference) ? 0 : 1;
}
