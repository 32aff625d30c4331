/*
 * Simulates a bad network behind a NAT with real UDP sockets. Update first drains the sockets, and
 * for each datagram the random generator decides whether it is dropped or put once or twice into a
 * queue sorted by arrival time. What is due is then sent from the socket whose address the
 * receiver should see as the sender. Time comes only from the caller, so it can be simulated.
 */
#include "tests/stage/LossyRouter.h"

#include <arpa/inet.h>
#include <cstring>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>

namespace router_address {

static sockaddr_in Make(const std::string& address, std::uint16_t port)
{
    sockaddr_in made{};
    made.sin_family = AF_INET;
    made.sin_port = htons(port);
    if (inet_pton(AF_INET, address.c_str(), &made.sin_addr) != 1)
        throw std::runtime_error(address + " is no address");
    return made;
}

static bool AreEqual(const sockaddr_in& a, const sockaddr_in& b)
{
    return a.sin_addr.s_addr == b.sin_addr.s_addr && a.sin_port == b.sin_port;
}

// The next free port from the one given on, so that every run sees the same ports.
static int OpenSocket(const std::string& address, std::uint16_t port)
{
    // SOCK_NONBLOCK is what ends the loop in Take: without it, recvfrom would block once the
    // socket is drained.
    const int opened = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    for (int next = port; next < port + 100; ++next) {
        const sockaddr_in at = Make(address, static_cast<std::uint16_t>(next));
        if (bind(opened, reinterpret_cast<const sockaddr*>(&at), sizeof at) == 0)
            return opened;
    }
    throw std::runtime_error("no free port at " + address);
}

} // namespace router_address

LossyRouter::LossyRouter(const std::string& doorAddress, const std::string& hostAddress, std::uint16_t port,
                         const Line& line_)
    : door(router_address::OpenSocket(doorAddress, port)), host(router_address::Make(hostAddress, port)), line(line_),
      random(line_.seed)
{}

LossyRouter::~LossyRouter()
{
    for (const int socket : GetSockets())
        close(socket);
}

void LossyRouter::Translate(const std::string& client, const std::string& seenAs) { translations[client] = seenAs; }

std::vector<int> LossyRouter::GetSockets() const
{
    std::vector<int> sockets{door};
    for (const Client& client : clients)
        sockets.push_back(client.socket);
    return sockets;
}

LossyRouter::Client& LossyRouter::FindClient(const sockaddr_in& address)
{
    for (Client& client : clients) {
        if (router_address::AreEqual(client.address, address))
            return client;
    }
    const std::string name = inet_ntoa(address.sin_addr);
    // The lookup adds the entry before size() is read, so the first client without any
    // translations gets 127.0.4.1. Entries from Translate count too: after two of them, the next
    // is 127.0.4.3.
    std::string& seenAs = translations[name];
    if (seenAs.empty())
        seenAs = "127.0.4." + std::to_string(translations.size());
    // The reference holds only until the next client is added, because the vector may move its
    // elements.
    return clients.emplace_back(address, router_address::OpenSocket(seenAs, ntohs(host.sin_port)));
}

void LossyRouter::Take(int socket, std::uint64_t now)
{
    char bytes[65536];
    sockaddr_in from;
    for (;;) {
        socklen_t size = sizeof from;
        const ssize_t length = recvfrom(socket, bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(&from), &size);
        // A length of 0 is an empty datagram and is passed on; only a negative one ends the loop.
        if (length < 0)
            return;
        const std::string datagram(bytes, static_cast<std::size_t>(length));
        if (socket == door) {
            Forward({FindClient(from).socket, host, datagram}, now);
            continue;
        }
        // Like a home NAT, it lets in only peers that the client has written to.
        for (const Client& client : clients) {
            if (client.socket == socket && router_address::AreEqual(from, host))
                Forward({door, client.address, datagram}, now);
        }
    }
}

void LossyRouter::Forward(const Datagram& datagram, std::uint64_t now)
{
    const auto draw = [this] { return static_cast<double>(random()) / static_cast<double>(random.max()); };
    // The second draw happens only for datagrams that survive the first. With lost 0.3 and doubled
    // 0.1, 30% vanish, 7% arrive twice and 63% once.
    const int copies = draw() < line.lost ? 0 : draw() < line.doubled ? 2 : 1;
    for (int i = 0; i < copies; ++i) {
        const double seconds = line.shortest + (line.longest - line.shortest) * draw();
        underway.emplace(now + static_cast<std::uint64_t>(seconds * 1e9), datagram);
    }
}

std::uint64_t LossyRouter::Update(std::uint64_t now)
{
    // GetSockets returns a copy, so FindClient can add clients during this loop. Their sockets are
    // first read in the next Update.
    for (const int socket : GetSockets())
        Take(socket, now);
    // Datagrams without latency leave in the same call, and those due at the same time keep their
    // order in the multimap.
    while (!underway.empty() && underway.begin()->first <= now) {
        const Datagram& next = underway.begin()->second;
        // A datagram that finds nobody is lost like any other.
        sendto(next.socket, next.bytes.data(), next.bytes.size(), 0, reinterpret_cast<const sockaddr*>(&next.to),
               sizeof next.to);
        underway.erase(underway.begin());
    }
    return underway.empty() ? UINT64_MAX : underway.begin()->first;
}
