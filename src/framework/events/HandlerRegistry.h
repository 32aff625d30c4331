#pragma once

#include "framework/objects/RKObject.h"

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

class RKEvent;

// What handles an event: called with the object that the event reached, which may be null, and the event.
using HandlerFunction = void (*)(RKObject* receiver, RKEvent* event);

namespace handler_function {

template <auto Handler> struct Plain;

template <class Receiver, void (Receiver::*Method)(RKEvent*)>
struct Plain<Method> {
    static void Call(RKObject* receiver, RKEvent* event)
    {
        if (Receiver* object = Cast<Receiver>(receiver))
            (object->*Method)(event);
    }
};

template <class Receiver, void (*Function)(Receiver*, RKEvent*)>
struct Plain<Function> {
    static void Call(RKObject* receiver, RKEvent* event) { Function(Cast<Receiver>(receiver), event); }
};

} // namespace handler_function

// The program's event handlers by name, so that tables of handlers can be filled from texts and saved as numbers that
// mean the same in the next run. Each is registered once, at start-up:
//
//   registry.Register<&Episode::LoadMissionHandler>("Episode::LoadMissionHandler");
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
    template <auto Handler>
    bool Register(std::string_view name) { return Register(name, &handler_function::Plain<Handler>::Call); }
    bool Register(std::string_view name, HandlerFunction function);

    // Entries stay where they are until `Clear`. Null when there is none.
    const Entry* Find(std::int32_t hash) const;
    const Entry* Find(std::string_view name) const;
    const Entry* Find(HandlerFunction function) const; // the first name it was given

    void Clear() { entries.clear(); }

private:
    std::deque<Entry> entries;
};
