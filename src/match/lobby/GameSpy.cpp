/*
 * Connects the lobby window with the list of servers and with the reporter that announces this
 * machine's own game. Think drives both. A server list is not created while a reporter exists, so
 * a machine that reports a game cannot browse. What the list finds comes back through the listener
 * methods and is queued as events for the lobby, which are dropped when there is no lobby window.
 */
#include "match/lobby/GameSpy.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/texts/RKConfigMapping.h"
#include "match/lobby/MultiplayerWindow.h"
#include "network/RKWinsockNetwork.h"
#include "network/listing/MasterServer.h"
#include "network/listing/ServerListEvent.h"
#include "platform/Clock.h"

#include <algorithm>
#include <random>

namespace lobby_events {

template <class Event = RKEvent, class... Value> static void Post(std::int32_t type, Value... value)
{
    if (MultiplayerWindow* lobby = MultiplayerWindow::Find())
        g_kEventManager.AddEvent(NewEvent<Event>(type, nullptr, lobby, value...));
}

static void PostServer(ServerRecord& server)
{
    MultiplayerWindow* lobby = MultiplayerWindow::Find();
    if (!lobby)
        return;
    auto* event = NewEvent<ServerListEvent>(ET_SERVER_ENTRY_EVENT, nullptr, lobby);
    event->SetServer(&server);
    g_kEventManager.AddEvent(event);
}

static void PostText(const char* key)
{
    // A key without a text posts nothing, so the lobby keeps the state that it shows.
    if (const std::optional<RKString> text = MultiplayerWindow::FindText(key))
        Post<RKStringEvent>(ET_SERVER_LIST_STATE, *text);
}

static void PostState(ServerList::State state)
{
    // Indexed by the value of ServerList::State, so the texts must stay in the order of that
    // enumeration, and a new state needs a text here.
    constexpr const char* keys[] = {"Done Updating List", "Getting List", "Searching LAN", "Querying Servers"};
    PostText(keys[static_cast<int>(state)]);
}

} // namespace lobby_events

GameSpy::GameSpy() : hostID(static_cast<std::int32_t>(std::random_device()()))
{
    g_kEventManager.AddBroadcastHandler(ET_NETWORK_GAMESPY_MESSAGE, this, HandlerName<&GameSpy::ProcessQueryHandler>());
}

GameSpy::~GameSpy()
{
    if (reporter)
        reporter->SendStateChanged(QueryReporter::SERVER_EXITING);
}

bool GameSpy::IsLanOnly()
{
    // The setting must be present and 0. When it is missing the answer is false.
    return g_kConfigMapping.HasValue("Multiplayer Options", "Internet Host") &&
           g_kConfigMapping.GetIntValue("Multiplayer Options", "Internet Host") == 0;
}

void GameSpy::Think(float realTime)
{
    constexpr float listInterval = 0.02f;
    // The result is taken before the reporter is tested, so without a reporter it is used up and
    // has no effect.
    if (const auto addresses = masterLookup.Take(); reporter && addresses && !addresses->empty())
        reporter->SetMaster({addresses->front(), MasterServer::HEARTBEAT_PORT});
    // The reporter waits until the lookup has ended, whether or not it found an address.
    if (reporter && !masterLookup.IsPending())
        reporter->Think(Clock::Milliseconds());
    // The list gets its turn at most about 50 times a second, however high the frame rate.
    if (list && realTime - lastThinkTime > listInterval) {
        lastThinkTime = realTime;
        list->Think();
    }
}

ClassHandlers GameSpy::Handlers()
{
    return {
        On<&GameSpy::SetGameModeHandler>(ET_SET_GAME_MODE, "GameSpy :: SetGameModeHandler"),
        Unbound<&GameSpy::ProcessQueryHandler>("GameSpy :: ProcessQueryHandler"),
    };
}

// -- Browsing ---------------------------------------------------------------------------------------------------------

bool GameSpy::CreateServerList()
{
    if (reporter || list)
        return false;
    list = std::make_unique<ServerList>(static_cast<ServerList::Listener&>(*this));
    return true;
}

void GameSpy::RefreshServerList(bool onLan)
{
    constexpr std::uint16_t firstPort = RKWinsockNetwork::WINSOCK_PORT, lastPort = firstPort + 100;
    CreateServerList();
    // The result of CreateServerList is not needed, since false may just mean that a list exists
    // already. If there is still none, a reporter is in the way.
    if (!list)
        return ListFailed(ServerList::Error::BUSY);
    list->Clear();
    const ServerList::Error error = onLan ? list->UpdateLAN(firstPort, lastPort) : list->Update();
    if (error != ServerList::Error::NONE) {
        ListFailed(error);
        list->Halt();
    }
}

void GameSpy::ClearServerList()
{
    list = nullptr;
    lobby_events::Post(ET_REFRESH_SERVER_LIST_DONE);
    lobby_events::PostState(ServerList::State::IDLE);
}

void GameSpy::SortServerList(std::string_view key, bool isTextField)
{
    // The direction turns with each call, even when there is no list to sort.
    isSortedAscending = !isSortedAscending;
    if (!list)
        return;
    list->Sort(isSortedAscending, key, isTextField);
    // The servers are posted again in their new order. Those without a host name are left out.
    for (const NiPointer<ServerRecord>& server : list->GetServers())
        if (server->GetStringValue("hostname"))
            lobby_events::PostServer(*server);
}

// A dedicated host is listed but not counted, so one more name is looked for. The count itself is untrusted.
void GameSpy::ShowServerPlayers(const ServerRecord& server)
{
    constexpr std::int32_t lastIndex = 127;
    // With 3 players the indexes 0 to 3 are tried, and a claim of 500 stops after 127. Indexes
    // without a name are passed over.
    for (std::int32_t i = 0; i <= std::min(server.GetIntValue("numplayers"), lastIndex); ++i)
        if (const std::optional<std::string> name = server.GetPlayerStringValue(i, "player"))
            lobby_events::Post<RKStringEvent>(ET_SERVER_PLAYER_EVENT, RKString(*name));
}

GameSpy::ServerSettings GameSpy::GetServerSettings(const ServerRecord& server)
{
    constexpr std::size_t longestName = 127;
    const auto name = [&](const char* key) {
        // These texts come from the server's record, so their length is limited. A missing one
        // becomes "Unknown".
        return server.GetStringValue(key).value_or("Unknown").substr(0, longestName);
    };
    return {server.GetIntValue("timelimit", NO_LIMIT), server.GetIntValue("fraglimit", NO_LIMIT), name("system"),
            name("missionscript")};
}

void GameSpy::ListStateChanged(ServerList::State state)
{
    // Idle means that the list has finished, so the display is brought to 100 percent even if the
    // last server reported less.
    if (state == ServerList::State::IDLE) {
        lobby_events::Post(ET_REFRESH_SERVER_LIST_DONE);
        lobby_events::Post<RKIntEvent>(ET_SERVER_LIST_PERCENTAGE, 100);
    }
    lobby_events::PostState(state);
}

void GameSpy::ServerUpdated(ServerRecord& server, std::int32_t percentDone)
{
    lobby_events::PostServer(server);
    lobby_events::Post<RKIntEvent>(ET_SERVER_LIST_PERCENTAGE, percentDone);
    // The list is used without a test, so this may only be called while it exists.
    lobby_events::PostState(list->GetState());
}

// The kind of error makes no difference to what the lobby shows.
void GameSpy::ListFailed(ServerList::Error)
{
    lobby_events::Post(ET_REFRESH_SERVER_LIST_DONE);
    lobby_events::PostText("Failed GameSpy Connection");
}
