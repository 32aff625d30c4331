/*
 * Each getter fetches its item through GetItem, checks the Python type and only then converts, so
 * a wrong type ends as an empty result before any conversion is tried.
 */
#include <Python.h>

#include "ai/ScriptDictionary.h"

#include "script/PyEmbed.h"

static ScriptRef GetItem(const ScriptRef& dictionary, const char* key)
{
    const bool isDictionary = dictionary && PyDict_Check(dictionary.Get());
    // PyDict_GetItemString lends its reference and suppresses lookup errors, so a missing key is
    // just a null here.
    return ScriptRef::Share(isDictionary ? PyDict_GetItemString(dictionary.Get(), key) : nullptr);
}

OptionalText ScriptDictionary::GetText(const ScriptRef& dictionary, const char* key)
{
    const ScriptRef item = GetItem(dictionary, key);
    if (!item || !PyUnicode_Check(item.Get()))
        return {};
    return OptionalText(ScriptCalls::ToText(item.Get()).value_or(""));
}

std::optional<std::int32_t> ScriptDictionary::GetInteger(const ScriptRef& dictionary, const char* key)
{
    const ScriptRef item = GetItem(dictionary, key);
    // Python's bool is a subclass of int, so True and False pass this check too.
    if (!item || !PyLong_Check(item.Get()))
        return {};
    return ScriptCalls::Result<std::int32_t>(item);
}

std::optional<float> ScriptDictionary::GetNumber(const ScriptRef& dictionary, const char* key)
{
    const ScriptRef item = GetItem(dictionary, key);
    if (!item || !(PyLong_Check(item.Get()) || PyFloat_Check(item.Get())))
        return {};
    return ScriptCalls::Result<float>(item);
}
