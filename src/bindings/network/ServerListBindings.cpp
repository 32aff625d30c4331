/*
 * Gives scripts the events of the server list: one that carries a server and one that describes
 * how to sort. Scripts do not read the server record itself, whose class has no functions here.
 * Instead the getters of ServerListEvent look up a fixed key in the record, through GetServerText
 * for texts and GetServerNumber for numbers. Both check for a missing server first, so an event
 * fresh from Create can be read before SetServer.
 */
#include "network/listing/ServerListEvent.h"
#include "network/listing/SortServerListEvent.h"
#include "script/binding/Bindings.h"

namespace Bindings {

// An event without a server reads as empty texts and zeros.
static std::string GetServerText(const ServerListEvent& event, const char* key)
{
    // A key the record lacks also reads as an empty text, through value_or. The result is a string
    // of its own, so it does not depend on the record staying alive.
    return event.GetServer() ? event.GetServer()->GetStringValue(key).value_or("") : "";
}
static std::int32_t GetServerNumber(const ServerListEvent& event, const char* key)
{
    return event.GetServer() ? event.GetServer()->GetIntValue(key) : 0;
}

// The port comes from GetPort instead of a key, so it needs its own test for a missing server.
constexpr ScriptFunction serverListEventFunctions[] = {
    function<+[] { return new ServerListEvent; }>("Create"),
    method<&ServerListEvent::Copy>("Copy"),
    method<&ServerListEvent::GetServer>("GetServer"),
    method<&ServerListEvent::SetServer>("SetServer"),
    method<+[](const ServerListEvent& event) { return GetServerText(event, "hostname"); }>("GetServerName"),
    method<+[](const ServerListEvent& event) { return GetServerText(event, "mapname"); }>("GetMissionName"),
    method<+[](const ServerListEvent& event) { return GetServerText(event, "gamever"); }>("GetVersion"),
    method<+[](const ServerListEvent& event) { return GetServerText(event, "hostaddr"); }>("GetAddress"),
    method<+[](const ServerListEvent& event) { return event.GetServer() ? event.GetServer()->GetPort() : 0; }>(
        "GetPortNumber"),
    method<+[](const ServerListEvent& event) { return GetServerNumber(event, "ping"); }>("GetPing"),
    method<+[](const ServerListEvent& event) { return GetServerNumber(event, "numplayers"); }>("GetNumPlayers"),
    method<+[](const ServerListEvent& event) { return GetServerNumber(event, "maxplayers"); }>("GetMaxPlayers"),
};

constexpr ScriptFunction sortServerListEventFunctions[] = {
    function<+[] { return new SortServerListEvent; }>("Create"),
    method<&SortServerListEvent::Copy>("Copy"),
    method<&SortServerListEvent::GetSortBy>("GetSortBy"),
    method<&SortServerListEvent::SetSortBy>("SetSortBy"),
    method<&SortServerListEvent::IsStringField>("IsStringField"),
    method<&SortServerListEvent::SetStringField>("SetStringField"),
};

void AddServerListBindings()
{
    // Registered with an empty function list, so this table offers scripts nothing to call on a
    // record.
    AddClass(scriptClass<ServerRecord>({}));
    AddClass(scriptClass<ServerListEvent>(serverListEventFunctions));
    AddClass(scriptClass<SortServerListEvent>(sortServerListEventFunctions));
}

} // namespace Bindings
