#pragma once

#include "framework/events/RKEventHandlerObject.h"
#include "network/listing/QueryLimit.h"
#include "network/listing/QueryReporter.h"
#include "network/listing/ServerList.h"

#include <memory>

// The game's side of the server listing. It does one of two things at a time:
//
// - On a host it reports the match to those who ask, and to the master server (GameSpy_Reporting.cpp).
// - For a player who looks for a match it fills a ServerList, and sends the lobby window ET_SERVER_ENTRY_EVENT for each
//   server, ET_SERVER_LIST_STATE and _PERCENTAGE on the way, and ET_REFRESH_SERVER_LIST_DONE at the end.
//
// The game module owns it. It is never saved.
class GameSpy : public RKEventHandlerObject, private QueryReporter::Host, private ServerList::Listener {
    RK_CLASS(GameSpy, RKEventHandlerObject, CT_GAMESPY, OwnHandlers{})

    GameSpy();
    ~GameSpy() override;

    static bool IsLanOnly(); // the player's choice: the option "Internet Host" is 0
    void Think(float realTime);

    // -- Reporting ----------------------------------------------------------------------------------------------------
    // False when it is active already, or there is no network.
    bool InitQueryReporting(bool isLanOnly);
    void SetGameMode(std::string_view mode) { gameMode = mode.substr(0, LONGEST_GAME_MODE); }

    // -- Browsing -----------------------------------------------------------------------------------------------------
    bool CreateServerList(); // false when it is active already
    void RefreshServerList(bool onLan);
    bool IsRefreshing() const { return list && list->GetState() != ServerList::State::IDLE; }
    void ClearServerList();
    // Each call reverses the order, and announces all servers again.
    void SortServerList(std::string_view key, bool isTextField);
    static void ShowServerPlayers(const ServerRecord& server); // by ET_SERVER_PLAYER_EVENT

    // One number tells which of two limits ends a match: points are reported multiplied by SCORE_UNIT.
    static constexpr std::int32_t NO_LIMIT = -1, NO_SCORE_LIMIT = -2, SCORE_UNIT = 10000;
    struct ServerSettings {
        std::int32_t timeLimit, fragLimit;
        std::string system, mission; // untrusted
    };
    static ServerSettings GetServerSettings(const ServerRecord& server);

    static ClassHandlers Handlers();

private:
    static constexpr std::size_t LONGEST_GAME_MODE = 199;

    std::string BasicCallback() const override;
    std::string InfoCallback() const override;
    std::string RulesCallback() const override;
    std::string PlayersCallback() const override;
    void SendDatagram(const SocketAddress& to, std::string_view text) override;
    void ProcessQueryHandler(RKEvent* event);
    void SetGameModeHandler(RKEvent* event);

    void ListStateChanged(ServerList::State state) override;
    void ServerUpdated(ServerRecord& server, std::int32_t percentDone) override;
    void ListFailed(ServerList::Error error) override;

    std::unique_ptr<QueryReporter> reporter;
    const std::int32_t hostID; // random: a player who finds this host at several addresses lists it once
    HostLookup masterLookup;   // for its heartbeats
    QueryLimit queryLimit;
    std::string gameMode = "settings";

    std::unique_ptr<ServerList> list;
    float lastThinkTime = 0; // seconds of real time
    bool isSortedAscending = false;
};
