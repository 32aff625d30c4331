#pragma once

#include "platform/Socket.h"

#include <optional>
#include <string>
#include <string_view>

// Makes a hosted game known: answers the text queries that anybody may send to the game's port, and sends the master
// server its heartbeats. It has no socket or clock of its own.
class QueryReporter {
public:
    // The game that is reported. Each callback returns one section of a reply, as KeyValueText.
    class Host {
    public:
        virtual std::string BasicCallback() const = 0;
        virtual std::string InfoCallback() const = 0;
        virtual std::string RulesCallback() const = 0;
        virtual std::string PlayersCallback() const = 0;
        virtual void SendDatagram(const SocketAddress& to, std::string_view text) = 0;

    protected:
        ~Host() = default;
    };

    static constexpr std::size_t LONGEST_REPLY = 1350; // characters in one datagram, without its query ID
    static constexpr std::int32_t SERVER_EXITING = 1;  // for SendStateChanged

    QueryReporter(Host& host_, std::string secretKey_) : host(host_), secretKey(std::move(secretKey_)) {}

    void SetMaster(const SocketAddress& address) { master = address; } // without one it sends no heartbeats

    // Sends a heartbeat if one is due: every 30 s until somebody has asked, at most ten times, then every 5 minutes.
    void Think(std::uint32_t milliseconds);
    void SendStateChanged(std::int32_t code);
    void ParseQuery(std::string_view query, const SocketAddress& sender);

private:
    class Reply;

    void SendHeartbeat(const std::string& suffix = "");

    Host& host;
    std::optional<SocketAddress> master;
    std::string secretKey;
    std::optional<std::uint32_t> lastHeartbeat; // milliseconds
    int quickHeartbeatsLeft = 10;
    std::uint32_t queryNumber = 1;
};
