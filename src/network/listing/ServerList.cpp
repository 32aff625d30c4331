/*
 * Finds game servers and asks each for its status; Think, called again and again, moves an update
 * along. Update gets the addresses from the master server (name lookup, greeting, login, list),
 * UpdateLAN by broadcast. Both ways lead to BeginQuerying, which puts the servers into `waiting`,
 * including those of earlier updates. QueryServers hands them to a set of sockets, one server per
 * socket at a time, and ReadReply fills the records and tells the listener. Another update or a
 * Clear is refused until the state is IDLE again.
 */
#include "network/listing/ServerList.h"

#include "network/listing/KeyValueText.h"
#include "network/listing/MasterServer.h"
#include "platform/Clock.h"

#include <algorithm>
#include <cstring>

namespace server_list {

constexpr std::string_view STATUS_QUERY = "\\status\\";

// Empty when nothing waits, or an error did.
static std::optional<std::string> ReceiveDatagram(Socket& socket, SocketAddress& from)
{
    char buffer[1499];
    const int length = socket.ReceiveFrom(buffer, sizeof buffer, from);
    if (length < 0)
        return std::nullopt;
    return std::string(buffer, static_cast<std::size_t>(length));
}

static bool IsFinal(std::string_view reply) { return reply.find(KeyValueText::FINAL) != std::string_view::npos; }

} // namespace server_list

// -- Starting an update -----------------------------------------------------------------------------------------------

ServerList::Error ServerList::Update()
{
    if (state != State::IDLE)
        return Error::BUSY;
    const std::string master = MasterServer::GetHost();
    if (master.empty())
        return Error::NO_MASTER_SERVER;
    lookup = HostLookup(master);
    // What an earlier update left here would otherwise be read as the new greeting.
    received.clear();
    isGreeted = false;
    return Begin(State::GETTING_LIST);
}

ServerList::Error ServerList::UpdateLAN(std::uint16_t firstPort, std::uint16_t lastPort)
{
    using namespace server_list;
    if (state != State::IDLE)
        return Error::BUSY;
    if (!listSocket.OpenDatagram())
        return Error::NO_SOCKET;
    const std::vector<std::uint32_t> addresses = BroadcastAddresses();
    // The counter is an int because a 16-bit one could never pass a lastPort of 65535, and the
    // loop would not end.
    for (int port = firstPort; port <= lastPort; ++port)
        for (const std::uint32_t address : addresses)
            listSocket.SendTo(STATUS_QUERY.data(), STATUS_QUERY.size(), {address, static_cast<std::uint16_t>(port)});
    portsNearby = {firstPort, lastPort};
    answersNearby.clear();
    return Begin(State::SEARCHING_LAN);
}

ServerList::Error ServerList::Begin(State first)
{
    queries.resize(MOST_QUERIES);
    for (Query& query : queries)
        query.socket.OpenDatagram();
    // An update works with fewer sockets, asking fewer servers at once, but needs at least one.
    std::erase_if(queries, [](const Query& query) { return !query.socket.IsOpen(); });
    if (queries.empty()) {
        listSocket.Close();
        return Error::NO_SOCKET;
    }
    isHalted = false;
    startTime = Clock::Milliseconds();
    SetState(first);
    return Error::NONE;
}

void ServerList::SetState(State next)
{
    state = next;
    listener.ListStateChanged(state);
}

void ServerList::Think()
{
    switch (state) {
    case State::IDLE: break;
    // A halted update goes through ReadList even without a greeting, since that leads on to
    // QueryServers, which ends it.
    case State::GETTING_LIST: return isGreeted || isHalted ? ReadList() : ReadGreeting();
    case State::SEARCHING_LAN: return SearchLAN();
    case State::QUERYING: return QueryServers();
    }
}

// -- Finding the servers ----------------------------------------------------------------------------------------------

void ServerList::CallMaster(const std::vector<std::uint32_t>& addresses)
{
    // The wait for the greeting is timed from here, so a slow name lookup does not use it up.
    startTime = Clock::Milliseconds();
    if (addresses.empty())
        Fail(Error::NO_MASTER_SERVER);
    else if (!listSocket.Connect({addresses.front(), MasterServer::LIST_PORT}))
        Fail(Error::CONNECTION_FAILED);
}

