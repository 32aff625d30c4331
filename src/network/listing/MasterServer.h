#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The listing service, which keeps the list of games on the internet. Hosts send it heartbeats, and players fetch the
// list from it. The first line of masterserver.txt names its host; without that file there is none.
namespace MasterServer {

inline constexpr const char* GAME_NAME = "helmsreach"; // under which this game is listed
inline constexpr std::uint16_t HEARTBEAT_PORT = 27900; // UDP
inline constexpr std::uint16_t LIST_PORT = 28900;      // TCP

std::string GetHost(); // its name or address; empty without a service

// The game's key at the service: the setting "Listing Key", empty by default.
std::string GetSecretKey();

// Shows the service that the sender has the game's key: the challenge, scrambled by the key, in Base64 without padding.
// This keeps other games off the list. It is not cryptography.
std::string AnswerChallenge(std::string_view challenge, std::string_view secretKey);

} // namespace MasterServer
