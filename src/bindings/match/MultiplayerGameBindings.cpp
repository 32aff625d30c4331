/*
 * Binds the multiplayer game for scripts: making one, its player limits, and lookups by network or
 * object ID. Most entries go straight to members; the lambdas adapt calls whose shape does not
 * suit scripts.
 */
#include "match/MultiplayerGame.h"
#include "script/binding/Bindings.h"
#include "ships/ShipClass.h"

namespace Bindings {

// The constructor entry may be called bare, giving a null script and MAX_PLAYERS, whereas the
// function Create needs its script argument. GetPlayerNumberFromID ignores the game it is called
// on.
constexpr ScriptFunction multiplayerGameFunctions[] = {
    {"MAX_PLAYERS", MultiplayerGame::MAX_PLAYERS},
    create<&MultiplayerGame::Create>(nullptr, MultiplayerGame::MAX_PLAYERS),
    function<+[](const char* script) { return MultiplayerGame::Create(script); }>("Create"),
    method<+[](const MultiplayerGame&, std::int32_t objectID) { return PlayerSlot::GetNumberFromID(objectID); }>(
        "GetPlayerNumberFromID"),
    method<&MultiplayerGame::SetReadyForNewPlayers>("SetReadyForNewPlayers"),
    method<&MultiplayerGame::IsReadyForNewPlayers>("IsReadyForNewPlayers"),
    method<&MultiplayerGame::SetMaxPlayers>("SetMaxPlayers"),
    method<&MultiplayerGame::GetMaxPlayers>("GetMaxPlayers"),
    method<+[](const MultiplayerGame& game, std::int32_t netID) -> std::optional<std::string> {
        const RKString* const name = game.GetPlayerName(netID);
        // The text is copied out, so the result does not depend on the game's string. No name
        // yields an empty optional, which stays distinct from an empty name.
        return name ? std::optional(name->GetCString()) : std::nullopt;
    }>("GetPlayerName"),
    method<&MultiplayerGame::GetNumberPlayersInGame>("GetNumberPlayersInGame"),
    method<&MultiplayerGame::IsPlayerInGame>("IsPlayerInGame"),
    method<&MultiplayerGame::IsPlayerUsingModem>("IsPlayerUsingModem"),
    method<&MultiplayerGame::GetShipFromPlayerID>("GetShipFromPlayerID"),
    method<&MultiplayerGame::DeletePlayerShipsAndTorps>("DeletePlayerShipsAndTorps"),
    method<&MultiplayerGame::DeleteObjectFromGame>("DeleteObjectFromGame"),
};

void AddMultiplayerGameBindings() { AddClass(scriptClass<MultiplayerGame>(multiplayerGameFunctions, NOT_MADE_BY_ID)); }

} // namespace Bindings