// False when the connection has ended.
bool ServerList::ReceiveFromMaster()
{
    if (!listSocket.CanRead())
        return true;
    char buffer[2048];
    const int length = listSocket.Receive(buffer, sizeof buffer);
    received.append(buffer, static_cast<std::size_t>(std::max(length, 0)));
    return length > 0;
}

void ServerList::ReadGreeting()
{
    using KeyValueText::FINAL, KeyValueText::Pair, MasterServer::GAME_NAME;
    constexpr std::size_t challengeLength = 6, longestGreeting = 255;
    if (lookup.IsPending()) {
        if (const auto addresses = lookup.Take())
            CallMaster(*addresses);
        return;
    }
    if (!ReceiveFromMaster())
        return Fail(Error::CONNECTION_FAILED);
    const std::string_view challenge = KeyValueText::FindValue(received, "secure").value_or("");
    // A greeting can arrive in pieces: with just \secure\ABC received, three characters are too
    // few, and the next call tries again.
    if (challenge.size() < challengeLength) {
        const bool isLate = Clock::Milliseconds() - startTime > TIME_OUT;
        if (isLate || received.size() >= longestGreeting)
            Fail(received.empty() ? Error::CONNECTION_FAILED : Error::UNEXPECTED_DATA);
        return;
    }
    const std::string answer =
        MasterServer::AnswerChallenge(challenge.substr(0, challengeLength), MasterServer::GetSecretKey());
    const std::string login = Pair("gamename", GAME_NAME) + Pair("gamever", "1.6") + Pair("location", 0) +
                              Pair("validate", answer) + std::string(FINAL) + "\\queryid\\1.1\\";
    const std::string request = Pair("list", "cmp") + Pair("gamename", GAME_NAME) + std::string(FINAL);
    if (!listSocket.Send(login) || !listSocket.Send(request))
        return Fail(Error::CONNECTION_FAILED);
    // `challenge` points into `received`, so this has to wait until the answer is made. From here
    // on the buffer holds list entries.
    received.clear();
    isGreeted = true;
}

void ServerList::Fail(Error error)
{
    listSocket.Close();
    queries.clear();
    // Set directly, so the listener hears of the failure but of no change of state. It is IDLE
    // before the call, so the listener can start another update at once.
    state = State::IDLE;
    listener.ListFailed(error);
}

// Each entry is an address and a port, high bytes first.
void ServerList::ReadList()
{
    constexpr std::size_t entrySize = sizeof SocketAddress::ip + sizeof SocketAddress::port;
    if (!ReceiveFromMaster())
        Halt();
    std::string_view rest = received;
    // The end mark is longer than an entry, so what could still become one has to wait for the next byte.
    while (!isHalted && rest.size() >= entrySize &&
           !KeyValueText::FINAL.starts_with(rest.substr(0, KeyValueText::FINAL.size()))) {
        SocketAddress address;
        std::memcpy(&address.ip, rest.data(), sizeof address.ip);
        std::memcpy(address.port, rest.data() + sizeof address.ip, sizeof address.port);
        AddServer(address);
        rest.remove_prefix(entrySize);
    }
    // Keeps the unread tail for the next call. `rest` points into `received` and must not be used
    // afterwards.
    received.erase(0, received.size() - rest.size());
    if (isHalted || servers.size() == MOST_SERVERS || received.starts_with(KeyValueText::FINAL))
        BeginQuerying();
}

// Where this machine and a host share several networks, he answers the same from each, and the first way is the best.
// Only the same answer counts as the same host: his number alone could be copied, to hide him. Answers from ports that
// were not asked are ignored, or one machine could fill the list.
void ServerList::SearchLAN()
{
    SocketAddress from;
    while (const std::optional<std::string> reply = server_list::ReceiveDatagram(listSocket, from)) {
        if (from.Port() < portsNearby.first || from.Port() > portsNearby.second)
            continue;
        const std::string told = reply->substr(0, reply->find(KeyValueText::FINAL)); // the number of the query follows
        // A reply without HOST_ID never counts as known, so such a host is listed once for each
        // address he answers from.
        const bool isKnown = KeyValueText::FindValue(told, HOST_ID) && answersNearby.contains(told);
        if (server_list::IsFinal(*reply) && !isKnown && AddServer(from))
            answersNearby.insert(told);
    }
    // Unless halted, the search lasts the whole TIME_OUT, as nothing tells how many hosts will
    // answer.
    if (isHalted || Clock::Milliseconds() - startTime > TIME_OUT)
        BeginQuerying();
}

