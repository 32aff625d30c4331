#pragma once

#include "framework/events/RKEvent.h"
#include "framework/events/RKEventHandlerObject.h"

#include <deque>
#include <functional>
#include <map>

class RKMessage;

// Makes sure that a joining player runs the host's scripts. There is one for each connection, on host and client alike.
//
// The host asks for the checksums of the compiled scripts, one folder at a time. A difference in a system folder (App,
// Autoexec, ships, the main menu) turns the player away. What differs or is missing below Scripts/Multiplayer is sent
// to him, one file at a time.
//
// These files are programs that a stranger may have written. The player's machine only keeps them until he has agreed.
// Then they take the place of his own modules, in memory, for as long as the connection lasts: nothing is written to
// his disk, and he never sends them on. Each connection has one such check, and none once the match has begun.
//
// The host reports with RKPlayerEvents:
//   ET_SYSTEM_CHECKSUM_COMPLETE    the system folders have passed; the game goes on with `RequestMultiplayerChecksum`
//   ET_SYSTEM_CHECKSUM_FAILED      the player has been told why he cannot join, and disconnects
//   ET_CHECKSUM_COMPLETE           he has all files
//
// The sources are split by subject: _Check and _Transfer.
class NetFile : public RKEventHandlerObject {
    RK_CLASS(NetFile, RKEventHandlerObject, CT_NET_FILE, OwnHandlers{})

    // The boot reason of a client that has failed the check. The lobby's status line already says why.
    static constexpr std::int32_t CHECK_FAILED = 101;

    NetFile();
    ~NetFile() override;

    // Imports all scripts that are compared, which brings their compiled files up to date.
    static void CompileScripts();

    // For the host. Each returns false if the player's check is not at that point.
    bool StartChecksums(std::int32_t netID);
    bool RequestMultiplayerChecksum(std::int32_t netID);

    // Once the host has welcomed this machine: begins the match, if there are no files of the host, or else when the
    // player has accepted them.
    void BeginMatch(std::function<void()> createGame);

    static ClassHandlers Handlers();

private:
    // The host's record of one player's check. It is forgotten when the check ends or the player leaves.
    struct Exchange {
        enum Stage { ASKING, SYSTEM_PASSED, SENDING } stage = ASKING;
        std::size_t request = 0;            // which one is open
        std::deque<std::string> files = {}; // still to be sent
    };

    Exchange* FindExchange(std::int32_t netID, Exchange::Stage stage);
    void Report(std::int32_t eventType, std::int32_t netID);
    static std::string ToModuleName(std::string_view path);
    void ReceiveMessageHandler(RKEvent* event);
    void DeletePlayerHandler(RKEvent* event);

    // _Check
    void SendChecksumFailure(std::int32_t netID, std::uint8_t opcode, std::string_view text);
    void ProcessDoChecksumMessage(const RKMessage& message);
    void ProcessChecksumMessage(const RKMessage& message);
    static void ProcessChecksumFailedMessage(const RKMessage& message);

    // _Transfer
    void SendNextFile(std::int32_t netID);
    void ProcessFileMessage(const RKMessage& message);

    std::map<std::int32_t, Exchange> exchanges; // by net ID

    enum class OwnCheck { AHEAD, RUNNING, OVER } ownCheck = OwnCheck::AHEAD; // of this machine, by its host
    int requests = 0;                                                        // for checksums, that the host has sent
    std::map<std::string, std::string> received; // compiled modules by name, until the player has agreed
    std::size_t receivedBytes = 0;
};
