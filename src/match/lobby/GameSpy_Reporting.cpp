/*
 * Answers queries about the match that this machine hosts. InitQueryReporting creates the
 * reporter, and ProcessQueryHandler hands it a query once the sender has passed the limit. The
 * reporter calls back for the sections of its reply, which are built from key and value pairs out
 * of the lobby window, the running game and the scripts' settings, and SendDatagram carries text
 * back through the game's own network. The sections are put together afresh on every call, so they
 * follow the match without being told of changes.
 */
#include "match/lobby/GameSpy.h"

#include "framework/LocalMachine.h"
#include "framework/ProgramConstants.h"
#include "framework/events/TypedEvents.h"
#include "match/MultiplayerGame.h"
#include "match/lobby/MatchSettings.h"
#include "match/lobby/MultiplayerWindow.h"
#include "network/RKNetwork.h"
#include "network/RKWinsockNetwork.h"
#include "network/listing/KeyValueText.h"
#include "network/listing/MasterServer.h"
#include "network/listing/RKGameSpyEvent.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "script/PyEmbed.h"

#include <algorithm>

static bool IsMatchLocked()
{
    const RKNetwork* network = RKNetwork::GetCurrent();
    return network && network->GetPassword().GetLength() > 0;
}

bool GameSpy::InitQueryReporting(bool isLanOnly)
{
    // A reporter and a server list exclude each other, so a machine that is browsing has to give
    // up its list before it can report.
    if (reporter || list || !RKNetwork::GetCurrent())
        return false;
    reporter = std::make_unique<QueryReporter>(static_cast<QueryReporter::Host&>(*this), MasterServer::GetSecretKey());
    // On a LAN, or without a master server's name, masterLookup stays as it was and no lookup
    // begins here.
    if (const std::string master = MasterServer::GetHost(); !isLanOnly && !master.empty())
        masterLookup = HostLookup(master);
    SetGameMode("openplaying");
    return true;
}

void GameSpy::SendDatagram(const SocketAddress& to, std::string_view text)
{
    // With a network of another kind, or none, the text is dropped.
    if (auto* network = Cast<RKWinsockNetwork>(RKNetwork::GetCurrent()))
        network->Answer(to, text);
}

void GameSpy::ProcessQueryHandler(RKEvent* event)
{
    const auto* query = Cast<RKGameSpyEvent>(event);
    // The limit is asked last, so an event without a query or a sender never reaches it.
    if (reporter && query && query->GetQuery() && query->GetSender() &&
        queryLimit.MayAnswer(query->GetSender()->ip, Clock::Seconds()))
        reporter->ParseQuery(query->GetQuery(), *query->GetSender());
}

void GameSpy::SetGameModeHandler(RKEvent* event)
{
    if (const auto* mode = Cast<RKStringEvent>(event))
        SetGameMode(mode->GetValue().GetCString());
}

// -- The sections of a reply ------------------------------------------------------------------------------------------

std::string GameSpy::BasicCallback() const
{
    using KeyValueText::Pair;
    return Pair("gamename", MasterServer::GAME_NAME) + Pair("gamever", GAME_VERSION) + Pair("location", 1);
}

std::string GameSpy::InfoCallback() const
{
    using KeyValueText::Pair;
    const MultiplayerWindow* lobby = MultiplayerWindow::Find();
    const MultiplayerGame* game = MultiplayerGame::GetCurrent();
    if (!lobby || !game || !RKNetwork::GetCurrent())
        return "";
    // A leading asterisk marks a match that needs a password.
    const std::string name = (IsMatchLocked() ? "*" : "") + lobby->GetGameName().GetCString();
    const std::int32_t players = game->GetNumberPlayersInGame();
    // A host that is not also a client plays no part itself, yet takes up one place, so one fewer
    // is offered.
    const std::int32_t slots = MultiplayerGame::MAX_PLAYERS - (localMachine.IsClient() ? 0 : 1); // one is the host's
    const std::string mission = MatchSettings::GetMission();
    // Without a short name from the script, the mission's module name stands in.
    const auto shortName = PyEmbed_CallFunction<std::string>(mission + "Name", "GetMissionShortName");
    return Pair("hostname", name) + Pair("missionscript", mission) + Pair("mapname", shortName.value_or(mission)) +
           Pair("numplayers", players) + Pair("maxplayers", std::min(game->GetMaxPlayers(), slots)) +
           Pair("gamemode", gameMode) + Pair(ServerList::HOST_ID, hostID);
}

std::string GameSpy::RulesCallback() const
{
    using KeyValueText::Pair;
    std::int32_t limit = MatchSettings::Read("g_iFragLimit", NO_LIMIT);
    // With a limit of 50 points the reply says 500000. The cap of 214748 before the multiplication
    // keeps the product within 32 bits, and a negative limit becomes -2, so that a browser can
    // tell a missing score limit from a missing frag limit.
    if (MatchSettings::Read("g_iUseScoreLimit", 0))
        limit = limit < 0 ? NO_SCORE_LIMIT : std::min(limit, INT32_MAX / SCORE_UNIT) * SCORE_UNIT;
    const auto system = PyEmbed_CallFunction<std::string>("Multiplayer.SpeciesToSystem", "GetScriptFromSpecies",
                                                          MatchSettings::Read("g_iSystem", 0));
    return Pair("timelimit", MatchSettings::Read("g_iTimeLimit", NO_LIMIT)) + Pair("fraglimit", limit) +
           Pair("system", system.value_or("")) + Pair("password", IsMatchLocked());
}

std::string GameSpy::PlayersCallback() const
{
    RKNetwork* network = RKNetwork::GetCurrent();
    if (!network)
        return "";
    const MultiplayerGame* game = MultiplayerGame::GetCurrent();
    const bool isDedicated = localMachine.IsHost() && !localMachine.IsClient();
    std::string section;
    int count = 0;
    const auto add = [&](const RKString& name) {
        // The count rises only when a name is added, so the keys run on from player_0 without gaps
        // even if players are left out.
        section += KeyValueText::Pair(Format("player_%d", count++), name.GetCString());
    };
    for (const RKNetPlayer* player : network->GetPlayerList().GetPlayerList()) {
        // A dedicated host is listed by a fixed text instead of its name. Others appear once the
        // game counts them as in it, so those still joining are left out.
        if (isDedicated && player->GetNetID() == network->GetLocalID())
            add(MultiplayerWindow::FindText("Dedicated Server").value_or(""));
        else if (game && game->IsPlayerInGame(player->GetNetID()))
            add(player->GetName());
    }
    return section;
}
