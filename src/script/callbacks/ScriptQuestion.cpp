#include <Python.h>

#include "script/callbacks/ScriptQuestion.h"

#include "script/PyEmbed.h"

TruthTable::Question ScriptQuestion(PyObject* function, std::int8_t largest, std::int8_t otherwise)
{
    return [=](std::size_t conditions, std::uint32_t combination) {
        const ScriptRef all = ScriptRef::Take(PyTuple_New(static_cast<Py_ssize_t>(conditions)));
        for (std::size_t i = 0; i < conditions; ++i)
            PyTuple_SET_ITEM(all.Get(), static_cast<Py_ssize_t>(i), PyLong_FromLong(combination >> i & 1));
        const auto answer = PyEmbed_CallObject<std::int32_t>(function, ScriptRest{all.Get()});
        return answer && *answer >= 0 && *answer <= largest ? static_cast<std::int8_t>(*answer) : otherwise;
    };
}
