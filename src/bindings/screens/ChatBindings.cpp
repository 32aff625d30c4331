/*
 * Lets scripts create a chat object for an address, ask whether it is ready, send messages through
 * it and disconnect it. AddChatBindings registers the table.
 */
#include "screens/ChatObjectClass.h"
#include "script/binding/Bindings.h"

namespace Bindings {

constexpr ScriptFunction chatFunctions[] = {
    function<+[](const char* address) { return new ChatObjectClass(address); }>("Create"),
    method<&ChatObjectClass::Disconnect>("Disconnect"),
    method<&ChatObjectClass::IsChatObjectReady>("IsChatObjectReady"),
    method<&ChatObjectClass::GetLocalIPAddress>("GetLocalIPAddress"),
    method<&ChatObjectClass::SendChatMessage>("SendChatMessage"),
};

void AddChatBindings() { AddClass(scriptClass<ChatObjectClass>(chatFunctions)); }

} // namespace Bindings
