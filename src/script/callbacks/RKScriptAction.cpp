/*
 * Makes a script function playable as an action. The function is kept by module and name and
 * looked up at each Play, so Fields can store it as two texts and a tuple of arguments.
 */
#include <Python.h>

#include "script/callbacks/RKScriptAction.h"

#include "framework/objects/Record.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "script/PyEmbed.h"

RKScriptAction::RKScriptAction(std::string module_, std::string function_, ScriptRef arguments_)
    : module(std::move(module_)), function(std::move(function_)), arguments(std::move(arguments_))
{}

RKScriptAction* RKScriptAction::Create(ScriptRest given)
{
    std::string names[2];
    if (PyTuple_GET_SIZE(given.tuple) < 2)
        return nullptr;
    for (int i = 0; i < 2; ++i) {
        const auto name = ScriptCalls::Result<std::string>(ScriptRef::Share(PyTuple_GET_ITEM(given.tuple, i)));
        if (!name)
            return nullptr;
        names[i] = *name;
    }
    // "a/b" becomes "a.b", the dotted form of a module name.
    for (char& character : names[0])
        if (character == '/' || character == '\\')
            character = '.';
    // With exactly two items given, the slice is an empty tuple, not null.
    return new RKScriptAction(names[0], names[1], ScriptRef::Take(PyTuple_GetSlice(given.tuple, 2, PY_SSIZE_T_MAX)));
}

void RKScriptAction::Play()
{
    const ScriptRef callable = module && function ? ScriptCalls::FindFunction(*module, *function) : ScriptRef();
    if (!callable)
        return;
    const ObjRef<RKScriptAction> self = this; // the script may end it itself
    const auto result = PyEmbed_CallObject<ScriptRef>(callable.Get(), this, ScriptRest{arguments.Get()});
    const std::optional<std::int32_t> answer = result.IsNone() ? 0 : ScriptCalls::Result<std::int32_t>(result);
    // Past this point the members are used again, so a destroyed action must stop here.
    if (!self)
        return;
    if (!answer)
        DebugOutput(Format("RKScriptAction faulted attempting to play %s.%s\n", module->c_str(), function->c_str()));
    // An answer that is no number counts as 0 and completes the action, while 1 leaves it open.
    if (answer.value_or(0) == 0)
        Completed();
}

void RKScriptAction::Fields(Record& record)
{
    RKAction::Fields(record);
    record.TextOrNull(module);
    record.TextOrNull(function);
    if (!record.Flag(static_cast<bool>(arguments)))
        return;
    PyObject* tuple = arguments.Get();
    record.Script(tuple);
    if (!record.IsLoading())
        return;
    // In saving, `tuple` is only borrowed, hence the return above: taking it would drop a
    // reference that was never added.
    arguments = ScriptRef::Take(tuple);
    // Play hands this on as the function's further arguments, which have to be a tuple; null
    // stands for none.
    if (tuple && !PyTuple_Check(tuple)) {
        arguments = {};
        record.GetStream().Refuse();
    }
}
