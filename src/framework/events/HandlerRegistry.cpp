/*
 * Keeps the event handlers in one list, in order of registration, and finds them by name hash, by
 * name or by function. The names of handlers used through HandlerName are noted during static
 * initialisation, and CheckUses later compares those notes with the list, so it has to run after
 * the classes have registered their handlers.
 */
#include "framework/events/HandlerRegistry.h"

#include "framework/events/RKEventManager.h"
#include "framework/texts/StringHash32.h"

#include <algorithm>
#include <stdexcept>

namespace handler_function {

static ClassHandlers& Uses()
{
    // Built on the first call, so that static initialisers in other source files can add notes
    // whatever order they run in.
    static ClassHandlers uses;
    return uses;
}

bool NoteUse(HandlerFunction function, const char* description)
{
    Uses().push_back({HandlerEntry::UNBOUND, function, description});
    return true;
}

const char* FindName(HandlerFunction function)
{
    const HandlerRegistry::Entry* entry = g_kEventManager.GetHandlers().Find(function);
    return entry ? entry->name.c_str() : nullptr;
}

} // namespace handler_function

void HandlerRegistry::CheckUses() const
{
    for (const HandlerEntry& use : handler_function::Uses())
        if (!Find(use.function))
            throw std::logic_error(std::string("No class lists this event handler: ") + use.name);
}

bool HandlerRegistry::Register(std::string_view name, HandlerFunction function)
{
    const auto hash = static_cast<std::int32_t>(StringHash32(name));
    // Compares hashes, not names: a saved game holds only the hash, so two names that share one
    // could not be told apart when loading.
    if (Find(hash))
        return false;
    // Adding at the end of a deque does not move its elements, so pointers from Find stay valid.
    entries.push_back({std::string(name), hash, function});
    return true;
}

// A few hundred entries, searched when handlers are added, saved or loaded but never per event, so a linear search will
// do.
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
