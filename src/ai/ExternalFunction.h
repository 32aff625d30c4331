#pragma once

#include "framework/texts/OptionalText.h"
#include "script/ScriptRef.h"

#include <cstdint>
#include <optional>

// Reads the dictionary that a script passes to `RegisterExternalFunction`. The results are empty if the description is
// not a dictionary, or if the item is missing or has another type.
namespace ExternalFunction {

OptionalText GetText(const ScriptRef& description, const char* key);
std::optional<std::int32_t> GetInteger(const ScriptRef& description, const char* key);

} // namespace ExternalFunction
