#include "network/ServerListEvent.h"
#include "network/SortServerListEvent.h"
#include "script/binding/Bindings.h"

namespace Bindings {

static constexpr ScriptFunction serverListEventFunctions[] = {
    function<+[] { return new ServerListEvent; }>("Create"),
    method<&ServerListEvent::Copy>("Copy"),
};

static constexpr ScriptFunction sortServerListEventFunctions[] = {
    function<+[] { return new SortServerListEvent; }>("Create"),
    method<&SortServerListEvent::Copy>("Copy"),
    method<&SortServerListEvent::GetSortBy>("GetSortBy"),
    method<&SortServerListEvent::SetSortBy>("SetSortBy"),
    method<&SortServerListEvent::IsStringField>("IsStringField"),
    method<&SortServerListEvent::SetStringField>("SetStringField"),
};

void AddServerListBindings()
{
    AddClass(scriptClass<ServerListEvent>(serverListEventFunctions));
    AddClass(scriptClass<SortServerListEvent>(sortServerListEventFunctions));
}

} // namespace Bindings
