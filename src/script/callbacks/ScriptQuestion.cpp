/*
 * Wraps a script function as a question about one combination of conditions, and forces its answer
 * into the permitted range.
 */
#include <Python.h>

#include "script/callbacks/ScriptQuestion.h"

#include "script/binding/ScriptFunction.h"
#include "script/sandbox/SecureLevel.h"

TruthTable::Question ScriptQuestion(PyObject* function, std::int8_t largest, std::int8_t otherwise)
{
    return [=](std::size_t conditions, std::uint32_t combination) {
        const ScriptRef all = ScriptRef::Take(PyTuple_New(static_cast<Py_ssize_t>(conditions)));
        // Bit i becomes argument i: combination 5 of three conditions gives (1, 0, 1).
        for (std::size_t i = 0; i < conditions; ++i)
            PyTuple_SET_ITEM(all.Get(), static_cast<Py_ssize_t>(i), PyLong_FromLong(combination >> i & 1));
        // Declared before the result, so that is released at the raised level, too.
        const SecureScope secure;
        const ScriptRef result = ScriptRef::Take(PyObject_Call(function, all.Get(), nullptr));
        ScriptValue answer;
        ScriptConvert::Keeper keeper;
        const bool isNumber = result && ScriptConvert::FromScript(result.Get(), {ScriptKind::INT32}, answer, keeper);
        PyErr_Clear();
        // The range is checked before narrowing, else 256 would pass as 0.
        return isNumber && answer.number >= 0 && answer.number <= largest ? static_cast<std::int8_t>(answer.number)
                                                                          : otherwise;
    };
}
