/*
 * Calls a method of a script's object in each update and turns the process into a tuple and back.
 * Update does nothing while the object is gone or no method is set. GetState and CreateFromState
 * share one field order, so their format strings must change together.
 */
#include <Python.h>

#include "script/callbacks/PythonMethodProcess.h"

void PythonMethodProcess::SetInstance(_object* scriptObject, const char* method)
{
    instance = WeakScriptRef(scriptObject);
    if (method)
        SetFunction(method);
}

// Null clears the method, whereas SetInstance takes null as keeping the one that is set.
void PythonMethodProcess::SetFunction(const char* method)
{
    if (method)
        function.emplace(method);
    else
        function.reset();
}

void PythonMethodProcess::Update(double deadline)
{
    TimeSliceProcess::Update(deadline);
    const ScriptRef object = instance.Get();
    if (!object || !function)
        return;
    const ScriptName method = *function; // the script may end this process
    PyEmbed_CallMethod(object.Get(), method, static_cast<float>(deadline));
}

PyObject* PythonMethodProcess::GetState() const
{
    const ScriptRef object = instance.Get();
    // "O" takes references of its own, so the tuple outlives the local `object`.
    return Py_BuildValue("OOidid", object ? object.Get() : Py_None, function ? function->Get() : Py_None, GetPriority(),
                         GetDelay(), int{GetDelayUsesGameTime()}, GetDelayUsesGameTime() ? GetLastRunTime() : 0.0);
}

PythonMethodProcess* PythonMethodProcess::CreateFromState(PyObject* state)
{
    PyObject* object;
    const char* method;
    int row, usesGameTime;
    double seconds, lastRunTime;
    // "z" turns a None into null, so a process saved without a method comes back without one.
    if (!PyArg_ParseTuple(state, "Ozidid", &object, &method, &row, &seconds, &usesGameTime, &lastRunTime))
        return nullptr;
    auto* const process = new PythonMethodProcess;
    process->SetInstance(object, method);
    process->SetPriority(row);
    process->SetDelay(seconds);
    process->SetDelayUsesGameTime(usesGameTime);
    if (usesGameTime) // real time starts anew in each process
        process->SetLastRunTime(lastRunTime);
    return process;
}
