#include "framework/events/HandlerRegistry.h"

#include "framework/texts/StringHash32.h"

#include <algorithm>

bool HandlerRegistry::Register(std::string_view name, HandlerFunction function)
{
    const auto hash = static_cast<std::int32_t>(StringHash32(name));
    if (Find(hash))
        return false;
    entries.push_back({std::string(name), hash, function});
    return true;
}

// A few hundred entries, asked when handlers are added, saved or loaded and never for an event: a walk will do.
const HandlerRegistry::Entry* HandlerRegistry::Find(std::int32_t hash) const
{
    const auto at = std::ranges::find(entries, hash, &Entry::hash);
    return at == entries.end() ? nullptr : &*at;
}

const HandlerRegistry::Entry* HandlerRegistry::Find(std::string_view name) const
{
    return Find(static_cast<std::int32_t>(StringHash32(name)));
}

const HandlerRegistry::Entry* HandlerRegistry::Find(HandlerFunction function) const
{
    const auto at = std::ranges::find(entries, function, &Entry::function);
    return at == entries.end() ? nullptr : &*at;
}
