#pragma once

#include "framework/objects/Record.h"
#include "framework/texts/OptionalText.h"
#include "script/PyEmbed.h"

#include <vector>

// A built-in preprocessor lists its plain settings once, with the names of their script attributes:
//
//   template <class Visit> void VisitSettings(Visit visit)
//   {
//       visit("fMaxFiringRange", maxFiringRange);
//       visit("bEnabled", isEnabled);
//   }
//
// A SettingsReader then fills them from the script object, and a SettingsRecord saves and loads them.

// An attribute that is missing or has another type is skipped silently. In particular, an integer is not a float.
class SettingsReader {
public:
    explicit SettingsReader(const ScriptRef& instance_) : instance(instance_.Get()) {}

    void operator()(const char* attribute, bool& value) const { PyEmbed_GetBoolAttr(instance, attribute, value); }
    void operator()(const char* attribute, std::int32_t& value) const
    {
        PyEmbed_GetIntAttr(instance, attribute, value);
    }
    void operator()(const char* attribute, float& value) const;
    void operator()(const char* attribute, OptionalText& value) const;
    void operator()(const char* attribute, std::vector<std::int32_t>& values) const; // from a list

    std::vector<ScriptRef> GetList(const char* attribute) const; // empty unless the attribute is a list

    // Null unless the script object stands for a living T.
    template <class T> static T* ToObject(const ScriptRef& object)
    {
        return static_cast<T*>(ToObject(object, T::ms_RTTI));
    }

private:
    static void* ToObject(const ScriptRef& object, const NiRTTI& type);

    _object* instance;
};

class SettingsRecord {
public:
    explicit SettingsRecord(Record& record_) : record(record_) {}

    template <class T> void operator()(const char*, T& value) const { record.Values(value); }
    void operator()(const char*, OptionalText& value) const { record.TextOrNull(value); }
    void operator()(const char*, std::vector<std::int32_t>& values) const
    {
        record.List(values, [this](std::int32_t& value) { record.Values(value); }, 4);
    }

private:
    Record& record;
};
