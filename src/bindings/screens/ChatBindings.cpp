#include "screens/ChatObjectClass.h"
#include "script/binding/ScriptTable.h"

namespace Bindings {

static constexpr ScriptFunction chatFunctions[] = {
    function<+[](const char* address) { return new ChatObjectClass(address); }>("Create"),
    method<&ChatObjectClass::Disconnect>("Disconnect"),
    method<&ChatObjectClass::IsChatObjectReady>("IsChatObjectReady"),
    method<&ChatObjectClass::GetLocalIPAddress>("GetLocalIPAddress"),
    method<&ChatObjectClass::SendChatMessage>("SendChatMessage"),
};
extern constinit const ScriptClass chatScript = scriptClass<ChatObjectClass>(chatFunctions);

} // namespace Bindings
