/*
 * Describes events, event handlers and the event manager to scripts. The plain event has the
 * common functions, such as source, destination and reference counting, and each event with a
 * value adds its own Create, getter and setter. Scripts fill in an event and give it to the
 * manager or to a handler object. AddEventBindings registers all the tables and links the manager
 * and the two special destinations that the event and manager functions work with.
 */
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "script/binding/Bindings.h"
#include "script/callbacks/RKPythonInstanceWrapper.h"

namespace Bindings {

// One template serves every event class, because a constructor cannot be bound by address. The
// event is default constructed and returned as a bare pointer, so scripts set its type,
// destination and value afterwards.
template <class Event> static Event* CreateEvent() { return new Event; }

// IncRefCount and DecRefCount are script names for AddScriptReference and ReleaseScriptReference,
// so references taken by scripts go through functions of their own.
constexpr ScriptFunction eventFunctions[] = {
    function<&CreateEvent<RKEvent>>("Create"),
    method<&RKEvent::Duplicate>("Duplicate"),
    method<&RKEvent::Copy>("Copy"),
    method<&RKEvent::GetEventType>("GetEventType"),
    method<&RKEvent::SetEventType>("SetEventType"),
    method<&RKEvent::GetSource>("GetSource"),
    method<&RKEvent::SetSource>("SetSource"),
    method<+[](const RKEvent& event) {
        // A destination that was lost is reported as INVALID_DESTINATION and not as whatever
        // pointer GetDestination would give. Scripts can compare the result with the global of
        // that name, so the check has to come first.
        return event.HasLostDestination() ? INVALID_DESTINATION : event.GetDestination();
    }>("GetDestination"),
    method<&RKEvent::SetDestination>("SetDestination").TakesSentinels(),
    method<&RKEvent::GetTimestamp>("GetTimestamp"),
    method<&RKEvent::SetTimestamp>("SetTimestamp"),
    method<&RKEvent::IsLogged>("IsLogged"),
    method<&RKEvent::SetLogged>("SetLogged"),
    method<&RKEvent::IsPrivate>("IsPrivate"),
    method<&RKEvent::SetPrivate>("SetPrivate"),
    method<&RKEvent::IsNotSaved>("IsNotSaved"),
    method<&RKEvent::SetNotSaved>("SetNotSaved"),
    method<&RKEvent::AddScriptReference>("IncRefCount"),
    method<&RKEvent::ReleaseScriptReference>("DecRefCount"),
    method<+[](const RKEvent& event) { return Cell<std::int16_t>{event.GetRefCount()}; }>("GetRefCount"),
};

// -- Events with a value ----------------------------------------------------------------------------------------------

constexpr ScriptFunction boolEventFunctions[] = {
    function<&CreateEvent<RKBoolEvent>>("Create"),
    method<&RKBoolEvent::GetValue>("GetBool"),
    method<&RKBoolEvent::SetValue>("SetBool"),
    method<+[](RKBoolEvent& event) { event.SetValue(!event.GetValue()); }>("ToggleBool"),
};

// The getter's deduced return type is a plain char even if GetValue returns a reference, so the
// script gets a copy of the value. The setter fixes its parameter as char in the same way. The
// short, int and float tables below follow this pattern.
constexpr ScriptFunction charEventFunctions[] = {
    function<&CreateEvent<RKCharEvent>>("Create"),
    method<+[](const RKCharEvent& event) { return event.GetValue(); }>("GetChar"),
    method<+[](RKCharEvent& event, char value) { event.SetValue(value); }>("SetChar"),
};

// The value is an int16 in both directions, which holds -32768 to 32767.
constexpr ScriptFunction shortEventFunctions[] = {
    function<&CreateEvent<RKShortEvent>>("Create"),
    method<+[](const RKShortEvent& event) { return event.GetValue(); }>("GetShort"),
    method<+[](RKShortEvent& event, std::int16_t value) { event.SetValue(value); }>("SetShort"),
};

// The setter names std::int32_t outright, so the width that scripts see does not depend on how the
// event class declares its own.
constexpr ScriptFunction intEventFunctions[] = {
    function<&CreateEvent<RKIntEvent>>("Create"),
    method<+[](const RKIntEvent& event) { return event.GetValue(); }>("GetInt"),
    method<+[](RKIntEvent& event, std::int32_t value) { event.SetValue(value); }>("SetInt"),
};

// The value is single precision: a script's 0.1 comes back as the nearest float and not as the
// same double.
constexpr ScriptFunction floatEventFunctions[] = {
    function<&CreateEvent<RKFloatEvent>>("Create"),
    method<+[](const RKFloatEvent& event) { return event.GetValue(); }>("GetFloat"),
    method<+[](RKFloatEvent& event, float value) { event.SetValue(value); }>("SetFloat"),
};

// There are two ways to read the text: GetString assigns it to an RKString that the script
// supplies, and GetCString returns a character pointer.
constexpr ScriptFunction stringEventFunctions[] = {
    function<&CreateEvent<RKStringEvent>>("Create"),
    method<+[](const RKStringEvent& event, RKString& text) { text = event.GetValue(); }>("GetString"),
    method<+[](const RKStringEvent& event) { return event.GetValue().GetCString(); }>("GetCString"),
    method<+[](RKStringEvent& event, const char* text) {
        // A null text is ignored and the event keeps its former string. Without the test an
        // RKString would be built from null.
        if (text)
            event.SetValue(RKString(text));
    }>("SetString"),
};

// The event holds its object through a wrapper, and Get takes the bare pointer out of it for the
// script.
constexpr ScriptFunction objPtrEventFunctions[] = {
    function<&CreateEvent<RKObjPtrEvent>>("Create"),
    method<+[](const RKObjPtrEvent& event) { return event.GetValue().Get(); }>("GetObjPtr"),
    method<+[](RKObjPtrEvent& event, RKObject* object) { event.SetValue(object); }>("SetObjPtr"),
};

// Only the address of the text is handed to the event; no characters are copied here. They must
// therefore stay alive for as long as the event's value is read. The const_cast is needed because
// the event's value is a pointer to non-const data, while the getter adds const again.
constexpr ScriptFunction voidPtrEventFunctions[] = {
    function<&CreateEvent<RKVoidPtrEvent>>("Create"),
    method<+[](const RKVoidPtrEvent& event) -> const void* { return event.GetValue(); }>("GetVoidPtr"),
    method<+[](RKVoidPtrEvent& event, KeptText text) { event.SetValue(const_cast<char*>(text.address)); }>(
        "SetVoidPtr"),
};

// -- Handlers and the event manager -----------------------------------------------------------------------------------

constexpr ScriptFunction eventHandlerObjectFunctions[] = {
    method<&RKEventHandlerObject::ProcessEvent>("ProcessEvent").NotNull(),
    method<&RKEventHandlerObject::CallNextHandler>("CallNextHandler").NotNull(),
    method<&RKEventHandlerObject::AddPythonFuncHandlerForInstance>("AddPythonFuncHandlerForInstance"),
    method<&RKEventHandlerObject::AddPythonMethodHandlerForInstance>("AddPythonMethodHandlerForInstance"),
    method<&RKEventHandlerObject::RemoveHandlerForInstance>("RemoveHandlerForInstance"),
    method<&RKEventHandlerObject::RemoveAllInstanceHandlers>("RemoveAllInstanceHandlers"),
};

// A wrapper can be made in two ways, by construction or by Create, and the latter is marked as
// owned. SaveBeside and LoadBeside are bound as a pair, so a change to what one writes has to be
// matched in what the other reads.
constexpr ScriptFunction instanceWrapperFunctions[] = {
    create<RKPythonInstanceWrapper>(),
    function<+[] { return new RKPythonInstanceWrapper; }>("Create").Owned(),
    method<&RKPythonInstanceWrapper::SetPyWrapper>("SetPyWrapper"),
    savedBeside<&RKPythonInstanceWrapper::SaveBeside, &RKPythonInstanceWrapper::LoadBeside>(),
};

// The handler kind is a template argument, so it is fixed by the name that the script calls and
// does not show up as a parameter. That gives two functions with the same signature from one body.
template <RKHandler::Kind KIND>
static bool AddBroadcast(RKEventManager& manager, std::int32_t eventType, RKEventHandlerObject* receiver,
                         const char* name, RKEventHandlerObject* target)
{
    // The kind goes in fourth place, ahead of the target, whereas the script's own arguments run
    // type, receiver, name, target. The manager's result is passed back unchanged.
    return manager.AddBroadcastHandler(eventType, receiver, name, KIND, target);
}

// A script that leaves out the target gets the default &ANY_TARGET, both when it adds a broadcast
// handler and when it removes one. An add and a remove that both omit it thus name the same
// target. Entries that may be given one of the special destinations are marked TakesSentinels.
constexpr ScriptFunction eventManagerFunctions[] = {
    method<&RKEventManager::AddEvent>("AddEvent"),
    method<&AddBroadcast<RKHandler::SCRIPT_FUNCTION>>("AddBroadcastPythonFuncHandler", &ANY_TARGET).TakesSentinels(),
    method<&AddBroadcast<RKHandler::SCRIPT_METHOD>>("AddBroadcastPythonMethodHandler", &ANY_TARGET).TakesSentinels(),
    method<&RKEventManager::RemoveBroadcastHandler>("RemoveBroadcastHandler", &ANY_TARGET).TakesSentinels(),
    method<&RKEventManager::RemoveAllBroadcastHandlersForObject>("RemoveAllBroadcastHandlersForObject")
        .TakesSentinels(),
};

// The tables named here are the ones above; a new event class needs both a table and a line in
// this function.
void AddEventBindings()
{
    AddClass(scriptClass<RKEvent>(eventFunctions));
    AddClass(scriptClass<RKBoolEvent>(boolEventFunctions));
    AddClass(scriptClass<RKCharEvent>(charEventFunctions));
    AddClass(scriptClass<RKShortEvent>(shortEventFunctions));
    AddClass(scriptClass<RKIntEvent>(intEventFunctions));
    AddClass(scriptClass<RKFloatEvent>(floatEventFunctions));
    AddClass(scriptClass<RKStringEvent>(stringEventFunctions));
    AddClass(scriptClass<RKObjPtrEvent>(objPtrEventFunctions));
    AddClass(scriptClass<RKVoidPtrEvent>(voidPtrEventFunctions));
    AddClass(scriptClass<RKEventHandlerObject>(eventHandlerObjectFunctions));
    // Of the classes here, this one alone is registered with DIES_WITH_SHADOW.
    AddClass(scriptClass<RKPythonInstanceWrapper>(instanceWrapperFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<RKEventManager>(eventManagerFunctions, SINGLETON));
    // The two special destinations are linked with linked, the manager with linkedReadOnly.
    // Scripts need the former by name to pass them to SetDestination or compare them with
    // GetDestination.
    AddLinkedGlobals({
        linked(ANY_TARGET, "ANY_TARGET"),
        linked(INVALID_DESTINATION, "INVALID_DESTINATION"),
        linkedReadOnly(g_kEventManager, "g_kEventManager"),
    });
}

} // namespace Bindings
