/*
 * Turns the name of a handler into something callable, calls it, and carries it through saved
 * games. A program handler becomes a function pointer from the registry, a script handler a
 * pointer to its kept name, which the script hooks receive. `kind` tells which of the two the
 * union holds, so it must be checked before either is used.
 */
#include "framework/events/RKHandler.h"

#include "framework/LocalMachine.h"
#include "framework/events/RKEventHandlerObject.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Ownership.h"

#include <string>
#include <unordered_map>

ScriptHandlerCalls scriptHandlerCalls;

static const ScriptHandlerName* KeepName(const std::string& text)
{
    // Elements of this map stay put when it grows, so handlers can keep plain pointers to them. A
    // text that is already there keeps its first `beganInGame`.
    static auto* const names = new std::unordered_map<std::string, ScriptHandlerName>;
    return &names->try_emplace(text, ScriptHandlerName{text, localMachine.HasGame()}).first->second;
}

// `SCRIPT_FUNCTION` (2) and `SCRIPT_METHOD` (3) share the bit of 2 and stay as they are;
// `PROGRAM_METHOD` (1) lacks it and becomes `PROGRAM`.
RKHandler::RKHandler(Kind kind_, const char* name) : kind(kind_ & SCRIPT_FUNCTION ? kind_ : PROGRAM)
{
    if (!name)
        return;
    if (kind != PROGRAM) {
        script = KeepName(name);
        isOfGame = script->beganInGame && localMachine.HasGame();
    } else if (const HandlerRegistry::Entry* entry = g_kEventManager.GetHandlers().Find(name)) {
        program = entry->function;
    }
}

void RKHandler::Call(RKEventHandlerObject* receiver, RKEvent* event) const
{
    const ObjectInUse inUse(receiver);
    if (kind == PROGRAM)
        program(receiver, event);
    else if (kind == SCRIPT_FUNCTION && scriptHandlerCalls.callFunction)
        scriptHandlerCalls.callFunction(*script, receiver, *event);
    else if (kind == SCRIPT_METHOD && receiver && scriptHandlerCalls.callMethod)
        scriptHandlerCalls.callMethod(*script, *receiver, *event);
}

bool RKHandler::IsNamed(const char* name) const
{
    if (!name)
        return false;
    // A script handler whose text equals a registered name is therefore not matched.
    if (const HandlerRegistry::Entry* entry = g_kEventManager.GetHandlers().Find(name))
        return kind == PROGRAM && program == entry->function;
    return kind != PROGRAM && script->text == name;
}

void RKHandler::Save(RKFileStream& stream) const
{
    stream.WriteLong(kind);
    if (kind == PROGRAM) {
        const HandlerRegistry::Entry* entry = g_kEventManager.GetHandlers().Find(program);
        stream.WriteID(entry ? entry->hash : 0);
    } else { // the length counts the zero at the end
        const auto length = static_cast<std::int16_t>(script->text.size() + 1);
        stream.WriteShort(length);
        stream.Write(script->text.c_str(), length);
    }
}

RKHandler RKHandler::Load(RKFileStream& stream)
{
    RKHandler handler;
    const std::int32_t kind = stream.ReadLong();
    if (kind == SCRIPT_FUNCTION || kind == SCRIPT_METHOD) {
        const std::int16_t length = stream.ReadShort();
        // Checked before the string is made, so a broken length cannot size it.
        if (length < 1 || length > stream.BytesLeft()) {
            stream.Refuse();
            return handler;
        }
        std::string text(static_cast<std::size_t>(length), '\0');
        stream.Read(text.data(), length);
        // `c_str()` is read up to the first zero, which drops the saved terminator from the name.
        handler = RKHandler(static_cast<Kind>(kind), text.c_str());
    } else if (kind == PROGRAM || kind == PROGRAM_METHOD) {
        // An unknown hash leaves the handler empty but does not refuse the stream, so loading can
        // go on.
        if (const HandlerRegistry::Entry* entry = g_kEventManager.GetHandlers().Find(stream.ReadID()))
            handler.program = entry->function;
    } else {
        stream.Refuse();
    }
    return handler;
}
