/*
 * Looks up one key of a script's description and converts the item only if its Python type fits.
 */
#include <Python.h>

#include "ai/ExternalFunction.h"

#include "script/PyEmbed.h"

namespace {

ScriptRef GetItem(const ScriptRef& description, const char* key)
{
    // PyDict_GetItemString returns a borrowed reference, so this function must not pass it on as
    // its own.
    return ScriptRef::Share(PyDict_Check(description.Get()) ? PyDict_GetItemString(description.Get(), key) : nullptr);
}

} // namespace

OptionalText ExternalFunction::GetText(const ScriptRef& description, const char* key)
{
    const ScriptRef item = GetItem(description, key);
    if (!item || !PyUnicode_Check(item.Get()))
        return {};
    return OptionalText(ScriptCalls::ToText(item.Get()).value_or(""));
}

std::optional<std::int32_t> ExternalFunction::GetInteger(const ScriptRef& description, const char* key)
{
    const ScriptRef item = GetItem(description, key);
    // True and False pass too, because Python's bool derives from int.
    if (!item || !PyLong_Check(item.Get()))
        return {};
    return ScriptCalls::Result<std::int32_t>(item);
}
