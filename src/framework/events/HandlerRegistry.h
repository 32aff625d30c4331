#pragma once

#include "framework/objects/RKObject.h"

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

namespace handler_function {

template <auto Handler> struct Plain;

template <class Receiver, void (Receiver::*Method)(RKEvent*)> struct Plain<Method> {
    static void Call(RKObject* receiver, RKEvent* event)
    {
        if (Receiver* object = Cast<Receiver>(receiver))
            (object->*Method)(event);
    }
};

template <class Receiver, void (*Function)(Receiver*, RKEvent*)> struct Plain<Function> {
    static void Call(RKObject* receiver, RKEvent* event) { Function(Cast<Receiver>(receiver), event); }
};

const char* FindName(HandlerFunction function);

// Each use of HandlerName is noted before main, so that the start can check them all.
bool NoteUse(HandlerFunction function, const char* description);
template <auto Handler> const char* Describe() { return __PRETTY_FUNCTION__; }
template <auto Handler> inline const bool isUsed = NoteUse(&Plain<Handler>::Call, Describe<Handler>());

} // namespace handler_function

// -- The entries of a class's `Handlers`; see ClassHandlers.h ---------------------------------------------------------

template <auto Handler> constexpr HandlerEntry On(std::int32_t eventType, const char* name)
{
    return {eventType, &handler_function::Plain<Handler>::Call, name};
}
template <auto Handler> constexpr HandlerEntry Unbound(const char* name)
{
    return On<Handler>(HandlerEntry::UNBOUND, name);
}
constexpr HandlerEntry OnScript(std::int32_t eventType, const char* function) { return {eventType, nullptr, function}; }

// The registered name of a handler, so that C++ code spells it only once. If no list names the handler, the program
// does not start.
template <auto Handler> const char* HandlerName()
{
    static_cast<void>(handler_function::isUsed<Handler>);
    return handler_function::FindName(&handler_function::Plain<Handler>::Call);
}

// The program's event handlers by name, so that scripts can add them and saved games can store them as hashes that mean
// the same in the next run. They are registered once, at start-up, from the classes' `Handlers`.
//
// Methods and functions of the form (receiver, event) look the same from then on. A name from a file may bring a
// handler to an object of another class: a method is then not called, a function gets null. Take events as RKEvent and
// cast them, for scripts and peers can send any event under any type.
class HandlerRegistry {
public:
    struct Entry {
        std::string name;
        std::int32_t hash; // StringHash32 of the name: what is saved
        HandlerFunction function;
    };

    // False when the name, or another one with its hash, is taken: the first one stays.
    template <auto Handler> bool Register(std::string_view name)
    {
        return Register(name, &handler_function::Plain<Handler>::Call);
    }
    bool Register(std::string_view name, HandlerFunction function);

    // Entries stay where they are until `Clear`. Null when there is none.
    const Entry* Find(std::int32_t hash) const;
    const Entry* Find(std::string_view name) const;
    const Entry* Find(HandlerFunction function) const; // the first name it was given

    // Throws std::logic_error if HandlerName is used anywhere with a handler that is not registered.
    void CheckUses() const;

    void Clear() { entries.clear(); }

private:
    std::deque<Entry> entries;
};