// False when it is there already, or the list is full.
bool ServerList::AddServer(const SocketAddress& address)
{
    if (servers.size() >= MOST_SERVERS ||
        std::ranges::any_of(servers, [&](const auto& server) { return server->GetAddress() == address; }))
        return false;
    servers.emplace_back(new ServerRecord(address));
    return true;
}

// -- Asking them ------------------------------------------------------------------------------------------------------

void ServerList::BeginQuerying()
{
    listSocket.Close();
    waiting.assign(servers.begin(), servers.end());
    SetState(State::QUERYING);
}

void ServerList::QueryServers()
{
    // Noted before the replies are read, so the update ends one call after the last server is
    // done.
    const bool wasBusy = std::ranges::any_of(queries, [](const Query& query) { return query.server != nullptr; });
    for (Query& query : queries) {
        if (query.server && query.socket.CanRead())
            ReadReply(query);
        // Gives up on a server that has not finished in time. Values from its earlier datagrams
        // stay, but the listener is not told.
        if (Clock::Milliseconds() - query.sendTime > TIME_OUT)
            query.server = nullptr;
    }
    if (isHalted || (waiting.empty() && !wasBusy)) {
        queries.clear();
        waiting.clear();
        return SetState(State::IDLE);
    }
    for (Query& query : queries) {
        if (query.server || waiting.empty())
            continue;
        query.server = waiting.front();
        waiting.pop_front();
        query.sendTime = Clock::Milliseconds();
        query.socket.SendTo(server_list::STATUS_QUERY.data(), server_list::STATUS_QUERY.size(),
                            query.server->GetAddress());
    }
}

void ServerList::ReadReply(Query& query)
{
    SocketAddress from;
    const std::optional<std::string> reply = server_list::ReceiveDatagram(query.socket, from);
    // CanRead has reported something, so no datagram here means an error, and the socket is free
    // for the next server.
    if (!reply) {
        query.server = nullptr;
        return;
    }
    ServerRecord& server = *query.server;
    // This can be a late reply from the server that the socket asked before. The current one keeps
    // its turn.
    if (from != server.GetAddress())
        return;
    // Just the first datagram sets the ping, as later ones of the same reply would add their own
    // delay.
    if (server.GetPing() == ServerRecord::NO_PING)
        server.SetPing(static_cast<std::int32_t>(Clock::Milliseconds() - query.sendTime));
    for (const auto& [key, value] : KeyValueText::Split(*reply))
        if (key != "queryid" && key != "final")
            server.SetValue(key, Intern(value));
    // A reply may take several datagrams, and the server keeps its socket until the end mark has
    // come.
    if (!server_list::IsFinal(*reply))
        return;
    // The percentage counts servers that have been asked, not those that answered: with 10 servers
    // and 4 waiting it is 60.
    listener.ServerUpdated(server, static_cast<std::int32_t>((servers.size() - waiting.size()) * 100 / servers.size()));
    query.server = nullptr;
}

// -- The result -------------------------------------------------------------------------------------------------------

ServerList::Error ServerList::Clear()
{
    if (state != State::IDLE)
        return Error::BUSY;
    servers.clear();
    spellings.clear();
    return Error::NONE;
}

void ServerList::Sort(bool ascending, std::string_view key, bool asText)
{
    const auto isLess = [&](const ServerRecord& a, const ServerRecord& b) {
        if (!asText)
            return a.GetIntValue(key) < b.GetIntValue(key);
        return ServerRecord::LessIgnoringCase()(a.GetStringValue(key).value_or(""), b.GetStringValue(key).value_or(""));
    };
    // Swapping the arguments, rather than negating the result, keeps equal entries equal, so they
    // stay in their former order both ways. Sorting by ping and then by hostname leaves equal
    // names in order of ping.
    std::ranges::stable_sort(servers,
                             [&](const auto& a, const auto& b) { return ascending ? isLess(*a, *b) : isLess(*b, *a); });
}
