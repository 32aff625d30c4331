/*
 * Calls functions of a script module by name and replaces a missing result with a default or no
 * text.
 */
#include "ships/properties/ProjectileModule.h"

#include "script/PyEmbed.h"

float ProjectileModule::CallForNumber(const char* function, float fallback) const
{
    // An empty name counts as a null one: no call is made.
    return name && *name ? PyEmbed_CallIfPresent<float>(name, function).value_or(fallback) : fallback;
}

std::optional<std::string> ProjectileModule::CallForText(const char* function) const
{
    const ScriptRef result = name && *name ? PyEmbed_CallIfPresent<ScriptRef>(name, function) : ScriptRef();
    // A function that returns None gives no text.
    return result && !result.IsNone() ? ScriptCalls::ToText(result.Get()) : std::nullopt;
}
