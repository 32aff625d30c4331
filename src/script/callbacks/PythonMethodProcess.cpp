#include "script/callbacks/PythonMethodProcess.h"

void PythonMethodProcess::SetInstance(_object* scriptObject, const char* method)
{
    instance = WeakScriptRef(scriptObject);
    if (method)
        SetFunction(method);
}

void PythonMethodProcess::SetFunction(const char* method)
{
    function.reset();
    if (method)
        function.emplace(method);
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
