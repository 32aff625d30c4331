#pragma once

#include "network/listing/ServerRecord.h"
#include "platform/HostLookup.h"

#include <deque>
#include <set>
#include <utility>
#include <vector>

// Finds the games that a player can join, and asks each for its details. It uses sockets of its own.
//
//   IDLE --Update-----> GETTING_LIST --+--> QUERYING --> IDLE
//   IDLE --UpdateLAN--> SEARCHING_LAN -+
//
// `Think` advances an update. Nothing here waits.
class ServerList {
public:
    enum class State { IDLE, GETTING_LIST, SEARCHING_LAN, QUERYING };
    enum class Error { NONE, NO_SOCKET, NO_MASTER_SERVER, CONNECTION_FAILED, BUSY, UNEXPECTED_DATA };

    // It is called in the middle of `Think`, so it must leave the list alone.
    class Listener {
    public:
        virtual void ListStateChanged(State state) = 0;
        virtual void ServerUpdated(ServerRecord& server, std::int32_t percentDone) = 0;
        virtual void ListFailed(Error error) = 0; // the master server was not found or did not greet properly; the
                                                  // list is idle again

    protected:
        ~Listener() = default;
    };

    static constexpr const char* HOST_ID = "hostid";  // the key of a number that no other host has
    static constexpr std::size_t MOST_SERVERS = 4096; // the list is cut there, whatever the master server sends
    static constexpr std::size_t MOST_QUERIES = 10;   // servers that are asked at once
    static constexpr std::uint32_t TIME_OUT = 3000; // milliseconds for a greeting, the LAN search, or a server's reply

    explicit ServerList(Listener& listener_) : listener(listener_) {}

    Error Update(); // from the master server
    Error UpdateLAN(std::uint16_t firstPort, std::uint16_t lastPort);
    void Think();
    void Halt() { isHalted = true; } // a running update ends at its next steps
    Error Clear();

    State GetState() const { return state; }
    const std::vector<NiPointer<ServerRecord>>& GetServers() const { return servers; }
    // As text without regard to case, or as integers. A missing value counts as empty or 0.
    void Sort(bool ascending, std::string_view key, bool asText);

private:
    struct Query {
        Socket socket;
        NiPointer<ServerRecord> server; // null while the socket is free
        std::uint32_t sendTime = 0;     // milliseconds
    };

    Error Begin(State first);
    void SetState(State next);
    void BeginQuerying();
    bool AddServer(const SocketAddress& address);

    bool ReceiveFromMaster();
    void CallMaster(const std::vector<std::uint32_t>& addresses);
    void ReadGreeting();
    void ReadList();
    void Fail(Error error);
    void SearchLAN();

    void QueryServers();
    void ReadReply(Query& query);
    const std::string& Intern(std::string_view text) { return *spellings.emplace(text).first; }

    Listener& listener;
    State state = State::IDLE;
    bool isHalted = false;
    std::uint32_t startTime = 0; // milliseconds

    HostLookup lookup;                                   // of the master server
    Socket listSocket;                                   // the connection to the master server, or the broadcast socket
    std::set<std::string> answersNearby;                 // of the servers that it has found
    std::pair<std::uint16_t, std::uint16_t> portsNearby; // the first and the last that were asked
    std::string received;                                // from the master server, and not yet understood
    bool isGreeted = false;

    std::vector<NiPointer<ServerRecord>> servers;
    std::deque<NiPointer<ServerRecord>> waiting; // not yet asked
    std::vector<Query> queries;
    std::set<std::string, ServerRecord::LessIgnoringCase> spellings; // a value is shown as it was first spelled
};
