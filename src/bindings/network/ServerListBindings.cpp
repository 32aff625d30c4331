#include "network/ServerListEvent.h"
#include "network/SortServerListEvent.h"
#include "script/binding/ScriptTable.h"

namespace Bindings {

static constexpr ScriptFunction serverListEventFunctions[] = {
    function<+[] { return new ServerListEvent; }>("Create"),
    method<&ServerListEvent::Copy>("Copy"),
};
extern constinit const ScriptClass serverListEventScript = scriptClass<ServerListEvent>(serverListEventFunctions);

static constexpr ScriptFunction sortServerListEventFunctions[] = {
    function<+[] { return new SortServerListEvent; }>("Create"),
    method<&SortServerListEvent::Copy>("Copy"),
    method<&SortServerListEvent::GetSortBy>("GetSortBy"),
    method<&SortServerListEvent::SetSortBy>("SetSortBy"),
    method<&SortServerListEvent::IsStringField>("IsStringField"),
    method<&SortServerListEvent::SetStringField>("SetStringField"),
};
extern constinit const ScriptClass sortServerListEventScript =
    scriptClass<SortServerListEvent>(sortServerListEventFunctions);

} // namespace Bindings
