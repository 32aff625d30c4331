/*
 * Reads typed settings from the attributes of a script instance, leaving the caller's default in
 * place where an attribute does not fit.
 */
#include <Python.h>

#include "ai/preprocessors/PreprocessorSettings.h"

#include "script/binding/Shadows.h"

#include <cmath>

void SettingsReader::operator()(const char* attribute, float& value) const
{
    // NaN and infinity are refused like a missing attribute, so they cannot spread into later
    // arithmetic.
    if (float number = 0; PyEmbed_GetFloatAttr(instance, attribute, number) && std::isfinite(number))
        value = number;
}

void SettingsReader::operator()(const char* attribute, OptionalText& value) const
{
    if (std::string text; PyEmbed_GetStringAttr(instance, attribute, text))
        value.emplace(std::move(text));
}

void SettingsReader::operator()(const char* attribute, std::vector<std::int32_t>& values) const
{
    // Items that are not integers or do not convert are skipped, and the rest are appended to what
    // the vector already holds.
    for (const ScriptRef& item : GetList(attribute))
        if (const auto number = PyLong_Check(item.Get()) ? ScriptCalls::Result<std::int32_t>(item) : std::nullopt)
            values.push_back(*number);
}

std::vector<ScriptRef> SettingsReader::GetList(const char* attribute) const
{
    std::vector<ScriptRef> items;
    if (const ScriptRef list = PyEmbed_GetAttr(instance, attribute); list && PyList_Check(list.Get()))
        for (Py_ssize_t i = 0; i < PyList_GET_SIZE(list.Get()); ++i)
            items.push_back(ScriptRef::Share(PyList_GET_ITEM(list.Get(), i)));
    return items;
}

void* SettingsReader::ToObject(const ScriptRef& object, const NiRTTI& type)
{
    void* address = nullptr;
    // Gives null for a missing object, for one that does not convert to the wanted type, and for
    // the address that marks no object.
    return object && Shadows::ToPointer(object.Get(), &type, address) && !IsNoObject(address) ? address : nullptr;
}
