/*
 * Hands out a view of a fixed array of class records; the array is static, so the view stays valid
 * after the call.
 */
#include "script/ScriptHostClasses.h"

#include "script/callbacks/PythonMethodProcess.h"
#include "script/callbacks/RKPythonInstanceWrapper.h"
#include "script/callbacks/RKScriptAction.h"

std::span<const ClassRecord* const> ScriptHostClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &PythonMethodProcess::ms_RTTI,
        &RKPythonInstanceWrapper::ms_RTTI,
        &RKScriptAction::ms_RTTI,
    };
    // clang-format on
    return classes;
}
