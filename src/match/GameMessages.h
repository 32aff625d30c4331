#pragma once

#include "network/RateLimit.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

class RKEvent;
class RKMessage;

// The protocol of a multiplayer game: who may send which opcode. Clients receive only from the host, who relays what
// the others need. Opcodes from MAX_MESSAGE_TYPES on belong to the mission scripts, and pass by.
namespace GameMessages {

struct Rule {
    // From whom the host takes the message. The receiver checks that a player speaks only for his own ship.
    enum Sender {
        NOBODY,
        ITSELF,
        JOINING_PLAYER, // any client, also before it has passed the script check
        PLAYER,
    };
    static constexpr std::int32_t ANY_TYPE = 0, ANY_SCRIPT_TYPE = -1;

    std::uint8_t opcode;
    Sender hostTakesFrom;
    bool clientTakes; // from the host
    bool isRelayed = false;

    // For messages that carry an event. An order arrives under another type than the _NOTIFY event that was sent, so
    // that it is not sent again. Events that keep their type must have the right one, or others could post anything.
    std::int32_t eventType = ANY_TYPE;
    bool replacesEventType = false;

    // How often the host takes it from a player; it is dropped beyond that. A client takes it from the host as often as
    // if each player had sent so much, but for new objects, of which nothing may be missing.
    std::optional<RateLimit> limit = {};
};

const Rule* FindRule(std::uint8_t opcode); // null for an opcode that the program does not use
std::vector<std::uint8_t> GetOpcodesOfJoiningPlayers();

// The message of an ET_NETWORK_MESSAGE_EVENT, if it came over the game's network and its sender may send its opcode.
// Otherwise null. Every receiver begins with this.
const RKMessage* Accept(RKEvent* event);

// Module names from outside must have these forms before they are imported.
bool IsMissionName(std::string_view module); // Multiplayer.Episode.<id>.<id>
bool IsRegionName(std::string_view module);  // Systems.<id>.<id>, without the _S of a region's suns and stations

// Sets LocalMachine::IsProcessingPackets while a message is handled.
class ProcessingScope {
public:
    ProcessingScope();
    ~ProcessingScope();
    ProcessingScope(const ProcessingScope&) = delete;
    ProcessingScope& operator=(const ProcessingScope&) = delete;

private:
    bool wasProcessing;
};

} // namespace GameMessages
