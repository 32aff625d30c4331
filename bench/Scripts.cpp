#include "bench/Interpreter.h"

#include "script/PyEmbed.h"
#include "script/PyEmbed_State.h"

#include "framework/streams/RKBufferStream.h"

#include "bench/Require.h"

namespace {

// Runs a line of Python a thousand times in each call; the figure is for one.
void RunLine(benchmark::State& state, const char* prepare, const char* line)
{
    StartInterpreter();
    const std::string code = std::string(prepare) + "\ndef Repeat():\n    for i in range(1000): " + line + "\n";
    Require(state, PyEmbed_RunString(code.c_str()), "the line does not compile");
    const ScriptName main("__main__"), repeat("Repeat");
    while (state.KeepRunningBatch(1000))
        Require(state, PyEmbed_CallFunction(main, repeat), "the line fails");
}
BENCHMARK_CAPTURE(RunLine, Empty, "", "pass");
BENCHMARK_CAPTURE(RunLine, Getter, "o = App.RKAttrObject()", "o.GetObjID()");
BENCHMARK_CAPTURE(RunLine, ThreeNumbers, "p = App.RKPoint3()", "p.SetXYZ(1.0, 2.0, 3.0)");
BENCHMARK_CAPTURE(RunLine, ObjectAsResult, "e = App.RKEvent_Create(); e.SetSource(e)", "e.GetSource()");
BENCHMARK_CAPTURE(RunLine, NewValue, "", "App.RKPoint3_GetModelForward()");

// What a call by names costs the program when it keeps the names.
void CallScript(benchmark::State& state)
{
    StartInterpreter();
    PyEmbed_RunString("def Nothing(): pass");
    const ScriptName main("__main__"), nothing("Nothing");
    for (auto _ : state)
        Require(state, PyEmbed_CallFunction(main, nothing), "the call fails");
}
BENCHMARK(CallScript);

// The classes, functions and constants of `App`, as at every start.
void BuildApp(benchmark::State& state)
{
    StartInterpreter();
    for (auto _ : state)
        Require(state, PyEmbed_RunString("Appc.FillApp({'__name__': 'App'})"), "the module was not filled");
}
BENCHMARK(BuildApp)->Unit(benchmark::kMillisecond);

} // namespace
