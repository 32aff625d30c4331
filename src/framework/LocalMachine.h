#pragma once

#include <cstdint>

// This machine's part in the game: whether there is one, host or client of a match, whether it is loading, and which
// object IDs are its own.
// In single player it is both client and host.
class LocalMachine {
public:
    static constexpr std::int32_t CLIENT_RANGE = 0x40000; // object IDs in each player's block

    bool HasGame() const { return hasGame || isLoading; }
    void SetHasGame(bool on) { hasGame = on; }
    bool IsClient() const { return isClient; }
    void SetIsClient(bool on) { isClient = on; }
    bool IsHost() const { return isHost; }
    void SetIsHost(bool on) { isHost = on; }
    bool IsMultiplayer() const { return isMultiplayer; }
    void SetMultiplayer(bool on) { isMultiplayer = on; }

    bool IsProcessingPackets() const { return isProcessingPackets; } // what happens now came from another machine
    void SetProcessingPackets(bool on) { isProcessingPackets = on; }

    // While a saved game is read, setters announce nothing.
    bool IsLoading() const { return isLoading; }
    void SetLoading(bool on) { isLoading = on; }

    // -- Object IDs: in a match each player's machine numbers its objects from a block of its own ---------------------

    std::int32_t GetPlayerNumber() const { return playerNumber; }
    void SetPlayerNumber(std::int32_t number) { playerNumber = number; }
    std::int32_t GetUnusedClientID() const { return unusedClientID; } // for the next object
    void SetUnusedClientID(std::int32_t id) { unusedClientID = id; }
    void IncrementClientID();    // on to the next one that nobody has
    std::int32_t TakeClientID(); // 0 when the next one is taken, for scripts can set the counter to anything
    bool IsIgnoreClientIDForObjectCreation() const { return ignoreClientID; }
    void SetIgnoreClientIDForObjectCreation(bool on) { ignoreClientID = on; }

private:
    bool hasGame = false, isClient = true, isHost = true, isMultiplayer = false, isLoading = false;
    bool isProcessingPackets = false, ignoreClientID = false;
    std::int32_t playerNumber = 0, unusedClientID = 0x3FFFFFFF;
};
extern LocalMachine localMachine;
