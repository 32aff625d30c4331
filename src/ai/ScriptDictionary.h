#pragma once

#include "framework/texts/OptionalText.h"
#include "script/ScriptRef.h"

#include <cstdint>
#include <optional>

// Reads items of a script's dictionary. The results are empty, and no error is reported, if the object is not a
// dictionary, or if the item is missing or has another type.
namespace ScriptDictionary {

OptionalText GetText(const ScriptRef& dictionary, const char* key);
std::optional<std::int32_t> GetInteger(const ScriptRef& dictionary, const char* key);
std::optional<float> GetNumber(const ScriptRef& dictionary, const char* key); // an integer or a float

} // namespace ScriptDictionary
