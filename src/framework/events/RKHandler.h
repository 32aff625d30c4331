#pragma once

#include "framework/events/HandlerRegistry.h"

class RKEventHandlerObject;
class RKFileStream;

// The name under which a script added a handler: "Module.Function", or a method of the receiver's script object. Each
// text exists once, for as long as the program runs.
struct ScriptHandlerName {
    std::string text;
    bool beganInGame;                 // whether a game ran when it was first used; the menu's are known before
    mutable void* prepared = nullptr; // the script host's cache for finding the function
};

// The hooks through which handlers call scripts. The script host sets them at start-up; until then they do nothing.
struct ScriptHandlerCalls {
    // A function gets the receiver, or None, and the event; a method the event.
    void (*callFunction)(const ScriptHandlerName& name, RKObject* receiver, RKEvent& event) = nullptr;
    void (*callMethod)(const ScriptHandlerName& name, RKObject& receiver, RKEvent& event) = nullptr;
};
extern ScriptHandlerCalls scriptHandlerCalls;

// One event handler: a registered C++ function or method, or a script function or method. Cheap to copy.
class RKHandler {
public:
    enum Kind : std::int32_t { // as saved
        PROGRAM = 0,
        PROGRAM_METHOD = 1, // no other than PROGRAM
        SCRIPT_FUNCTION = 2,
        SCRIPT_METHOD = 3,
    };

    RKHandler() = default;
    // Empty when there is no name, or the program has no handler of that name.
    RKHandler(Kind kind, const char* name);
    explicit operator bool() const { return program; }

    // Without a receiver only functions are called.
    void Call(RKEventHandlerObject* receiver, RKEvent* event) const;

    // Whether a game's scripts have added it. Then it ends with the game.
    bool IsOfGame() const { return isOfGame; }

    // Whether it was added under that name. A name that the program knows means the program's handler.
    bool IsNamed(const char* name) const;

    void Save(RKFileStream& stream) const;
    // Empty when the stream broke or the program no longer has the handler.
    static RKHandler Load(RKFileStream& stream);

private:
    Kind kind = PROGRAM;
    bool isOfGame = false;
    union {
        HandlerFunction program = nullptr;
        const ScriptHandlerName* script;
    };
};
