#pragma once

#include "framework/events/TimeSliceProcess.h"
#include "script/PyEmbed.h"

#include <optional>

// Time-sliced work of a script: calls a method of its object with the deadline, for as long as that object lives.
class PythonMethodProcess : public TimeSliceProcess {
public:
    static constexpr ClassRecord ms_RTTI{{"PythonMethodProcess", &TimeSliceProcess::ms_RTTI}};

    void SetInstance(_object* scriptObject, const char* method); // null: the method stays as it is
    void SetFunction(const char* method);

    void Update(double deadline) override;

    // For saved games: a tuple of instance, method, priority, delay, clock and last run, and a new process made from
    // it.
    _object* GetState() const;
    static PythonMethodProcess* CreateFromState(_object* state); // null, with a Python error set, if it does not fit

private:
    WeakScriptRef instance;
    std::optional<ScriptName> function;
};
