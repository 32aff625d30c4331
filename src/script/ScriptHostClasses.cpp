#include "script/ScriptHostClasses.h"

#include "script/PythonMethodProcess.h"
#include "script/RKPythonInstanceWrapper.h"
#include "script/RKScriptAction.h"

std::span<const ClassRecord* const> ScriptHostClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &PythonMethodProcess::ms_RTTI,
        &RKPythonInstanceWrapper::ms_RTTI,
        &RKScriptAction::ms_RTTI,
    };
    return classes;
}
